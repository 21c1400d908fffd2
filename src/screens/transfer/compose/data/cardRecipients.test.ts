/*
 * Runs the search for card accounts over one shared list in which few records may be paid, and
 * compares the names, addresses and comments that come out. The table varies network, query and
 * chain; the last test looks at what the hits carry. Most records differ from a payable one in one
 * respect, so a name that turns up unexpectedly points to the check that let it through.
 */
import { expect, test } from 'vitest';
import type { Blockchain } from '@/navigation/params/transfer';
import type { GeneralNuvelaAccount } from '@/sync/card/cardRecords';
import { Address } from '@/ton/address';
import { searchCardRecipients } from './cardRecipients';

const onTon = new Address(0, new Uint8Array(32).fill(7));
const onSolana = 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v';

/**
 * What is in `more` is spread last and so replaces the defaults, `cryptoCurrency` as a whole
 * included.
 */
const account = (name: string, ticker: string, more: object = {}) =>
  ({
    name,
    address: onTon.toString(),
    network: 'ton-mainnet',
    contract: 'ton.card.v8',
    cryptoCurrency: { ticker, tokenContract: ticker === 'TON' ? undefined : 'Master' },
    ...more,
  }) as GeneralNuvelaAccount;
const solana = { address: onSolana, network: 'solana', contract: 'solana.card.v2' };
/**
 * On mainnet Coins, Dollars and Travel remain. On testnet Test takes the place of the two on TON,
 * while Travel stays, for its network is `solana` either way.
 */
const accounts = [
  account('Coins', 'TON'),
  account('Dollars', 'USDT', { contract: 'ton.jetton.v3' }),
  account('Test', 'TON', { network: 'ton-testnet' }),
  account('Travel', 'USDC', solana),
  account('Trust', 'USDT', { type: 'vesting' }),
  account('Old', 'TON', { contract: 'ton.card.v1' }),
  account('Old travel', 'USDC', { ...solana, contract: 'solana.card.v1' }),
  account('Closed', 'TON', { state: 'CLOSED' }),
  account('Closed travel', 'USDC', { ...solana, state: 'MANUALLY_CLOSED' }),
  account('Nameless', 'TON', { cryptoCurrency: undefined }),
  account('Some dollars', 'USDT', { cryptoCurrency: { ticker: 'USDT' } }),
  account('Nameless travel', 'USDC', { ...solana, cryptoCurrency: undefined }),
  account('Unborn', 'TON', { address: null }),
  account('Broken', 'TON', { address: 'nowhere' }),
];

test.each<[isTestnet: boolean, query: string, chain: Blockchain | undefined, names: string[]]>([
  [false, '', undefined, ['Coins', 'Dollars', 'Travel']],
  [true, '', undefined, ['Test', 'Travel']],
  [false, '', 'ton', ['Coins', 'Dollars']],
  [false, '', 'solana', ['Travel']],
  [false, 'DOLL', undefined, ['Dollars']],
  [false, onSolana.slice(4, 14), undefined, ['Travel']],
])('on testnet: %s, "%s" on %s finds %j', (isTestnet, query, chain, names) => {
  expect(searchCardRecipients(accounts, { isTestnet }, query, chain).map(({ name }) => name)).toEqual(names);
});

test('each brings its address and its comment', () => {
  // The hits come in the order of `accounts`: Coins, Dollars, Travel.
  expect(searchCardRecipients(accounts, { isTestnet: false }, '')).toMatchObject([
    { target: onTon.toString(), memo: 'Top Up' },
    { target: onTon.toString(), memo: undefined },
    { target: onSolana, memo: 'Top Up' },
  ]);
});
