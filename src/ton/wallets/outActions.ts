import type { Address } from '../address';
import type { Builder } from '../cell/Builder';
import type { Slice } from '../cell/Slice';
import type { OutAction } from '../tlb/outList';

/** What a V5 wallet can do beside sending messages: change who may use it. */
export type OutActionExtended =
  | { type: 'addExtension'; address: Address }
  | { type: 'removeExtension'; address: Address }
  | { type: 'setIsPublicKeyEnabled'; isEnabled: boolean };

export type OutActionSendMsg = Extract<OutAction, { type: 'sendMsg' }>;
export type OutActionV5 = OutActionSendMsg | OutActionExtended;

export function isOutActionExtended(action: OutActionV5): action is OutActionExtended {
  return action.type === 'setIsPublicKeyEnabled' || action.type === 'addExtension' || action.type === 'removeExtension';
}

export function isOutActionBasic(action: OutActionV5): action is OutActionSendMsg {
  return !isOutActionExtended(action);
}

/** Writes and reads an extended action: the tag of its type, then what it carries. */
export function extendedActionCodec(tagBits: number, tags: Record<OutActionExtended['type'], number>) {
  return {
    store: (action: OutActionExtended) => (builder: Builder) => {
      if (!isOutActionExtended(action)) throw unknownAction(action);
      builder.storeUint(tags[action.type], tagBits);
      if (action.type === 'setIsPublicKeyEnabled') builder.storeBit(action.isEnabled);
      else builder.storeAddress(action.address);
    },

    load(slice: Slice): OutActionExtended {
      const tag = slice.loadUint(tagBits);
      if (tag === tags.addExtension) return { type: 'addExtension', address: slice.loadAddress() };
      if (tag === tags.removeExtension) return { type: 'removeExtension', address: slice.loadAddress() };
      if (tag === tags.setIsPublicKeyEnabled) return { type: 'setIsPublicKeyEnabled', isEnabled: slice.loadBit() };
      throw new Error(`Unknown extended out action tag 0x${tag.toString(16)}`);
    },
  };
}

/** A wallet sends messages and nothing else; other actions of the chain are refused before they are signed. */
export function checkSendMsg(actions: readonly OutActionSendMsg[]): void {
  const other = actions.find((action) => action.type !== 'sendMsg');
  if (other) throw unknownAction(other);
}

const unknownAction = (action: { type: string }) => new Error(`Unknown action type${action.type}`);
