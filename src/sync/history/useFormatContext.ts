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
import { useKnownJettons } from '../jettons/known';
import { useGaslessConfig } from '../transfers/gasless';
import { marksFor } from './acquaintances';
import { accountHistoryQuery, storedOf, tonHistoryQuery } from './feeds';
import { heldJettons, sharedContext } from './formatContext';
import { formatTransaction, type TonTransaction } from './formatTransactions';
import { type FormatContext, messagesOf, type PreparedMessage } from './prepareMessages';
import { findReturned, type Returned, withOutcome } from './returned';
import { sentTokensAtom } from './sentTokens';
import type { StoredTransaction } from './transactionRecords';
import { useIsImpostor } from './useIsImpostor';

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
  const relay = relayAddress ? addressKey(relayAddress, network) : null;
  return sharedContext({ owner: key, network, jettons, relay, sentTokens });
}

/** The histories that have been read, which may have the same entries. */
function useReadHistories(owner: Address | string): StoredTransaction[][] {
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
  const mark = marksFor(useIsImpostor(context.owner), context);
  const messages = messagesOf(base, context);
  const ofTokens = messages.flatMap(({ tokens, index }) => (tokens === null ? [] : index));
  return {
    transaction: mark(withOutcome(formatTransaction(base, context), returned)),
    messages,
    failed: ofTokens.filter((index) => returned.get(base.lt)?.includes(index)),
  };
}
