import { useNetwork } from '@/core/network';
import { addressKey } from '@/sync/cache/addressKey';
import { impostorsOf } from '@/sync/history/mimics';
import { usePreparedMessages } from '@/sync/history/useFormatContext';
import { useLastTwoTxs } from '@/sync/history/useHistory';
import { useFamiliarAddresses } from '@/sync/parties/useFamiliarAddresses';
import { paidBy } from './recipients';

/** Whom the two newest outgoing transactions of an account paid, newest first. For a token that is its recipient. */
export function useRecentTargets(account: string): readonly string[] {
  const network = useNetwork();
  const isImpostor = impostorsOf(useFamiliarAddresses());
  const messages = useLastTwoTxs({ account, kind: 'out' }).flatMap(({ outMessages }) => outMessages);
  return paidBy(usePreparedMessages(messages, account)).filter((target) => !isImpostor(addressKey(target, network)));
}
