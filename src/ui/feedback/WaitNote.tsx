import { Text } from 'react-native';
import { t } from '@/i18n/t';
import { useIsConnectionLost } from '@/sync/blocks/useBlocksWatcher';
import { WithDelay } from '../components/WithDelay';
import { centredText } from '../theme/centredText';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';
import { dialogs } from './dialogs';
import { useObservable } from './observable';

interface WaitNoteProps {
  text?: string;
}

/** Stands beside what the user has to wait for, and says why. */
function WaitNote({ text = t('common.checkInternetConnection') }: WaitNoteProps) {
  const theme = useTheme();
  return (
    <Text aria-live="polite" style={[Typography.regular15_20, centredText, { color: theme.textSecondary }]}>
      {text}
    </Text>
  );
}

/** Comes when whatever a screen begins with should long have loaded. */
export function LongWaitNote(props: WaitNoteProps) {
  // It is the user who is waited for, and what loads after the answer has its own time.
  if (useObservable(dialogs).length > 0) return null;
  return (
    <WithDelay delay={10_000}>
      <WaitNote {...props} />
    </WithDelay>
  );
}

/** For whatever asks the chain until it answers. Draws nothing while there is a connection. */
export const ConnectionNote = () => (useIsConnectionLost() ? <WaitNote /> : null);

/** For what ends in a moment: there may be a connection, and servers that don't answer. `text` is for those. */
export const LoadingNote = (props: WaitNoteProps) =>
  useIsConnectionLost() ? <WaitNote /> : <LongWaitNote {...props} />;

export interface SigningNoteProps {
  /** What was confirmed is signed: the time runs from there. */
  isSigned: boolean;
  /** It can't be signed before an earlier transfer has ended. */
  isEarlierOpen?: boolean;
}

/** Stands beside a busy "Confirm". */
export function SigningNote({ isSigned, isEarlierOpen }: SigningNoteProps) {
  if (isSigned) return <LoadingNote text={t('transfer.outcome.unknown')} />;
  return isEarlierOpen ? <LoadingNote text={t('transfer.outcome.earlierOpen')} /> : <ConnectionNote />;
}
