import { usePreparedMessages } from '@/sync/history/useFormatContext';
import { useLastTwoTxs } from '@/sync/history/useHistory';

/** Whom the two newest outgoing transactions of an account paid, newest first. For a token that is its recipient. */
export function useRecentTargets(account: string): readonly string[] {
  const messages = useLastTwoTxs({ account, kind: 'out' }).flatMap(({ outMessages }) => outMessages);
  return usePreparedMessages(messages, account).map(({ friendlyTarget }) => friendlyTarget);
}
