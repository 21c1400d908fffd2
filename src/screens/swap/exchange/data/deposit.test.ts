/*
 * Checks which buttons an order offers, when its deposit may still be sent, which wallet it
 * belongs to, and what the send form is filled with. The cases start from the made-up order and
 * mostly from the `usual` situation, and override just the fields they are about. A change to the
 * made-up order's defaults therefore changes what many rows here test.
 */
import { expect, test } from 'vitest';
import type { ChangellyTransaction } from '@/sync/exchange/orderRecords';
import { SOLANA_USDC_MINT_DEVNET } from '@/sync/jettons/solanaTokens';
import { friend, jettonMaster, owner } from '@/testing/madeUpHistory';
import { madeUpOrder } from '@/testing/madeUpOrder';
import { buttonsOf, depositFormOf, mayBePaid, paysOutTo, type Situation } from './deposit';

/**
 * Fits the orders paid on Solana, and serves as a deposit address of the wrong chain for the
 * made-up order's own currency.
 */
const onSolana = 'So11111111111111111111111111111111111111112';
/**
 * The situation in which the made-up order can be sent. Each override takes away or adds one
 * condition.
 */
const usual = { isOwn: true, isPaid: false, isExpired: false, isLedger: false, isAfterCreation: false };

// An amount that is absent, zero, signed, in exponent form or too fine for the asset takes 'send'
// away. For `usdton`, 1.0000001 has a seventh decimal that counts, while 1.000001000000 has only
// zeros after the sixth and passes. Right after creation, 'continue' takes the place of 'support'.
// A Ledger keeps 'send' for `usdton` but loses it for `sol`.
test.each<[Partial<ChangellyTransaction>, Partial<Situation>, string]>([
  [{}, {}, 'send close'],
  [{ status: 'new' }, { isAfterCreation: true }, 'send close'],
  [{}, { isPaid: true }, 'support'],
  [{}, { isPaid: true, isAfterCreation: true }, 'continue'],
  [{ status: 'confirming' }, { isAfterCreation: true }, 'continue'],
  [{}, { isOwn: false }, 'support'],
  [{}, { isExpired: true }, 'close support'],
  [{ status: 'exchanging' }, {}, 'support'],
  [{ status: 'finished' }, {}, 'support'],
  [{ status: 'hold' }, {}, 'support'],
  [{ status: 'novel' }, {}, 'support'],
  [{ fromCurrency: 'btc' }, {}, 'close support'],
  [{ fromCurrency: 'usdtrx' }, { isAfterCreation: true }, 'continue close'],
  [{ amountExpectedFrom: null }, {}, 'close support'],
  [{ amountExpectedFrom: '0.0' }, {}, 'close support'],
  [{ amountExpectedFrom: '--5' }, {}, 'close support'],
  [{ amountExpectedFrom: '1e3' }, {}, 'close support'],
  [{ amountExpectedFrom: '1.0000000000000000001' }, {}, 'close support'],
  [{ payinAddress: onSolana }, {}, 'close support'],
  [{ payinAddress: 'somebody.ton' }, {}, 'close support'],
  [{ fromCurrency: 'sol' }, {}, 'close support'],
  [{ fromCurrency: 'usdton', amountExpectedFrom: '1.0000001' }, {}, 'close support'],
  [{ fromCurrency: 'usdton', amountExpectedFrom: '1.000001000000' }, {}, 'send close'],
  [{ fromCurrency: 'usdton' }, { isLedger: true }, 'send close'],
  [{ fromCurrency: 'sol', payinAddress: onSolana }, {}, 'send close'],
  [{ fromCurrency: 'sol', payinAddress: onSolana }, { isLedger: true }, 'close support'],
  [{ fromCurrency: 'usdcsol', payinAddress: onSolana }, { isLedger: true, isAfterCreation: true }, 'continue close'],
])('%j, %j: %s', (order, situation, buttons) => {
  expect(buttonsOf(madeUpOrder(order), { ...usual, ...situation }).join(' ')).toBe(buttons);
});

// The first order carries the changes, and the second is the one that it is compared with. Another
// expected payout doesn't stop the send, but another address, amount or currency does, since the
// user would then pay something else than agreed.
test.each<[string, Partial<ChangellyTransaction>, Partial<Situation>, boolean]>([
  ['nothing has changed', { amountExpectedTo: '49.4', status: 'new' }, {}, true],
  ['it asks for another address', { payinAddress: `${owner}` }, {}, false],
  ['it asks for another amount', { amountExpectedFrom: '26' }, {}, false],
  ['it asks for another currency', { fromCurrency: 'usdton' }, {}, false],
  ['it has ended', { status: 'resolved' }, {}, false],
  ['the deposit has been seen', { status: 'confirming' }, {}, false],
  ['another phone has paid it', {}, { isPaid: true }, false],
  ['its time is up', {}, { isExpired: true }, false],
  ['it pays out to somebody else', {}, { isOwn: false }, false],
])('"Send" when %s', (_, changes, situation, isPaid) => {
  expect(mayBePaid(madeUpOrder(changes), madeUpOrder(), { ...usual, ...situation })).toBe(isPaid);
});

test('an order belongs to the wallet that it pays out to, in any form of its addresses', () => {
  const mine = { wallet: `${owner}`, solanaAddress: onSolana, isTestnet: false };
  // The first three are this wallet's: two spellings of its TON address, and its Solana address.
  // Comparing texts would miss the spellings, so TON addresses have to be compared by what they
  // mean.
  const payouts = [owner.toString({ bounceable: false }), owner.toRawString(), onSolana, `${friend}`, 'Other', ''];
  const owned = payouts.filter((payoutAddress) => paysOutTo(madeUpOrder({ payoutAddress }), mine));
  expect(owned).toEqual(payouts.slice(0, 3));
});

test('"Send" hands over billionths whatever the asset, and never another asset than the order asks for', () => {
  const dollars = { master: jettonMaster, wallet: friend };
  const { payinAddress: target } = madeUpOrder();
  // The default applies only to undefined, so passing `null` really tests an order with no jetton
  // held.
  const formFor = (fromCurrency: string, held: Parameters<typeof depositFormOf>[2] = dollars) => {
    const payinAddress = fromCurrency.endsWith('sol') ? onSolana : target;
    const order = madeUpOrder({ fromCurrency, payinAddress, amountExpectedFrom: '10.5' });
    return depositFormOf(order, { isTestnet: true }, held);
  };
  // 10.5 is 10_500_000_000 billionths, and `usdton` gets the same number although its amounts go
  // to six decimals. On Solana the amount is a text.
  const onTon = { target, amount: 10_500_000_000n, comment: null, stateInit: null, validUntil: 1_893_459_480 };
  const inSol = { target: onSolana, amount: '10500000000', validUntil: onTon.validUntil };

  expect(formFor('ton')).toEqual({ chain: 'ton', params: onTon });
  expect(formFor('usdton')).toEqual({ chain: 'ton', params: { ...onTon, asset: { type: 'jetton', ...dollars } } });
  // Without the jetton's wallet there must be no form at all: dropping the asset would turn 10.5
  // dollars into 10.5 TON.
  expect(formFor('usdton', { master: jettonMaster })).toBeNull();
  expect(formFor('sol')).toEqual({ chain: 'solana', params: inSol });
  // No held jetton is needed here. The token is the devnet mint because `formFor` asks for
  // testnet.
  expect(formFor('usdcsol', null)).toEqual({
    chain: 'solana',
    params: { ...inSol, token: SOLANA_USDC_MINT_DEVNET },
  });
  expect(formFor('btc')).toBeNull();
});
