import { expect, test } from 'vitest';
import type { ChangellyTransaction } from '@/sync/exchange/records';
import { friend, jettonMaster } from '@/sync/history/madeUp';
import { SOLANA_USDC_MINT_DEVNET } from '@/sync/jettons/solanaTokens';
import { buttonsOf, depositFormOf, type Situation } from './deposit';
import { madeUpOrder } from './madeUp';

const usual = { isPaid: false, isExpired: false, isLedger: false, isAfterCreation: false };

test.each<[Partial<ChangellyTransaction>, Partial<Situation>, string]>([
  [{}, {}, 'send close'],
  [{ status: 'new' }, { isAfterCreation: true }, 'send close'],
  [{}, { isPaid: true }, 'support'],
  [{}, { isPaid: true, isAfterCreation: true }, 'continue close'],
  [{}, { isExpired: true }, 'close support'],
  [{ status: 'exchanging' }, {}, 'support'],
  [{ status: 'finished' }, {}, 'support'],
  [{ status: 'hold' }, {}, 'support'],
  [{ fromCurrency: 'btc' }, {}, 'close support'],
  [{ fromCurrency: 'usdtrx' }, { isAfterCreation: true }, 'continue close'],
  [{ amountExpectedFrom: null }, {}, 'close support'],
  [{ amountExpectedFrom: '0.0' }, {}, 'close support'],
  [{ amountExpectedFrom: '--5' }, {}, 'close support'],
  [{ fromCurrency: 'usdton', amountExpectedFrom: '1.0000001' }, {}, 'close support'],
  [{ fromCurrency: 'usdton', amountExpectedFrom: '1.000001000000' }, {}, 'send close'],
  [{ fromCurrency: 'usdton' }, { isLedger: true }, 'send close'],
  [{ fromCurrency: 'sol' }, {}, 'send close'],
  [{ fromCurrency: 'sol' }, { isLedger: true }, 'close support'],
  [{ fromCurrency: 'usdcsol' }, { isLedger: true, isAfterCreation: true }, 'continue close'],
])('%j, %j: %s', (order, situation, buttons) => {
  expect(buttonsOf(madeUpOrder(order), { ...usual, ...situation }).join(' ')).toBe(buttons);
});

test('"Send" hands over billionths whatever the asset, and never another asset than the order asks for', () => {
  const dollars = { master: jettonMaster, wallet: friend };
  const formFor = (fromCurrency: string, held: Parameters<typeof depositFormOf>[2] = dollars) =>
    depositFormOf(madeUpOrder({ fromCurrency, amountExpectedFrom: '10.5' }), { isTestnet: true }, held);
  const { payinAddress: target } = madeUpOrder();
  const onTon = { target, amount: 10_500_000_000n, comment: null, stateInit: null, validUntil: 1_893_459_600 };
  const onSolana = { target, amount: '10500000000' };

  expect(formFor('ton')).toEqual({ chain: 'ton', params: onTon });
  expect(formFor('usdton')).toEqual({ chain: 'ton', params: { ...onTon, asset: { type: 'jetton', ...dollars } } });
  expect(formFor('usdton', { master: jettonMaster })).toBeNull();
  expect(formFor('sol')).toEqual({ chain: 'solana', params: onSolana });
  expect(formFor('usdcsol', null)).toEqual({
    chain: 'solana',
    params: { ...onSolana, token: SOLANA_USDC_MINT_DEVNET },
  });
  expect(formFor('btc')).toBeNull();
});
