/*
 * Checks what the marketing service is handed, by reading the calls that the outside layer
 * records: first how amounts are rounded, then the full form of customers and orders.
 */
import { expect, test } from 'vitest';
import { outsideCalls } from '@/platform/outside/calls';
import { MaestraEvent, trackMaestraEvent, trackMaestraSent, trackMaestraSwapped } from './marketing';

/**
 * The list isn't emptied between tests, so this has to be read right after the call it is about.
 */
const last = () => outsideCalls.at(-1)?.args[0];

// Any rest beyond two digits rounds up: '9.991' gives 999 hundredths plus 1, so '10.00'. The long
// row lies beyond 2^53, where a floating-point number would lose its last digits.
test.each([
  ['12.3', '12.30'],
  ['1.1', '1.10'],
  ['0.001', '0.01'],
  ['.5 TON', '0.50'],
  ['9.991', '10.00'],
  ['90071992547409931.005', '90071992547409931.01'],
  ['many', 'many'],
])('%s is reported as %s', (amount, expected) => {
  trackMaestraSent({ amount, currency: 'TON', walletID: 'EQ', transactionID: 'ff' });
  expect(last()).toMatchObject({ operationBody: { order: { totalPrice: expected } } });
});

test('orders and customers have the form that the service knows', () => {
  trackMaestraEvent(MaestraEvent.WalletSeedImported, { walletID: 'EQ' });
  // `toEqual` passes over keys that are undefined, so the unset `customFields` needs no mention.
  expect(last()).toEqual({
    operationSystemName: 'Authorization',
    operationBody: { customer: { ids: { cryptoAccountId: 'EQ' } } },
  });

  const swap = { amountFrom: '1', amountTo: '2', currencyFrom: 'USDT', currencyTo: 'TON' };
  trackMaestraSwapped({ ...swap, walletID: 'EQ', quillonID: 'user', transactionID: 'order' });
  expect(last()).toEqual({
    operationSystemName: 'SwappedCurrency',
    operationBody: {
      order: {
        totalPrice: '1.00',
        ids: { ExchangeID: 'order' },
        lines: [
          {
            basePricePerItem: '2.00',
            quantity: '1',
            customFields: { exchangeSourceCurrency: 'USDT', exchangeTargetCurrency: 'TON' },
            product: { ids: { wallet: 'EQ' } },
          },
        ],
      },
      customer: { ids: { quillonID: 'user', cryptoAccountId: 'EQ' } },
    },
  });
});
