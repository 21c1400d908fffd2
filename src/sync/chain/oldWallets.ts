import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import type { WalletAccount } from '@/core/appState/appState';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { getFromService } from '@/core/service/serviceApi';
import { toHex } from '@/ton/bytes';
import { storageStat, wholeNumber } from '@/ton/client/answers';
import { queries } from '../cache/queries';

const oldWalletAccountSchema = z.object({
  address: z.string(),
  /** Nanotons. */
  balance: z.object({ coins: wholeNumber }),
  state: z.discriminatedUnion('type', [
    z.object({ type: z.literal('uninit') }),
    z.object({ type: z.literal('active'), codeHash: z.string(), dataHash: z.string() }),
    z.object({ type: z.literal('frozen'), stateHash: z.string() }),
  ]),
  last: z.object({ lt: z.string(), hash: z.string() }).nullable(),
  storageStat: storageStat.nullable(),
});
export type OldWalletAccount = z.infer<typeof oldWalletAccountSchema>;

const oldWalletsBalancesSchema = z.object({
  /** Nanotons. */
  totalBalance: wholeNumber.min(1),
  accounts: z.array(oldWalletAccountSchema),
});
export type OldWalletsBalances = z.infer<typeof oldWalletsBalancesSchema>;

/** What lies on the older wallet contracts of a key. */
export const fetchOldWalletBalances = (publicKey: Uint8Array): Promise<OldWalletsBalances> =>
  getFromService(`/balances/old/${toHex(publicKey)}`, oldWalletsBalancesSchema, { invalid: 'Invalid response' });

export const oldWalletsQuery = (account: Pick<WalletAccount, 'addressString' | 'publicKey'> | null) =>
  queryOptions({
    queryKey: queries.account(account?.addressString ?? '').oldWallets,
    queryFn: account ? () => fetchOldWalletBalances(account.publicKey) : skipToken,
    staleTime: 300_000,
  });

interface OldWalletsView {
  /** Nanotons. */
  total: bigint;
  accounts: OldWalletAccount[];
}

/** What the selected wallet's user could still move out of older contracts. Undefined until it has been read. */
export function useOldWalletsBalances(): OldWalletsView | undefined {
  const { data } = useQuery(oldWalletsQuery(useSelectedAccount()));
  return data && { total: BigInt(data.totalBalance), accounts: data.accounts };
}
