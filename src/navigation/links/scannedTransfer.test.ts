import { expect, test } from 'vitest';
import type { ResolvedUrl } from '@/core/links/resolvedUrl';
import { resolveUrl } from '@/core/links/resolveUrl';
import { initialAmountText } from '@/screens/transfer/compose/data/amount';
import { Address } from '@/ton/address';
import { Cell } from '@/ton/cell/Cell';
import { scannedTransfer } from './scannedTransfer';

const target = new Address(0, new Uint8Array(32).fill(1)).toString({ bounceable: false });
const master = new Address(0, new Uint8Array(32).fill(2));
const jetton = `jetton=${master}`;

/**
 * Not TON, so that a null asset in a result shows that the link dropped the old choice.
 */
const chosen = { type: 'extraCurrency', id: 100 } as const;

function scan(query: string, amount = '') {
  const link = resolveUrl(`ton://transfer/${target}?${query}`, false) as ResolvedUrl<'transaction'>;
  const entered = { amount, asset: chosen, commentString: ' Typed\n', stateInit: Cell.EMPTY };
  return scannedTransfer(link, entered, { isTestnet: false });
}

test.each([
  ['', '1 234,5', '1234.5'],
  ['amount=0', '2', '2'],
  ['amount=500000000', '2', '0.5'],
  ['', '1,2,3', ''],
  [jetton, '2', '2'],
  [`${jetton}&amount=0`, '1,5', '1.5'],
  [`${jetton}&amount=2500000`, '7', '2.5'],
])('after a scan of "%s" over "%s" the amount reads "%s"', (query, typed, shown) => {
  // With 6 decimals a jetton link's 2500000 reads "2.5". A typed "1,5" was parsed with 9 decimals
  // and still reads "1.5", as `unknownDecimals` is false for it. Whitespace is removed, so
  // grouping of digits doesn't matter.
  expect(initialAmountText(scan(query, typed), 6).replace(/\s/g, '')).toBe(shown);
});

test("the link's terms are handed on, and of the old ones those stay that it leaves open", () => {
  expect(scan('')).toMatchObject({ target, comment: 'Typed', stateInit: null, asset: chosen });
  expect(scan('amount=5').asset).toBeNull();
  expect(scan(`${jetton}&text=Linked&exp=99&fee-amount=7&forward-amount=3`)).toMatchObject({
    comment: 'Linked',
    asset: { type: 'jetton', master },
    validUntil: 99,
    feeAmount: 7n,
    forwardAmount: 3n,
  });
});
