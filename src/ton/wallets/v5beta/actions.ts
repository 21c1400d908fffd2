/*
 * Writes and reads the action list of a beta V5 request as a chain of cells. A 1 bit opens each
 * change and a 0 bit ends them, followed by a reference to the list of messages; writer and reader
 * must keep to the same order.
 */
import { type Builder, beginCell } from '../../cell/Builder';
import type { Slice } from '../../cell/Slice';
import { loadOutList, storeOutList } from '../../tlb/outList';
import {
  checkSendMsg,
  extendedActionCodec,
  isOutActionExtended,
  type OutActionExtended,
  type OutActionSendMsg,
  type OutActionV5,
} from '../outActions';

export const { store: storeOutActionExtendedV5Beta, load: loadOutActionV5BetaExtended } = extendedActionCodec(32, {
  addExtension: 0x1c40db9f,
  removeExtension: 0x5eaef4a4,
  setIsPublicKeyEnabled: 0x20cbb95a,
});

/** Changes first, each in a cell that refers to the rest, then the messages. */
export const storeOutListExtendedV5Beta = (actions: readonly OutActionV5[]) => (builder: Builder) => {
  // -1 means that no message was found, so the whole list is changes.
  const count = actions.findIndex((action) => !isOutActionExtended(action));
  const extended = actions.slice(0, count < 0 ? actions.length : count) as OutActionExtended[];
  const messages = actions.slice(extended.length) as OutActionSendMsg[];
  // A change after the first message lands in this part and is refused, not moved forward.
  if (messages.some(isOutActionExtended)) {
    throw new Error("Can't serialize actions list: all extended actions must be placed before out actions");
  }
  checkSendMsg(messages);

  const list = beginCell().storeWritable(storeOutList(messages));
  const start = beginCell().storeBit(false).storeRef(list.endCell());
  // Goes from the last change to the first, because a cell must be finished before another can
  // refer to it. For changes A and B, B refers to `start` and A to B.
  const rest = extended.reduceRight(
    (next, action) =>
      beginCell().storeBit(true).storeWritable(storeOutActionExtendedV5Beta(action)).storeRef(next.endCell()),
    start,
  );
  // The first link goes straight into the caller's builder, without a reference.
  builder.storeBuilder(rest);
};

export function loadOutListExtendedV5Beta(slice: Slice): OutActionV5[] {
  const actions: OutActionV5[] = [];
  let rest = slice;
  while (rest.loadBit()) {
    actions.push(loadOutActionV5BetaExtended(rest));
    rest = rest.loadRef().beginParse();
  }
  for (const action of loadOutList(rest.loadRef().beginParse())) {
    if (action.type !== 'sendMsg') {
      throw new Error("Can't deserialize actions list: only sendMsg actions are allowed for wallet v5");
    }
    actions.push(action);
  }
  return actions;
}
