import { Text } from 'react-native';
import { t } from '@/i18n/t';
import { useIsConnectionLost } from '@/sync/blocks/useIsConnectionLost';
import { centredText } from '../theme/centredText';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';

/** Stands over a button that the user has to wait for, and says why. */
export function WaitNote({ text }: { text: string }) {
  const theme = useTheme();
  return (
    <Text aria-live="polite" style={[Typography.regular15_20, centredText, { color: theme.textSecondary }]}>
      {text}
    </Text>
  );
}

/** The note for whatever can't load without a connection. Draws nothing while there is one. */
export const ConnectionNote = () =>
  useIsConnectionLost() ? <WaitNote text={t('common.checkInternetConnection')} /> : null;
