import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import type { WalletAccount } from '@/core/appState/appState';
import { useAppState, useSelectedAccount } from '@/core/appState/appStateAtom';
import { getFromService } from '@/core/service/serviceApi';
import { type Address, parseAddress } from '@/ton/address';
import { toHex } from '@/ton/bytes';
import { storageStat, wholeNumber } from '@/ton/client/answers';
import { versionsBeforeV4, WalletContractV4 } from '@/ton/wallets/classic';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { queries } from '../cache/queries';
import { useAccountLite } from './accountLite';
import { tonClient } from './clients';

/** The wallets that a key may have had before its current one. */
export const oldWalletsOf = (publicKey: Uint8Array) =>
  [...versionsBeforeV4, WalletContractV4].map((Version) => Version.create({ workchain: 0, publicKey }));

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

const oldWalletsBalancesSchema = z.object({
  /** Nanotons. */
  totalBalance: wholeNumber.min(1),
  accounts: z.array(oldWalletAccountSchema),
});
type OldWalletsBalances = z.infer<typeof oldWalletsBalancesSchema>;

/** What lies on the older wallet contracts of a key, from the service or, when that fails, from the chain. */
const fetchOldWalletBalances = (publicKey: Uint8Array): Promise<OldWalletsBalances> =>
  getFromService(`/balances/old/${toHex(publicKey)}`, oldWalletsBalancesSchema, { invalid: 'Invalid response' }).catch(
    () => readOldWallets(publicKey),
  );

async function readOldWallets(publicKey: Uint8Array): Promise<OldWalletsBalances> {
  const client = tonClient({ isTestnet: false });
  const { seqno } = await client.getNewestBlock();
  // As the service counts them, without V4.
  const read = async (Version: (typeof versionsBeforeV4)[number]) => {
    const { address } = Version.create({ workchain: 0, publicKey });
    const { account } = await client.getAccountLite(seqno, address);
    return { address: address.toString(), ...account };
  };
  const all = await Promise.all(versionsBeforeV4.map(read));
  const accounts = all.filter(({ last }) => last);
  const totalBalance = accounts.reduce((sum, { balance }) => sum + BigInt(balance.coins), 0n);
  return oldWalletsBalancesSchema.parse({ totalBalance: `${totalBalance}`, accounts });
}

export const oldWalletsQuery = (account: Pick<WalletAccount, 'addressString' | 'publicKey'> | null) =>
  queryOptions({
    queryKey: queries.account(account?.addressString ?? '').oldWallets,
    queryFn: account ? () => fetchOldWalletBalances(account.publicKey) : skipToken,
    staleTime: 300_000,
  });

export interface OldWallet {
  address: Address;
  /** Nanotons. */
  balance: bigint;
}

/**
 * What the selected wallet's user could still move out of older contracts. Those that are accounts of the app are in use, and
 * none of them. Undefined until it has been read.
 */
export function useOldWalletsBalances(): OldWallet[] | undefined {
  const selected = useSelectedAccount();
  const { addresses: inUse } = useAppState();
  const { data } = useQuery(oldWalletsQuery(selected));
  // The service counts only what came before V4.
  const v4 = selected && contractFromPublicKey(selected.publicKey).address;
  const { balance } = useAccountLite(v4) ?? {};
  if (!data || !v4 || balance === undefined) return undefined;

  const listed = data.accounts.flatMap((account) => {
    const address = parseAddress(account.address);
    return address && !address.equals(v4) ? { address, balance: BigInt(account.balance.coins) } : [];
  });
  return [...listed, { address: v4, balance }].filter(
    (wallet) => holdsCoins(wallet) && !inUse.some(({ address }) => address.equals(wallet.address)),
  );
}

const holdsCoins = ({ balance }: OldWallet) => balance > 0n;
