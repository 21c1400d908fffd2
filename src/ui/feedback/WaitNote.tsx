import { Text } from 'react-native';
import { t } from '@/i18n/t';
import { useIsConnectionLost } from '@/sync/blocks/useBlocksWatcher';
import { centredText } from '../theme/centredText';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';

/** Stands beside what the user has to wait for, and says why. */
export function WaitNote({ text }: { text: string }) {
  const theme = useTheme();
  return (
    <Text aria-live="polite" style={[Typography.regular15_20, centredText, { color: theme.textSecondary }]}>
      {text}
    </Text>
  );
}

/** For whatever asks the chain until it answers. Draws nothing while there is a connection. */
export const ConnectionNote = () =>
  useIsConnectionLost() ? <WaitNote text={t('common.checkInternetConnection')} /> : null;
