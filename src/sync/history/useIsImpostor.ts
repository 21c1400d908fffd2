/*
 * Tells whether an address passes for one that the user knows better, judged by the histories in
 * the query cache. The hook gathers the cached lists of one wallet, `contextOf` turns token hints,
 * token lists and the relay into what formatting needs, and `impostorsAmong` turns the entries
 * into acquaintances and weighs them together with the familiar addresses. Both helpers keep their
 * last result, so rows that ask with the same cached objects share one computation.
 */
import { useAtomValue } from 'jotai';
import { useState } from 'react';
import { useCurrentAddress } from '@/core/appState/currentAddress';
import { rememberLast } from '@/core/calls/rememberLast';
import { type Network, useNetwork } from '@/core/network';
import { addressKey } from '../cache/addressKey';
import { entriesOf } from '../cache/pagedQuery';
import { useCachedData } from '../cache/useCachedData';
import { hintsFullQuery } from '../jettons/hints';
import type { HintsFull } from '../jettons/hintsFull';
import { getKnownJettons, getSpecialJetton, type KnownJettonsDocument, knownJettonsQuery } from '../jettons/known';
import { usdcMint } from '../jettons/solanaTokens';
import { type Acquaintances, impostorsOf } from '../parties/impostors';
import { useFamiliarAddresses } from '../parties/useFamiliarAddresses';
import { gaslessConfigQuery } from '../transfers/gasless';
import { acquaintancesIn } from './acquaintances';
import {
  accountHistoryQuery,
  type FeedEntry,
  type JettonEntry,
  jettonHistoryQuery,
  solanaOf,
  storedOf,
  tonHistoryQuery,
} from './feeds';
import { heldJettons, sharedContext } from './formatContext';
import { formatTransactions, type TonTransaction } from './formatTransactions';
import { readTransfers } from './mergeFeeds';
import type { FormatContext } from './prepareMessages';
import { findReturned } from './returned';
import { type SentTokens, sentTokensAtom } from './sentTokens';
import { isReadable, type SolanaEntry, solanaHistoryQuery } from './solanaFeeds';

/**
 * Until the hints have arrived the wallet counts as holding no jettons, and without a relay
 * address the context has null. The arguments stay separate because an object built afresh by the
 * hook would differ on every render and defeat the remembering.
 */
const contextOf = rememberLast(
  (
    owner: string,
    network: Network,
    hints: HintsFull | undefined,
    lists: KnownJettonsDocument | undefined,
    relay: string | undefined,
    sentTokens: readonly SentTokens[] | undefined,
  ) =>
    sharedContext({
      owner,
      network,
      jettons: hints ? heldJettons(hints, getKnownJettons(network.isTestnet, lists)) : {},
      relay: relay ? addressKey(relay, network) : null,
      sentTokens,
    }),
);

type List<Entry> = Parameters<typeof entriesOf<Entry>>[0];

/** Many rows ask, and a payment to many asks for each of them. */
const impostorsAmong = rememberLast(
  (
    familiar: Acquaintances,
    context: FormatContext,
    solanaAddress: string,
    joint: List<FeedEntry>,
    alone: List<FeedEntry>,
    dollars: List<JettonEntry>,
    ...solana: List<SolanaEntry>[]
  ) => {
    // Each history is formatted by itself, so returned messages are looked for among the entries
    // they came with.
    const histories = [joint, alone].map((history) => entriesOf(history));
    const onTon = histories.flatMap((entries) => {
      const stored = entries.flatMap(storedOf);
      const returned = findReturned(stored, context.sentTokens);
      // Judges single messages, not whole transactions: if `returned` has [1] for lt '20', the row
      // of message 1 goes and that of message 0 stays. A row without a message counts as index 0,
      // and an lt that isn't in the map keeps all its rows.
      const hasArrived = ({ lt, message }: TonTransaction) => !returned.get(lt)?.includes(message?.index ?? 0);
      return formatTransactions(stored, context).filter(hasArrived);
    });
    const inDollars = readTransfers(entriesOf(dollars), context);
    const onSolana = [
      ...histories.flat().flatMap(solanaOf),
      ...solana.flatMap((list) => entriesOf(list)).filter(isReadable),
    ];
    // TON and Solana addresses differ in form, so neither part of the map overwrites the other.
    // Solana entries need the Solana address as owner, since the wallet's TON address never occurs
    // in them.
    return impostorsOf(
      familiar,
      new Map([
        ...acquaintancesIn([...onTon, ...inDollars], context),
        ...acquaintancesIn(onSolana, { ...context, owner: solanaAddress }),
      ]),
    );
  },
);

/**
 * Gives what tells whether an address, on TON in the network's friendly form, passes for one that the user knows better. By
 * default that is judged for the wallet in use. `owner` is a TON address in the same form.
 */
export function useIsImpostor(owner?: string, solanaAddress?: string): (key: string) => boolean {
  const network = useNetwork();
  // Another wallet may come into use below an open confirmation.
  const [opened] = useState(useCurrentAddress());
  // An address that is passed in wins over the kept one and is followed when it changes.
  const onTon = owner ?? opened.tonAddressString ?? '';
  const onSolana = solanaAddress ?? opened.solanaAddress ?? '';
  const joint = useCachedData(accountHistoryQuery(onTon, onSolana, network).queryKey);
  const alone = useCachedData(tonHistoryQuery(onTon, network).queryKey);
  // These go back further than a page of all that has happened.
  const dollars = useCachedData(jettonHistoryQuery(onTon, getSpecialJetton(network.isTestnet), network).queryKey);
  const solana = useCachedData(solanaHistoryQuery(onSolana, undefined, network).queryKey);
  const usdc = useCachedData(solanaHistoryQuery(onSolana, usdcMint(network), network).queryKey);
  const hints = useCachedData(hintsFullQuery(onTon, network).queryKey);
  const lists = useCachedData(knownJettonsQuery.queryKey);
  const relay = useCachedData(gaslessConfigQuery(network).queryKey)?.relay_address;
  const context = contextOf(onTon, network, hints, lists, relay, useAtomValue(sentTokensAtom)[onTon]);
  return impostorsAmong(useFamiliarAddresses(), context, onSolana, joint, alone, dollars, solana, usdc);
}
