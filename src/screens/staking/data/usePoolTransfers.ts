import { useAtomValue } from 'jotai';
import { useNetwork } from '@/core/network';
import { addressKey } from '@/sync/cache/addressKey';
import type { PendingTransaction } from '@/sync/transfers/pendingRecords';
import { usePendingTransactions } from '@/sync/transfers/pendingTransfers';
import type { Address } from '@/ton/address';
import { askedPayoutsAtom, goesTo, payoutKey } from './payouts';

/** An owner's transfers that are on their way to one of a pool's accounts, or through it. */
export function usePoolTransfers(owner: string, targets: readonly Address[]): PendingTransaction[] {
  const [records] = usePendingTransactions(owner, useNetwork().isTestnet);
  return records.filter(goesTo(...targets));
}

/** Whether a transfer to an account is under way. What it asks for can't be asked for again until the outcome shows. */
export function useIsOnItsWay(owner: Address, target: Address | null): boolean {
  const wallet = addressKey(owner, useNetwork());
  const transfers = usePoolTransfers(wallet, target ? [target] : []);
  const asked = useAtomValue(askedPayoutsAtom);
  if (target && asked.has(payoutKey(wallet, target))) return true;
  return transfers.some(({ status }) => status !== 'timed-out');
}
