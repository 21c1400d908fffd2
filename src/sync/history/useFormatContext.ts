import { useQuery } from '@tanstack/react-query';
import { useNetwork } from '@/core/network';
import type { Address } from '@/ton/address';
import { addressKey } from '../cache/addressKey';
import { hintsFullQuery } from '../jettons/hints';
import type { HintsFull } from '../jettons/hintsFull';
import { judge, type KnownJettons, useKnownJettons } from '../jettons/known';
import { mapJettonFullToMasterState } from '../jettons/masterState';
import { useGaslessConfig } from '../transfers/gasless';
import { formatTransaction, type TonTransaction } from './formatTransactions';
import { type FormatContext, type PreparedMessage, prepareMessages } from './prepareMessages';
import type { StoredMessage } from './transactionRecords';

/** Without balances and prices, which change all the time and matter to no row. */
export const heldJettons = ({ hints, addressesIndex }: HintsFull, known: KnownJettons): FormatContext['jettons'] =>
  Object.fromEntries(
    Object.entries(addressesIndex).flatMap(([address, position]) => {
      const hint = hints[position];
      if (!hint) return [];
      const { isSCAM, verified } = judge({ ticker: hint.jetton.symbol, master: hint.jetton.address }, known);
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
  const relayAddress = useGaslessConfig().data?.relay_address;
  return { network, jettons, relay: relayAddress ? addressKey(relayAddress, network) : null };
}

/** All messages of a transaction of `owner`, the relay's fee too. */
export const usePreparedMessages = (
  messages: readonly StoredMessage[],
  owner: Address | string | null | undefined,
): PreparedMessage[] => prepareMessages(messages, useFormatContext(owner));

/** For a preview: the whole transaction that a row belongs to, by what is known now. */
export const useWholeTransaction = ({ base }: Pick<TonTransaction, 'base'>, owner: Address | string): TonTransaction =>
  formatTransaction(base, useFormatContext(owner));
