/*
 * Gathers wallet addresses from what the query cache already holds, without sending a request. Two
 * lists are looked up by owner, then all cached answers are searched for single wallets. An
 * address found in several places is given as often.
 */
import type { QueryKey } from '@tanstack/react-query';
import { queries } from '../cache/queries';
import { allAnswers, queryClient } from '../cache/queryClient';
import type { ContractMetadataEntry } from './contractMetadata';
import type { HintsFull } from './hintsFull';
import type { JettonWalletState } from './jettonWallet';
import type { MintlessHint } from './mintless';

/** The jetton wallets that the cache knows these owners to have. All are named as keys name them. */
export function cachedJettonWallets(owners: readonly string[]): string[] {
  const listed = owners.flatMap((owner) => [
    ...(queryClient.getQueryData<HintsFull>(queries.hintsFull(owner))?.hints ?? []),
    ...(queryClient.getQueryData<MintlessHint[]>(queries.mintless(owner)) ?? []),
  ]);
  const asked = allAnswers().flatMap(({ queryKey, state: { data } }) => {
    // Other answers under such a key, such as null or a list, are dropped.
    if (queryKey[0] === 'jettons' && owners.includes(String(queryKey[2]))) return typeof data === 'string' ? data : [];
    const wallet = walletIn(queryKey, data);
    // Here the owner stands in the answer, not the key, and is compared as text, so another form
    // of the same address wouldn't match.
    return wallet && owners.includes(wallet.owner) ? wallet.address : [];
  });
  return [...listed.map(({ walletAddress }) => walletAddress.address), ...asked];
}

/**
 * The key alone decides how the data is read; the casts check nothing.
 */
function walletIn(key: QueryKey, data: unknown): JettonWalletState | null | undefined {
  if (key[0] === 'contractMetadata') return (data as ContractMetadataEntry | null | undefined)?.jettonWallet;
  return key.at(-1) === 'jettonWallet' ? (data as JettonWalletState | null | undefined) : null;
}
