import { expect, test } from 'vitest';
import { formatTransactions } from '@/sync/history/formatTransactions';
import type { ContractInfo } from '@/sync/parties/contractInfo';
import { friend, madeUpContext, madeUpRecord, madeUpTransaction } from '@/testing/madeUpHistory';
import { describeParty, type Party, type PartyContext, partyOfPending, partyOfTransaction } from './counterparty';

const context: PartyContext = {
  isTestnet: false,
  ownAccounts: [],
  ledgerWallets: [],
  walletsSettings: {},
  knownWallets: new Map([[`${friend}`, { name: 'Known' }]]),
  asContact: () => ({ name: 'Contact' }),
  getAddressFormat: () => undefined,
  bounceableFormat: false,
};
const [received, sent, inBatch] = [{ received: {} }, { sent: [{}] }, { sent: [{}, {}] }].map(
  (entry) => formatTransactions([madeUpTransaction(entry)], madeUpContext())[0]!,
);
const contracts: (ContractInfo | null)[] = [null, { name: '', kind: 'wallet' }, { name: '', kind: 'card' }];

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
  const chosen = { ...context, walletsSettings, getAddressFormat: () => !forms[0] };
  expect(describeParty(party, null, chosen)).toMatchObject({ name: 'Savings', bounceable: !forms[0] });
});
