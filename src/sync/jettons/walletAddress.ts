/*
 * Finds an owner's jetton wallet for a given master, by asking the service and, if that fails, the
 * chain. The query turns both addresses into keys, which name its cache entry and go through
 * `read`; there they are parsed again, and the wallet comes back as a key too, or as null.
 */
import { queryOptions, skipToken } from '@tanstack/react-query';
import { z } from 'zod';
import type { Network } from '@/core/network';
import { postToService } from '@/core/service/serviceApi';
import { type Address, parseAddress } from '@/ton/address';
import { tryGetJettonWallet } from '@/ton/jettonMethods';
import { addressKey } from '../cache/addressKey';
import { queries } from '../cache/queries';
import { tonClient } from '../chain/clients';
import { batched, whileNo } from './batch';
import { addressSchema } from './fields';

const answerSchema = z.object({ address: addressSchema });

/** Where the jettons of `address` are, as the service knows from their master at a block. */
async function fetchJettonWalletAddress(
  seqno: number,
  isTestnet: boolean,
  { address, master }: { address: Address; master: Address },
): Promise<Address | null> {
  const network = { isTestnet };
  // `address` is the owner's here, but the wallet's in the answer.
  const body = { address: addressKey(address, network), master: addressKey(master, network), isTestnet, seqno };
  const answer = await postToService('/jettons/wallet/address', body, answerSchema.nullable());
  return answer?.address ?? null;
}

const read = batched({
  name: 'jetton-wallet-address',
  limit: 10,
  read: async (pair: { master: string; owner: string }, network, block) => {
    const master = parseAddress(pair.master);
    const address = parseAddress(pair.owner);
    if (!master || !address) return null;
    // Only a rejection leads to the chain: a null from the service is an answer and stands. Both
    // are asked about the same `block`.
    const wallet = await fetchJettonWalletAddress(block, network.isTestnet, { address, master }).catch(() =>
      tryGetJettonWallet(tonClient(network), block, { address, master }),
    );
    return wallet ? addressKey(wallet, network) : null;
  },
});

/** Null when the master is no jetton's. */
export const jettonWalletAddressQueryFn = (master: string, owner: string, isTestnet: boolean) => () =>
  read({ master, owner }, { isTestnet });

/** The jetton wallet of an owner, in the network's friendly form. */
export const jettonWalletAddressQuery = (master: Address | string, owner: Address | string, network: Network) => {
  const masterKey = addressKey(master, network);
  const ownerKey = addressKey(owner, network);
  // With either key empty the query stays idle, so a caller can pass '' for an address it doesn't
  // know yet.
  return queryOptions({
    queryKey: queries.jettons.address(ownerKey).wallet(masterKey),
    queryFn: masterKey && ownerKey ? jettonWalletAddressQueryFn(masterKey, ownerKey, network.isTestnet) : skipToken,
    ...whileNo,
  });
};
