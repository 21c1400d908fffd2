import type { z } from 'zod';
import { getDeviceKey } from '@/platform/deviceKey';
import { fromBase64, toBase64, utf8 } from '@/ton/bytes';
import type { KeyValueStore } from '../stores/storage';
import { doDecrypt, doEncrypt } from './seal';

const MARK = 'sealed:';

export const isSealed = (stored: string): boolean => stored.startsWith(MARK);

/**
 * JSON with secrets in it, under one key of a store, sealed with the device key. Plain JSON is read too. What is absent,
 * damaged, sealed with a key that is gone, or not what the schema says reads undefined.
 */
export function sealedEntry<Schema extends z.ZodType>(store: KeyValueStore, key: string, schema: Schema) {
  type Value = z.output<Schema>;

  function open(): Value | undefined {
    const text = store.getString(key);
    if (!text) return undefined;
    const deviceKey = isSealed(text) && getDeviceKey();
    try {
      const json = deviceKey ? utf8.decode(doDecrypt(deviceKey, fromBase64(text.slice(MARK.length)))) : text;
      return schema.safeParse(JSON.parse(json)).data;
    } catch {
      return undefined;
    }
  }

  return {
    /** Raises while the device key can't be read. */
    open,

    /** Undefined also while the device key can't be read, so never write back what this gave: use `update`. */
    read(): Value | undefined {
      try {
        return open();
      } catch {
        return undefined;
      }
    },

    /** Something is stored that can never be opened again: it's damaged, or was sealed on another phone. */
    isLost(): boolean {
      try {
        return !!store.getString(key) && open() === undefined;
      } catch {
        return false;
      }
    },

    /** Raises, with nothing changed, while the device key can't be read. A change that gives its input writes nothing. */
    update(change: (stored: Value | undefined) => Value): Value {
      const stored = open();
      const next = change(stored);
      if (next !== stored)
        store.set(key, MARK + toBase64(doEncrypt(getDeviceKey(), utf8.encode(JSON.stringify(next)))));
      return next;
    },
  };
}
