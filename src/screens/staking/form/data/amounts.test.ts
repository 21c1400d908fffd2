/*
 * Checks how an edit in one field of a two-field form changes the other. The table runs the liquid
 * and the USDe reducers through one helper, which hides their different field names behind a pair
 * of coin and share. The last test takes the rate away and then gives it, to see the waiting field
 * filled in.
 */
import { expect, test } from 'vitest';
import { toNano } from '@/ton/coins';
import {
  liquidStakingAmountReducer,
  liquidUSDeAmountReducer,
  reduceLiquidUSDeAmount,
  validAmount,
  withBothAmounts,
} from './amounts';

test('a text is an amount, or none', () => {
  // Empty counts as 0, while a lone dot is no amount. The last text has ten decimals, one more
  // than the default nine.
  const texts = ['', '1 000,5', '1.2.3', '.', '0.0000000001'];
  expect(texts.map((text) => validAmount(text))).toEqual([0n, toNano('1000.5'), undefined, undefined, undefined]);
});

type Pair = [coin: string, share: string];

/** The liquid pool's other rate is one that no case expects. */
function edit(mode: string, rate: number, [coin, share]: Pair, field: string, amount: string): Pair {
  // USDe has one rate for both directions, so there is no second one to mislead with.
  if (mode === 'usde') {
    const type = field === 'coin' ? 'usde' : 'tsUsde';
    const { usde, tsUsde } = reduceLiquidUSDeAmount({ usde: coin, tsUsde: share }, { type, amount }, rate);
    return [usde, tsUsde];
  }
  // A reducer that picked the wrong rate would work with 77, and the result would miss the
  // expected pair by far.
  const [own, other] = [toNano(`${rate}`), toNano('77')];
  const reduce =
    mode === 'withdraw'
      ? liquidStakingAmountReducer(own, other, mode)
      : liquidStakingAmountReducer(other, own, 'top_up');
  const { ton, daRod } = reduce({ ton: coin, daRod: share }, { type: field === 'coin' ? 'ton' : 'daRod', amount });
  return [ton, daRod];
}

const empty: Pair = ['', ''];
const huge = '99 999 999.999999999';

// The liquid pool rounds to the nearest billionth: 2 / 0.3 gives 6.666666667. USDe is cut to six
// decimals: 1 / 1.1 gives 0.909090. Its other field is worked out from the text before that cut,
// as `huge` at 1.1 shows: nine decimals bring 109 999 999.999999, where the six shown would bring
// ...998. The pair 1 and 7 doesn't fit its rate on purpose, so a rejected "1x" that recalculated
// would be noticed. A zero rate leaves the other field empty where it would divide, and 0 where it
// multiplies.
test.each<[string, number, Pair, 'coin' | 'share', string, Pair]>([
  ['top_up', 0.95, empty, 'coin', '10', ['10', '9.5']],
  ['top_up', 0.95, empty, 'share', '9,5', ['10', '9.5']],
  ['top_up', 0.3, empty, 'share', '2', ['6.666666667', '2']],
  ['top_up', 0.8, empty, 'coin', huge, [huge, '79 999 999.999999999']],
  ['withdraw', 1.05, empty, 'share', '2', ['2.1', '2']],
  ['withdraw', 1.05, empty, 'coin', '2.1', ['2.1', '2']],
  ['withdraw', 1.25, empty, 'share', huge, ['124 999 999.999999999', huge]],
  ['top_up', 0, empty, 'coin', '5', ['5', '0']],
  ['top_up', 0, empty, 'share', '5', ['', '5']],
  ['top_up', 0.8, empty, 'coin', ',', empty],
  ['top_up', 0.8, ['0', '0'], 'coin', '0,', ['0.', '0']],
  ['top_up', 0.8, ['1', '7'], 'coin', '1x', ['1', '7']],
  ['withdraw', 1.25, ['5', '4'], 'coin', '', empty],
  ['top_up', 0.8, ['12 000', '9600'], 'coin', '12 00', ['1 200', '960']],
  ['usde', 1.1, empty, 'coin', '11', ['11', '10']],
  ['usde', 1.1, empty, 'share', '10', ['11', '10']],
  ['usde', 1.1, empty, 'coin', '3,3', ['3.3', '3']],
  ['usde', 1.1, empty, 'coin', '1', ['1', '0.909090']],
  ['usde', 1.1, empty, 'coin', '0.0000001', ['0.000000', '0.000000']],
  ['usde', 1.1, empty, 'share', huge, ['109 999 999.999999', '99 999 999.999999']],
  ['usde', 1.1, ['1 100 000', '1 000 000'], 'share', '1 000 000.', ['1 100 000', '1 000 000.']],
  ['usde', 0, empty, 'coin', '5', ['5', '']],
  ['usde', 0, empty, 'share', '5', ['0', '5']],
  ['usde', 1.1, empty, 'coin', ',', ['0.', '']],
  ['usde', 1.1, ['11', '10'], 'share', '', empty],
  ['usde', 1.1, ['1', '0.909090'], 'share', '1e-7', ['1', '0.909090']],
  ['top_up', 0.8, empty, 'coin', '٥', ['5', '4']],
])('%s at %d, from %j: the %s field gets "%s"', (mode, rate, before, field, text, after) => {
  expect(edit(mode, rate, before, field, text)).toEqual(after);
});

test('what an amount brings is unknown, not 0, until the rate has been read, and shows as soon as it has', () => {
  const liquid = liquidStakingAmountReducer(undefined, undefined, 'top_up');
  const ton = liquid({ ton: '', daRod: '' }, { type: 'ton', amount: '5' });
  // With the rate still unread, filling in changes nothing, so it can be repeated until the rate
  // comes.
  expect([ton, withBothAmounts(ton, liquid)]).toEqual([ton, { ton: '5', daRod: '' }]);
  const liquidRead = liquidStakingAmountReducer(toNano('77'), toNano('0.8'), 'top_up');
  expect(withBothAmounts(ton, liquidRead)).toEqual({ ton: '5', daRod: '4' });

  const usde = reduceLiquidUSDeAmount({ usde: '', tsUsde: '' }, { type: 'tsUsde', amount: '5.' }, undefined);
  expect(usde).toEqual({ usde: '', tsUsde: '5.' });
  // 5 * 1.1 fills in 5.5, and the typed "5." keeps its dot because the typed text is put back as
  // it was.
  expect(withBothAmounts(usde, liquidUSDeAmountReducer(1.1))).toEqual({ usde: '5.5', tsUsde: '5.' });
  expect(withBothAmounts({ usde: '', tsUsde: '' }, liquidUSDeAmountReducer(1.1))).toEqual({ usde: '', tsUsde: '' });
});
