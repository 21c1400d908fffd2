import { type Builder, beginCell } from '../../cell/Builder';
import type { Cell } from '../../cell/Cell';
import type { Slice } from '../../cell/Slice';
import { loadOutList, storeOutList } from '../../tlb/outList';
import {
  checkSendMsg,
  extendedActionCodec,
  isOutActionBasic,
  isOutActionExtended,
  type OutActionExtended,
  type OutActionV5,
} from '../outActions';

export type AuthType = 'external' | 'internal' | 'extension';

/** Ignore errors of single messages. */
const IGNORE_ERRORS = 2;

export const { store: storeOutActionExtendedV5R1, load: loadOutActionExtendedV5R1 } = extendedActionCodec(8, {
  addExtension: 2,
  removeExtension: 3,
  setIsPublicKeyEnabled: 4,
});

/** Messages and changes each keep their order; the order between the two kinds is not recorded. */
export const storeOutListExtendedV5R1 = (actions: readonly OutActionV5[]) => (builder: Builder) => {
  const basic = actions.filter(isOutActionBasic);
  const [first, ...others] = actions.filter(isOutActionExtended);
  checkSendMsg(basic);
  // The first message stands in the outermost cell: the chain sends the last one first.
  const list = basic.length > 0 ? beginCell().storeWritable(storeOutList(basic.reverse())).endCell() : null;

  builder.storeMaybeRef(list).storeBit(first !== undefined);
  if (first) builder.storeWritable(storeOutActionExtendedV5R1(first));
  if (others.length > 0) builder.storeRef(packExtendedActionsRec(others));
};

/** One action in each cell, each referring to the next. */
function packExtendedActionsRec(actions: readonly OutActionExtended[]): Cell {
  return actions.reduceRight<Cell | null>((next, action) => {
    const cell = beginCell().storeWritable(storeOutActionExtendedV5R1(action));
    return (next ? cell.storeRef(next) : cell).endCell();
  }, null)!;
}

/** Messages first, in the order of execution: the reverse of the request that wrote them. */
export function loadOutListExtendedV5R1(slice: Slice): OutActionV5[] {
  const list = slice.loadMaybeRef();
  const actions: OutActionV5[] = (list ? loadOutList(list.beginParse()) : []).map((action) => {
    if (action.type === 'sendMsg') return action;
    throw new Error("Can't deserialize actions list: only sendMsg actions are allowed for wallet v5r1");
  });
  if (slice.loadBit()) {
    actions.push(loadOutActionExtendedV5R1(slice));
    let rest = slice;
    while (rest.remainingRefs > 0) {
      rest = rest.loadRef().beginParse();
      actions.push(loadOutActionExtendedV5R1(rest));
    }
  }
  return actions;
}

/** Without the flag, the contract takes the fee of an external request and sends nothing. */
export function toSafeV5R1SendMode(mode: number, authType?: AuthType): number {
  return authType === 'internal' || authType === 'extension' ? mode : mode | IGNORE_ERRORS;
}

export function patchV5R1ActionsSendMode<Action extends OutActionV5>(
  actions: readonly Action[],
  authType?: AuthType,
): Action[] {
  return actions.map((action) =>
    action.type === 'sendMsg' ? { ...action, mode: toSafeV5R1SendMode(action.mode, authType) } : action,
  );
}
