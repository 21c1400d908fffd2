/*
 * Checks the picker's lists from the gathering of sources to the first rows, and which payees the
 * history yields. `recipients` builds a fresh set from fixtures with duplicates, an unreadable key
 * and unsuitable accounts, so the expected sections tell as much by what they lack. The last test
 * works on made-up transactions instead.
 */
import { expect, test } from 'vitest';
import { expectDeposit } from '@/sync/exchange/marks';
import { findContact } from '@/sync/parties/contacts';
import { madeUpCardAccount } from '@/testing/madeUpCardAccount';
import { jettonMaster, jettonWallet, madeUpContext, madeUpTransaction, transferOf } from '@/testing/madeUpHistory';
import { madeUpOrder } from '@/testing/madeUpOrder';
import { Address } from '@/ton/address';
import { beginCell } from '@/ton/cell/Builder';
import { nuvelaTargetsOf } from '../../data/nuvelaTargets';
import { firstRows, paidBy, recipientsOf, searchRecipients } from './recipients';

const at = (byte: number) => new Address(0, new Uint8Array(32).fill(byte));
const [anna, shop, mine, hardware, stranger, relay, card] = [at(1), at(2), at(3), at(4), at(5), at(6), at(7)];
const deposit = at(8);
const network = { isTestnet: false };

/**
 * The first two keys are the same wallet in its two forms, and the search is to show it once, as
 * Anna Berg. The key `broken` is no address, so Nobody can't be found.
 */
const contacts = {
  [anna.toString({ bounceable: false })]: { name: 'Anna, as she was' },
  [anna.toString()]: { name: 'Anna', fields: [{ key: 'lastName', value: 'Berg' }] },
  broken: { name: 'Nobody' },
};
const account = madeUpCardAccount({ address: card.toString() });
const accounts = [
  account,
  { ...account, network: 'ton-testnet' },
  { ...account, contract: 'ton.card.v1' },
  { ...account, address: null },
];

const recipients = () =>
  recipientsOf({
    testOnly: false,
    bounceableFormat: false,
    nuvelaAccounts: nuvelaTargetsOf({ type: 'public', accounts }, network),
    myWallets: [
      { address: mine, defaultName: 'Wallet 2', isLedger: false },
      { address: hardware, defaultName: 'Ledger', isLedger: true },
    ],
    walletsSettings: {},
    contacts,
    asContact: (address) => findContact({ contacts, denyList: {}, fields: {} }, address, network),
    knownWallets: new Map([[shop.toString(), { name: 'Shop' }]]),
    recentTargets: [anna, relay, shop, anna, mine, stranger].map(String),
    neverRecent: ['', relay.toRawString()],
  });

// Of the six recent targets four remain: the second Anna is a duplicate, and the relay is excluded
// although it is given in raw form there. A recent entry is found by its address alone, so ` ANNA
// ` brings up the contact and no recent row.
test.each([
  [
    '',
    {
      Spendings: ['Main account'],
      Recent: ['Anna', 'Shop', 'Wallet 2', 'Unknown'],
      'My contacts': ['Anna Berg'],
      'My wallets': ['Wallet 2', 'Ledger'],
    },
  ],
  [' ANNA ', { 'My contacts': ['Anna Berg'] }],
  [stranger.toString().slice(0, 12).toUpperCase(), { Recent: ['Unknown'] }],
  ['nobody', {}],
])('a search for "%s"', (query, expected) => {
  const sections = searchRecipients(recipients(), query);
  const titles = sections.map(({ title, items }) => [title, items.map((item) => item.title)]);
  expect(titles).toEqual(Object.entries(expected));
});

test('the first rows of a long list are whole sections, and the beginning of the next', () => {
  const sections = searchRecipients(recipients(), '');
  const [first, second, ...others] = sections;
  // One row more than the first section has: with Main account alone in it, that is 2, which
  // leaves 1 of the 4 recent rows.
  const count = first!.items.length + 1;
  expect(firstRows(sections, count)).toEqual([first, { ...second, items: second!.items.slice(0, 1) }]);
  expect([others.length > 0, firstRows(sections, 100)]).toEqual([true, sections]);
});

test('a spending account brings its memo', () => expect(recipients().nuvela[0]?.memo).toBe('Top Up'));

test('nobody is offered a contract of tokens as a recipient, nor whoever gets what a payment leaves over', () => {
  const burn = beginCell().storeUint(0x595f07bc, 32).storeUint(0, 64).storeCoins(5n).storeAddress(null).endCell();
  const sent = [
    { party: jettonWallet, body: transferOf(5n, anna, undefined, stranger) },
    { party: jettonWallet, body: burn },
    { party: shop },
  ];
  const batch = [madeUpTransaction({ sent })];
  // Without the jettons in the context the token transfer names nobody. With them it names Anna,
  // and not the token wallet that the message went to.
  expect(paidBy(batch, { ...madeUpContext(), jettons: {} })).toEqual([`${shop}`]);
  expect(paidBy(batch, madeUpContext())).toEqual([`${anna}`, `${shop}`]);
  // Some tokens are made by paying their master, which keeps coins that come without an order.
  const toContracts = [jettonMaster, jettonWallet, deposit].map((party) => madeUpTransaction({ sent: [{ party }] }));
  // The mark has to be set before `paidBy` runs: a plain payment, such as the one to the shop
  // above, does count as a recipient.
  expectDeposit(madeUpOrder({ payinAddress: `${deposit}` }), { wallet: `${mine}`, ...network });
  expect(paidBy(toContracts, madeUpContext())).toEqual([]);
});
