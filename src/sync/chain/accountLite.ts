import { queryOptions, skipToken, useQueries, useQuery } from '@tanstack/react-query';
import { realClock } from '@/core/calls/backoff';
import { type Network, useNetwork } from '@/core/network';
import { Address } from '@/ton/address';
import type { AccountLiteInfo } from '@/ton/client/answers';
import { askUntilCurrent } from '@/ton/client/http';
import { lastBlock } from '../blocks/lastBlock';
import { onAccountTouched } from '../blocks/touchAccounts';
import { addressKey } from '../cache/addressKey';
import { queries } from '../cache/queries';
import { queryClient } from '../cache/queryClient';
import { tonClient } from './clients';

type LiteAccount = AccountLiteInfo['account'];

export interface AccountLite {
  /** In the network's friendly form. */
  address: string;
  /** Nanotons. */
  balance: bigint;
  last: LiteAccount['last'];
  /** The block at which the account was read. */
  block: number;
}

interface Answer {
  account: LiteAccount;
  block: number;
  /** The logical time of a transaction that is known to have run, and that this answer denies. */
  deniedLt?: string;
}

/** For as long as an answer is in doubt. */
const LOOK_AGAIN_MS = 30_000;

const lastLtOf = (answer: Answer | undefined) => BigInt(answer?.deniedLt ?? answer?.account.last?.lt ?? 0);

/** Balance, last transaction and kind of state at the newest block. */
export const accountLiteQuery = (address: Address | string, network: Network) => {
  const key = addressKey(address, network);
  const queryKey = queries.account(key).lite;
  const read = async (): Promise<Answer> => {
    const block = await lastBlock(network);
    const { account } = await tonClient(network).getAccountLite(block, Address.parse(key));
    return { account, block };
  };
  return queryOptions({
    queryKey,
    queryFn: key
      ? async ({ client }): Promise<Answer> => {
          const known = client.getQueryData<Answer>(queryKey);
          const knownLt = lastLtOf(known);
          const isCurrent = (answer: Answer) => lastLtOf(answer) >= knownLt;
          // No account loses a transaction: a server that says so is out of date. Where the account is gone, all say it.
          const isSaidByAll = known?.deniedLt !== undefined;
          const answer = await askUntilCurrent(read, (answer) => isSaidByAll || isCurrent(answer), realClock.wait);
          if (!isCurrent(answer)) return { ...answer, deniedLt: `${knownLt}` };
          // What was read of the account meanwhile lacks that transaction, too.
          if (isSaidByAll) onAccountTouched(key, network);
          return answer;
        }
      : skipToken,
    // No block would have it read again after whoever has lied is gone.
    refetchInterval: ({ state }) => state.data?.deniedLt !== undefined && LOOK_AGAIN_MS,
  });
};

/** Call it for a transaction that is known to have run: an old answer after its block would hide it until the next one. */
export function expectTransaction(account: Address, network: Network, lt: bigint): void {
  const { queryKey } = accountLiteQuery(account, network);
  const known = queryClient.getQueryData<Answer>(queryKey);
  if (!known || lastLtOf(known) >= lt) return;
  queryClient.setQueryData<Answer>(queryKey, { ...known, deniedLt: `${lt}` });
  onAccountTouched(account, network);
}

interface Options {
  /** Reads again whenever a screen that uses it opens. */
  refetchOnMount?: boolean;
}

/** Null until it is known, and without an address. */
export function useAccountLite(
  address: Address | string | null | undefined,
  options: Options = {},
): AccountLite | null {
  const network = useNetwork();
  const query = accountLiteQuery(address ?? '', network);
  const { data } = useQuery(options.refetchOnMount ? { ...query, refetchOnMount: 'always' } : query);
  if (!data) return null;
  const { account, block } = data;
  return { address: query.queryKey[1]!, balance: BigInt(account.balance.coins), last: account.last, block };
}

/** Those of the addresses whose answer is there, in the given order. */
export function useAccountsLite(addresses: Address[]): { address: Address; data: LiteAccount }[] {
  const network = useNetwork();
  return useQueries({
    queries: addresses.map((address) => accountLiteQuery(address, network)),
    combine: (results) =>
      results.flatMap(({ data }, index) => (data ? { address: addresses[index]!, data: data.account } : [])),
  });
}

/** Past balances, for a chart. Nobody keeps them yet. */
export const useAccountBalanceChart = (): [] => [];
