import { queryOptions, skipToken, type UseQueryResult, useQuery } from '@tanstack/react-query';
import type { z } from 'zod';
import { warn } from '@/core/log';
import { type Network, useNetwork } from '@/core/network';
import { getFromService } from '@/core/service/serviceApi';
import type { Address } from '@/ton/address';
import { addressKey } from '../cache/addressKey';
import { queries } from '../cache/queries';
import { queryClient, touch } from '../cache/queryClient';
import {
  type ExtraCurrencyHints,
  extraCurrencyHintsSchema,
  type HintsFull,
  hintsFullSchema,
  type JettonFull,
} from './hintsFull';
import { withOwnWords } from './known';

/** The lists can be long. */
const TIMEOUT_MS = 15_000;

/** `owner` in the network's friendly form. */
export const fetchHintsFull = (owner: string, isTestnet: boolean): Promise<HintsFull> =>
  fetchHints('full', owner, isTestnet, hintsFullSchema);

/** `owner` in the network's friendly form. */
export const fetchExtraCurrencyHints = (owner: string, isTestnet: boolean): Promise<ExtraCurrencyHints> =>
  fetchHints('extra', owner, isTestnet, extraCurrencyHintsSchema);

async function fetchHints<Schema extends z.ZodType>(kind: string, owner: string, isTestnet: boolean, schema: Schema) {
  const path = `/hints/${kind}/${encodeURIComponent(owner)}${isTestnet ? '?isTestnet=true' : ''}`;
  try {
    return await getFromService(path, schema, { timeout: TIMEOUT_MS, invalid: 'Invalid hints' });
  } catch (error) {
    warn('Failed to fetch hints');
    throw error;
  }
}

/** Every jetton that an address holds, in the service's order. */
export const hintsFullQuery = (owner: Address | string, network: Network) => {
  const key = addressKey(owner, network);
  return queryOptions({
    queryKey: queries.hintsFull(key),
    queryFn: key
      ? async () => withLastBalances(inOwnWords(await fetchHintsFull(key, network.isTestnet), network), key)
      : skipToken,
    staleTime: 30_000,
    refetchOnMount: true,
    // However many screens use the list: each answer starts all their clocks anew.
    refetchInterval: 60_000,
  });
};

/** Has an owner's list read again. */
export function touchHints(owner: string): void {
  const hints = queryClient.getQueryCache().find({ queryKey: queries.hintsFull(owner) });
  if (hints) touch(hints);
}

/** For one who learns that an owner holds a jetton. No block tells of a first one: the list doesn't name its wallet yet. */
export function expectHint(owner: string, master: string): void {
  const known = queryClient.getQueryData<HintsFull>(queries.hintsFull(owner))?.addressesIndex;
  if (known && !Object.hasOwn(known, master)) touchHints(owner);
}

const withoutPrice = ({ price: _, ...hint }: JettonFull): JettonFull => hint;

/** Tokens on testnet have no price: they are no money. */
const inOwnWords = ({ hints, addressesIndex }: HintsFull, network: Network): HintsFull => ({
  hints: (network.isTestnet ? hints.map(withoutPrice) : hints).map((hint) => ({
    ...hint,
    jetton: withOwnWords(hint.jetton, network),
  })),
  addressesIndex,
});

/** A balance that can't be read keeps the last one that could. */
function withLastBalances({ hints, addressesIndex }: HintsFull, owner: string): HintsFull {
  const last = queryClient.getQueryData<HintsFull>(queries.hintsFull(owner))?.hints;
  const lastOf = ({ walletAddress }: JettonFull) =>
    last?.find((hint) => hint.walletAddress.address === walletAddress.address)?.balance ?? null;
  return { hints: hints.map((hint) => ({ ...hint, balance: hint.balance ?? lastOf(hint) })), addressesIndex };
}

/** The same for extra currencies. */
function withLastAmounts(currencies: ExtraCurrencyHints, owner: string): ExtraCurrencyHints {
  const last = queryClient.getQueryData<ExtraCurrencyHints>(queries.hintsExtra(owner));
  const lastOf = (id: number) => last?.find(({ preview }) => preview.id === id)?.amount ?? null;
  return currencies.map(({ amount, preview }) => ({ amount: amount ?? lastOf(preview.id), preview }));
}

export const extraCurrencyHintsQuery = (owner: Address | string, network: Network) => {
  const key = addressKey(owner, network);
  return queryOptions({
    queryKey: queries.hintsExtra(key),
    queryFn: key ? async () => withLastAmounts(await fetchExtraCurrencyHints(key, network.isTestnet), key) : skipToken,
    staleTime: 30_000,
    refetchOnMount: true,
  });
};

/** All jettons of an address on the selected network. Read members off the result; a copy of it draws at every fetch. */
export const useHintsFull = (owner: Address | string | null | undefined): UseQueryResult<HintsFull> =>
  useQuery(hintsFullQuery(owner ?? '', useNetwork()));

/** As `useHintsFull`, for the extra currencies. */
export const useExtraCurrencyHints = (owner: Address | string | null | undefined): UseQueryResult<ExtraCurrencyHints> =>
  useQuery(extraCurrencyHintsQuery(owner ?? '', useNetwork()));

/** Which of an owner's jettons is meant: its master's or, without one, what a jetton wallet holds. */
export interface JettonChoice {
  master?: Address | string | null;
  wallet?: Address | string | null;
}

export function findHint(
  { hints, addressesIndex }: HintsFull,
  { master, wallet }: JettonChoice,
  network: Network,
): JettonFull | null {
  const key = addressKey(master ?? wallet ?? '', network);
  const hint = Object.hasOwn(addressesIndex, key) && hints[addressesIndex[key]!];
  // The index is the server's word as well: the entry of another, or of the same in another form, would lend it its name.
  return hint && (!master || hint.jetton.address === key) ? hint : null;
}

/** What is known of a jetton that somebody holds. For code outside screens: asks no server. */
export function getJettonHint({
  owner,
  isTestnet,
  ...choice
}: JettonChoice & { owner: Address | string; isTestnet: boolean }): JettonFull | null {
  const network = { isTestnet };
  const hints = queryClient.getQueryData<HintsFull>(queries.hintsFull(addressKey(owner, network)));
  return hints ? findHint(hints, choice, network) : null;
}
