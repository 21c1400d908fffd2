/**
 * Big integers in JSON are written as "bn=" and their decimal digits, in every text that the app produces.
 * Only `parseWithBigints` reads them back.
 */
Object.defineProperty(BigInt.prototype, 'toJSON', {
  configurable: true,
  writable: true,
  value(this: bigint) {
    return `bn=${this}`;
  },
});

const ESCAPE = 'text=';
const looksMarked = (text: string) => text.startsWith('bn=') || text.startsWith(ESCAPE);

/**
 * JSON that `parseWithBigints` turns back into exactly the same value. Texts of others (a comment "bn=7") are escaped,
 * so that they stay texts.
 */
export function stringifyWithBigints(value: unknown): string {
  // toJSON runs before the replacer: whether it was a text shows only in the holder.
  return JSON.stringify(value, function (this: Record<string, unknown>, key, written) {
    const original = this[key];
    return typeof original === 'string' && looksMarked(original) ? ESCAPE + original : written;
  });
}

export function parseWithBigints(text: string): unknown {
  return JSON.parse(text, (_key, value) => {
    if (typeof value !== 'string') return value;
    if (value.startsWith(ESCAPE)) return value.slice(ESCAPE.length);
    return /^bn=-?\d+$/.test(value) ? BigInt(value.slice(3)) : value;
  });
}
