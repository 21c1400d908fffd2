import { queryOptions, skipToken } from '@tanstack/react-query';
import { z } from 'zod';
import type { Network } from '@/core/network';
import { getFromService } from '@/core/service/serviceApi';
import { type Address, parseAddress } from '@/ton/address';
import { type JettonWalletData, tryFetchJettonWalletIsClaimed } from '@/ton/jettonMethods';
import { addressKey } from '../cache/addressKey';
import { queries } from '../cache/queries';
import { queryClient } from '../cache/queryClient';
import { tonClient } from '../chain/clients';
import { batched } from './batch';
import { fetchMetadata } from './contractMetadata';
import { addressSchema, amountSchema } from './fields';
import { fetchMintlessHints, type MintlessHint } from './mintless';

/** Addresses are in the network's friendly form. */
export interface JettonWalletState {
  /** In base units, what waits to be claimed included. */
  balance: string;
  master: string;
  owner: string;
  address: string;
}

const walletSchema = z.object({ balance: amountSchema, owner: addressSchema, master: addressSchema });

/**
 * As of a block, from the service or, when that fails, from the chain. Null when no jetton wallet stands there that its
 * master confirms.
 */
async function fetchJettonWallet(seqno: number, wallet: Address, network: Network): Promise<JettonWalletData | null> {
  const query = network.isTestnet ? '&isTestnet=true' : '';
  const path = `/jettons/wallet/${addressKey(wallet, network)}?seqno=${seqno}${query}`;
  try {
    const data = await getFromService(path, walletSchema.nullable());
    return data && { ...data, balance: BigInt(data.balance), address: wallet };
  } catch {
    return (await fetchMetadata(tonClient(network), seqno, wallet, network.isTestnet, true)).jettonWallet;
  }
}

const read = batched({
  name: 'jetton-wallet',
  limit: 10,
  read: async (address: string, network, block): Promise<JettonWalletState | null> => {
    const parsed = parseAddress(address);
    const wallet = parsed && (await fetchJettonWallet(block, parsed, network));
    if (!wallet) return null;
    const owner = addressKey(wallet.owner, network);
    const master = addressKey(wallet.master, network);
    const isClaimed = await tryFetchJettonWalletIsClaimed(tonClient(network), block, parsed);
    const unclaimed = isClaimed === false ? await fetchUnclaimed(owner, address) : undefined;
    fillWalletAddress(owner, master, address);
    return { balance: unclaimed ?? `${wallet.balance}`, master, owner, address };
  },
});

/** What the owner of a mintless jetton could claim. */
async function fetchUnclaimed(owner: string, wallet: string): Promise<string | undefined> {
  const cached = queryClient.getQueryData<MintlessHint[]>(queries.mintless(owner));
  const hints = cached ?? (await fetchMintlessHints(owner));
  return hints.find(({ walletAddress }) => walletAddress.address === wallet)?.balance;
}

/** Answers a screen that waits to know where the owner's jettons are. */
function fillWalletAddress(owner: string, master: string, wallet: string): void {
  const queryKey = queries.jettons.address(owner).wallet(master);
  const query = queryClient.getQueryCache().find({ queryKey, exact: true });
  if (query && !query.state.data) queryClient.setQueryData(queryKey, wallet);
}

/** Null when the address is no jetton wallet. */
export const jettonWalletQueryFn = (wallet: string, isTestnet: boolean) => () => read(wallet, { isTestnet });

export const jettonWalletQuery = (wallet: Address | string, network: Network) => {
  const key = addressKey(wallet, network);
  return queryOptions({
    queryKey: queries.account(key).jettonWallet,
    queryFn: key ? jettonWalletQueryFn(key, network.isTestnet) : skipToken,
  });
};
