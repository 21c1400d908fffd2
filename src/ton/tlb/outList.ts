/*
 * Turns a list of actions into a chain of cells and back. Each cell holds one action and a
 * reference to the cell of the actions before it, down to an empty cell, so the last action lies
 * outermost. `storeOutList` wraps from the first action on, while `loadOutList` unwraps from the
 * last and reverses what it gathered. The two helpers for a single action must agree on tags,
 * field widths and the order of references.
 */
import { type Builder, beginCell } from '../cell/Builder';
import { Cell } from '../cell/Cell';
import type { Slice } from '../cell/Slice';
import { type CurrencyCollection, loadCurrencies, storeCurrencies } from './currency';
import { loadMessageRelaxed, type Message, storeMessageRelaxed } from './message';

/** What a contract asks the chain to do after its run. */
export type OutAction =
  | { type: 'sendMsg'; mode: number; outMsg: Message }
  | { type: 'setCode'; newCode: Cell }
  | { type: 'reserve'; mode: number; currency: CurrencyCollection }
  | { type: 'changeLibrary'; mode: number; library: Cell | Uint8Array };

/** The chain carries out no longer list, so a transaction has no more out messages either. */
export const MAX_ACTIONS = 255;

/**
 * Both directions use these 32-bit tags, so a changed value makes cells written before unreadable.
 */
const SEND_MSG = 0x0ec3c86d;
const SET_CODE = 0xad4de08e;
const RESERVE = 0x36e6b809;
const CHANGE_LIBRARY = 0x26fa1dd4;

/** Writes actions in the order in which the chain carries them out. Each cell refers to the actions before it. */
export const storeOutList =
  (actions: readonly OutAction[]) =>
  (builder: Builder): void => {
    let list = Cell.EMPTY;
    // The reference to the earlier actions goes in before those of the action, because the reader
    // takes the first reference as the rest of the list.
    for (const action of actions) list = beginCell().storeRef(list).storeWritable(storeAction(action)).endCell();
    // The outermost cell is poured into the builder rather than referenced. An empty list thus
    // adds nothing.
    builder.storeSlice(list.beginParse());
  };

export function loadOutList(slice: Slice): OutAction[] {
  const actions: OutAction[] = [];
  let list = slice;
  while (list.remainingRefs > 0) {
    // Tested before another action is read: 255 pass, and a 256th stops the loop however long the
    // chain is.
    if (actions.length === MAX_ACTIONS) throw new Error('Too many actions');
    const before = list.loadRef();
    actions.push(loadAction(list));
    list = before.beginParse();
  }
  list.endParse();
  return actions.reverse();
}

const storeAction =
  (action: OutAction) =>
  (builder: Builder): void => {
    switch (action.type) {
      case 'sendMsg':
        builder.storeUint(SEND_MSG, 32).storeUint(action.mode, 8);
        // The message gets its own cell, and its source may be null, as `internal` leaves it.
        builder.storeRef(beginCell().storeWritable(storeMessageRelaxed(action.outMsg)).endCell());
        return;
      case 'setCode':
        builder.storeUint(SET_CODE, 32).storeRef(action.newCode);
        return;
      case 'reserve':
        builder.storeUint(RESERVE, 32).storeUint(action.mode, 8).storeWritable(storeCurrencies(action.currency));
        return;
      case 'changeLibrary':
        // Seven bits of mode and the bit that tells cell from hash make up one byte.
        builder.storeUint(CHANGE_LIBRARY, 32).storeUint(action.mode, 7);
        if (action.library instanceof Cell) builder.storeBit(1).storeRef(action.library);
        else builder.storeBit(0).storeBytes(action.library);
        return;
      default:
        throw new Error(`Unknown action type ${(action as { type: string }).type}`);
    }
  };

function loadAction(slice: Slice): OutAction {
  const tag = slice.loadUint(32);
  switch (tag) {
    case SEND_MSG:
      // Properties are evaluated in the order written, so this order is also the order of reading.
      return { type: 'sendMsg', mode: slice.loadUint(8), outMsg: loadMessageRelaxed(slice.loadRef().beginParse()) };
    case SET_CODE:
      return { type: 'setCode', newCode: slice.loadRef() };
    case RESERVE:
      return { type: 'reserve', mode: slice.loadUint(8), currency: loadCurrencies(slice) };
    case CHANGE_LIBRARY: {
      // Read ahead of the bit that decides between a reference and 32 bytes of hash.
      const mode = slice.loadUint(7);
      return { type: 'changeLibrary', mode, library: slice.loadBit() ? slice.loadRef() : slice.loadBytes(32) };
    }
    default:
      throw new Error(`Unknown action 0x${tag.toString(16)}`);
  }
}
