import { replaceEqualDeep } from '@tanstack/react-query';
import { rememberLast } from '@/core/calls/rememberLast';
import type { HintsFull } from '../jettons/hintsFull';
import { judge, type KnownJettons } from '../jettons/known';
import { mapJettonFullToMasterState } from '../jettons/masterState';
import type { FormatContext } from './prepareMessages';

/** Without balances and prices, which change all the time and matter to no row. */
export const heldJettons = rememberLast(
  ({ hints, addressesIndex }: HintsFull, known: KnownJettons): FormatContext['jettons'] =>
    Object.fromEntries(
      Object.entries(addressesIndex).flatMap(([address, position]) => {
        const hint = hints[position];
        if (!hint) return [];
        const { symbol: ticker, name, address: master } = hint.jetton;
        const { isSCAM, verified } = judge({ ticker, name, master }, known);
        return [[address, { master: mapJettonFullToMasterState(hint), isScam: isSCAM, isVerified: verified }]];
      }),
    ),
);

let last: FormatContext | undefined;

/** Gives all who ask the same object for as long as nothing in it changes: by it the tokens of a history are read once. */
export function sharedContext(context: FormatContext): FormatContext {
  last = replaceEqualDeep(last, context);
  return last;
}
