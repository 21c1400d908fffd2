import { useQuery } from '@tanstack/react-query';
import { useAtomValue } from 'jotai';
import { useState } from 'react';
import { useCurrentAddress } from '@/core/appState/currentAddress';
import { useNetwork } from '@/core/network';
import type { Address } from '@/ton/address';
import { addressKey } from '../cache/addressKey';
import { entriesOf } from '../cache/pagedQuery';
import { useCachedData } from '../cache/useCachedData';
import { hintsFullQuery } from '../jettons/hints';
import type { HintsFull } from '../jettons/hintsFull';
import { judge, type KnownJettons, useKnownJettons } from '../jettons/known';
import { mapJettonFullToMasterState } from '../jettons/masterState';
import { useFamiliarAddresses } from '../parties/useFamiliarAddresses';
import { useGaslessConfig } from '../transfers/gasless';
import { accountHistoryQuery, storedOf, tonHistoryQuery } from './feeds';
import { formatTransaction, formatTransactions, type TonTransaction } from './formatTransactions';
import { mimicsAmong } from './mimics';
import { type FormatContext, messagesOf, type PreparedMessage } from './prepareMessages';
import { findReturned, type Returned, withOutcome } from './returned';
import { sentTokensAtom } from './sentTokens';
import type { StoredTransaction } from './transactionRecords';

/** Without balances and prices, which change all the time and matter to no row. */
export const heldJettons = ({ hints, addressesIndex }: HintsFull, known: KnownJettons): FormatContext['jettons'] =>
  Object.fromEntries(
    Object.entries(addressesIndex).flatMap(([address, position]) => {
      const hint = hints[position];
      if (!hint) return [];
      const { symbol: ticker, name, address: master } = hint.jetton;
      const { isSCAM, verified } = judge({ ticker, name, master }, known);
      return [[address, { master: mapJettonFullToMasterState(hint), isScam: isSCAM, isVerified: verified }]];
    }),
  );

const noJettons = {};

/** Waits for nothing: it grows as the answers come. */
export function useFormatContext(owner: Address | string | null | undefined): FormatContext {
  const network = useNetwork();
  const known = useKnownJettons(network.isTestnet);
  const { data: jettons = noJettons } = useQuery({
    ...hintsFullQuery(owner ?? '', network),
    select: (hints) => heldJettons(hints, known),
  });
  const relayAddress = useGaslessConfig()?.relay_address;
  const key = addressKey(owner ?? '', network);
  const sentTokens = useAtomValue(sentTokensAtom)[key];
  return {
    owner: key,
    network,
    jettons,
    relay: relayAddress ? addressKey(relayAddress, network) : null,
    sentTokens,
  };
}

/** The histories that have been read, which may have the same entries. */
export function useReadHistories(owner: Address | string): StoredTransaction[][] {
  const network = useNetwork();
  // Another wallet may come into use below an open preview.
  const [{ solanaAddress = '' }] = useState(useCurrentAddress());
  const joint = useCachedData(accountHistoryQuery(owner, solanaAddress, network).queryKey);
  const alone = useCachedData(tonHistoryQuery(owner, network).queryKey);
  return [joint, alone].map((list) => entriesOf(list).flatMap(storedOf));
}

/** The messages that came back, as far as those histories tell. */
function returnedIn(histories: StoredTransaction[][], { sentTokens }: FormatContext): Returned {
  const returned = new Map<string, number[]>();
  for (const [lt, indexes] of histories.flatMap((history) => [...findReturned(history, sentTokens)])) {
    returned.set(lt, [...new Set([...(returned.get(lt) ?? []), ...indexes])]);
  }
  return returned;
}

/** Whether the history knows this transaction, and that its tokens came back. `lt` is its logical time. */
export function useHasFailed(lt: bigint | undefined, owner: Address | string): boolean {
  const context = useFormatContext(owner);
  const histories = useReadHistories(owner);
  const base = histories.flat().find((entry) => entry.lt === `${lt}`);
  return !!base && withOutcome(formatTransaction(base, context), returnedIn(histories, context)).status === 'failed';
}

/** For a preview, by what is known now. */
export interface WholeTransaction {
  transaction: TonTransaction;
  /** All of them, also those to the relay. */
  messages: PreparedMessage[];
  /** Those whose tokens came back, by their `index`. */
  failed: readonly number[];
}

/** The whole transaction that a row belongs to. */
export function useWholeTransaction({ base }: Pick<TonTransaction, 'base'>, owner: Address | string): WholeTransaction {
  const context = useFormatContext(owner);
  const histories = useReadHistories(owner);
  const returned = returnedIn([[base], ...histories], context);
  const familiar = useFamiliarAddresses();
  const mark = mimicsAmong(formatTransactions(histories.flat(), context), { ...context, familiar });
  const messages = messagesOf(base, context);
  const ofTokens = messages.flatMap(({ tokens, index }) => (tokens === null ? [] : index));
  return {
    transaction: mark(withOutcome(formatTransaction(base, context), returned)),
    messages,
    failed: ofTokens.filter((index) => returned.get(base.lt)?.includes(index)),
  };
}
