/*
 * Checks how `describeParty` picks the name and the address form of a party, and what it holds
 * back when only an unverified token names the address. The parties come from the same builders
 * that rows, previews and pending transfers use, fed with made-up records. In the shared context
 * each source knows the friend by a different name, so the name that comes out tells which source
 * won.
 */
import { expect, test } from 'vitest';
import { formatTransactions } from '@/sync/history/formatTransactions';
import type { ContractInfo } from '@/sync/parties/contractInfo';
import {
  friend,
  jettonWallet,
  madeUpContext,
  madeUpJettonTransfer,
  madeUpRecord,
  madeUpTransaction,
  noticeOf,
  owner,
} from '@/testing/madeUpHistory';
import {
  describeParty,
  type Party,
  type PartyContext,
  partyOfJettonTransfer,
  partyOfPending,
  partyOfTransaction,
} from './counterparty';

const context: PartyContext = {
  isTestnet: false,
  ownAccounts: [],
  ledgerWallets: [],
  walletsSettings: {},
  defaultNameOf: (address) => (address.equals(friend) ? 'Wallet 2' : ''),
  knownWallets: new Map([[`${friend}`, { name: 'Known' }]]),
  asContact: () => ({ name: 'Contact' }),
  // Undefined means that the user hasn't used the address in some form, so the party's own form
  // decides, and after it `bounceableFormat`.
  getAddressFormat: () => undefined,
  bounceableFormat: false,
};
const [received, sent, inBatch] = [{ received: {} }, { sent: [{}] }, { sent: [{}, {}] }].map(
  (entry) => formatTransactions([madeUpTransaction(entry)], madeUpContext())[0]!,
);
/**
 * The three booleans of each case below follow this order: contract unknown, a wallet, a card.
 */
const contracts: (ContractInfo | null)[] = [null, { name: '', kind: 'wallet' }, { name: '', kind: 'card' }];

// An outgoing row waits for the contract, so null falls through to the setting, false; its preview
// doesn't wait and gives true. A wallet falls through in both. The pending row has a plain
// boolean, which no contract changes. The batch row has a message, which puts the well-known name
// first.
test.each<[string, Party, boolean[], string]>([
  ['an incoming row', partyOfTransaction(received!), [false, false, false], 'Contact'],
  ['an outgoing row', partyOfTransaction(sent!), [false, false, true], 'Contact'],
  ['its preview', partyOfTransaction(sent!, 'preview'), [true, false, true], 'Contact'],
  ['a row of a batch', partyOfTransaction(inBatch!), [false, false, true], 'Known'],
  ['a pending row', partyOfPending(madeUpRecord({ bounceable: true }))!, [true, true, true], 'Contact'],
])('form and name in %s; what the user chose comes first', (_, party, forms, name) => {
  expect(contracts.map((contract) => describeParty(party, contract, context).bounceable)).toEqual(forms);
  expect(describeParty(party, null, context).name).toBe(name);

  const walletsSettings = { [`${friend}`]: { name: 'Savings', avatar: null, color: 1 } };
  // The user's form is the opposite of the first one expected, so a pass can't come from the
  // fallback.
  const chosen = { ...context, walletsSettings, getAddressFormat: () => !forms[0] };
  expect(describeParty(party, null, chosen)).toMatchObject({ name: 'Savings', bounceable: !forms[0] });
});

test('tokens that are not verified can borrow no name, picture or badge', () => {
  const [body, strange] = [noticeOf(1n), madeUpContext({ isVerified: false })];
  const notice = madeUpTransaction({ received: { party: jettonWallet, body } });
  const transfer = madeUpJettonTransfer({ source: `${friend}`, destination: `${owner}` });
  const own = {
    ownAccounts: [{ address: friend }],
    walletsSettings: { [`${friend}`]: { name: 'Savings', avatar: null, color: 1 } },
  };
  // With contacts and known wallets gone, only the default name "Wallet 2" is left to borrow. It
  // doesn't make an address familiar, hence "strange".
  const nobody = { asContact: () => null, knownWallets: new Map() };
  for (const [party, isTrue] of [
    [partyOfTransaction(formatTransactions([notice], madeUpContext())[0]!), true],
    [partyOfTransaction(formatTransactions([notice], strange)[0]!), false],
    [partyOfJettonTransfer(transfer, owner, true), true],
    [partyOfJettonTransfer(transfer, owner, false), false],
  ] as const) {
    // The card contract is passed in on purpose: a claimed party must drop it as well.
    const shown = describeParty(party, contracts[2]!, { ...context, ...own });
    expect(shown).toMatchObject(
      isTrue
        ? { name: 'Savings', isOwn: true, contact: { name: 'Contact' } }
        : { name: undefined, isOwn: false, contact: null, known: undefined, contractInfo: null, claim: 'familiar' },
    );
    const { name, claim } = describeParty(party, null, { ...context, ...nobody });
    expect([name, claim]).toEqual(isTrue ? ['Wallet 2', undefined] : [undefined, 'strange']);
  }
  // An outgoing transfer isn't a claim, even of an unverified token, because the user chose its
  // recipient.
  expect(describeParty(partyOfJettonTransfer(madeUpJettonTransfer(), owner, false), null, context).name).toBe(
    'Contact',
  );
});
