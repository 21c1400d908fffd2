import { useNetwork } from '@/core/network';
import { addressKey } from '@/sync/cache/addressKey';
import { useFormatContext } from '@/sync/history/useFormatContext';
import { useLastTwoTxs } from '@/sync/history/useHistory';
import { useIsImpostor } from '@/sync/history/useIsImpostor';
import { paidBy } from './recipients';

/** Whom the two newest outgoing transactions of an account paid, newest first. For a token that is its recipient. */
export function useRecentTargets(account: string): readonly string[] {
  const network = useNetwork();
  const isImpostor = useIsImpostor();
  const sent = useLastTwoTxs({ account, kind: 'out' }).map(({ base }) => base);
  return paidBy(sent, useFormatContext(account)).filter((target) => !isImpostor(addressKey(target, network)));
}
