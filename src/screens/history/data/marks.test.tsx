/*
 * Runs the spam check and the look-alike check through the real hooks and stores, with one
 * incoming message per case. Each case says what the device, the history and the address book
 * know. The stores, the cached history and the jetton hints are filled before the hooks render;
 * contacts and denied addresses follow, since they go through the address book that a hook
 * returns. The results are read after that.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { act, cleanup, renderHook } from '@testing-library/react';
import { Provider } from 'jotai';
import type { ReactNode } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { setAppState } from '@/core/appState/appState';
import { settings } from '@/core/settings';
import { renewRootStore, rootStore } from '@/core/stores/rootStore';
import { storage } from '@/core/stores/storage';
import { queries } from '@/sync/cache/queries';
import { queryClient } from '@/sync/cache/queryClient';
import { type FeedEntry, tonHistoryQuery } from '@/sync/history/feeds';
import { useWholeTransaction } from '@/sync/history/useFormatContext';
import { useIsImpostor } from '@/sync/history/useIsImpostor';
import { AddressBookLoader, useAddressBookContext } from '@/sync/parties/AddressBookLoader';
import { forgetPaid, paidAddressesAtom, rememberPaid } from '@/sync/parties/paidAddresses';
import {
  jettonMaster,
  jettonWallet,
  type MadeUpMessage,
  madeUpAddress,
  madeUpTransaction,
  noticeOf,
  owner,
} from '@/testing/madeUpHistory';
import { mimicOf } from '@/testing/mimicOf';
import { Address } from '@/ton/address';
import { toNano } from '@/ton/coins';
import { commentBody } from '@/ton/comment';
import { WalletVersions } from '@/ton/wallets/versions';
import { isTxSPAM, useSpamCheckContext } from './spam';

const friend = Address.parse('EQBELCu-GBy2Vo-IIJUBlVzhmxu_UbIoY__bB08Edw999C1w');
const thief = mimicOf(friend);
/**
 * Starts like the friend's address and ends like it but for the case of one letter, "c1w" for
 * "C1w", so a comparison that minds case would miss it.
 */
const inOtherCase = Address.parse('EQBELCu-GBy2Vo-INZAAlVzhmxu_UbIoY__bB08Edw999c1w');
const secondWallet = madeUpAddress(20);
const pool = Address.parse(settings.LIQUID_POOL_ADDRESS);

/**
 * Uses the very client and store that the test fills. `rootStore()` is called at render, so it
 * finds the store renewed after the case before.
 */
const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>
    <Provider store={rootStore()}>
      <AddressBookLoader>{children}</AddressBookLoader>
    </Provider>
  </QueryClientProvider>
);

// These stores outlive a test, so what is left in them would leak into the next case. Unmounting
// comes first, so that no mounted hook reacts while they are emptied.
afterEach(() => {
  cleanup();
  queryClient.clear();
  forgetPaid({ names: [], isLast: true });
  storage.clearAll();
  renewRootStore();
  vi.unstubAllGlobals();
});

/**
 * A list that is left out counts as empty.
 */
interface Knowledge {
  /** Whom this device remembers to have paid, before all that the history shows. */
  device?: Address[];
  /** The same, after all of that. */
  later?: Address[];
  /** Whom the history says to be paid, the earliest first. */
  history?: Address[];
  contacts?: Address[];
  denied?: Address[];
}

const bill = commentBody('The bill: https://www.example.com/march.pdf');
const coffee = { value: toNano('0.04'), body: commentBody('Coffee') };
/** Of a jetton that anybody could have minted. */
const worthless = (sender: Address) => ({
  party: jettonWallet,
  body: noticeOf(1n, sender, 'The bill: https://www.example.com/march.pdf'),
});

// The last value says whether the message is spam. Paying a look-alike later doesn't clear it, and
// doesn't taint the friend who was paid first. Being a contact or an own wallet excuses a link,
// but having been paid doesn't. The user's own mark outweighs a contact, and a worthless token
// gains nothing by naming one.
test.each<[string, Knowledge, MadeUpMessage, boolean]>([
  ['a look-alike of somebody who was paid', { device: [friend] }, { party: thief }, true],
  ['the same after a payment to it', { device: [friend], history: [thief] }, { party: thief }, true],
  ['the same where only the history knows the friend', { history: [friend, thief] }, { party: thief }, true],
  ['the same where the friend is a contact', { contacts: [friend], history: [thief] }, { party: thief }, true],
  ['one with a letter in the other case', { device: [friend] }, { party: inOtherCase }, true],
  ['the friend, after a payment to the look-alike', { history: [friend, thief, friend] }, { party: friend }, false],
  ['a paid friend whose look-alike is a contact', { device: [friend], contacts: [thief] }, { party: friend }, false],
  [
    'the friend, where the device has paid the look-alike alone',
    { later: [thief], history: [friend] },
    { party: friend },
    false,
  ],
  ['a known party, where the device has paid its look-alike', { device: [mimicOf(pool)] }, { party: pool }, false],
  ['a contact who reads like somebody who was paid', { device: [thief], contacts: [friend] }, { party: friend }, false],
  ['a contact with a link', { contacts: [friend] }, { party: friend, body: bill }, false],
  ['a contact with little and a comment', { contacts: [friend] }, { party: friend, ...coffee }, false],
  ['the second wallet with a link', {}, { party: secondWallet, body: bill }, false],
  ['a stranger with a link', {}, { party: friend, body: bill }, true],
  ['a stranger with little and a comment', {}, { party: friend, ...coffee }, true],
  ['somebody who was paid, with a link', { device: [friend] }, { party: friend, body: bill }, true],
  ['a contact whom the user has marked', { contacts: [friend], denied: [friend] }, { party: friend }, true],
  ['a worthless token that names a contact', { contacts: [friend] }, worthless(friend), true],
])('%s: is it spam?', async (_, knowledge, message, isSpam) => {
  const { device = [], later = [], history = [], contacts = [], denied = [] } = knowledge;
  // Requests never settle, so the hooks have only the data put in below.
  vi.stubGlobal('fetch', () => new Promise(() => {}));
  const [key, noSecret] = [owner.hash, new Uint8Array(64)];
  const addresses = [owner, secondWallet].map((address) => ({
    address,
    addressString: `${address}`,
    publicKey: key,
    secretKeyEnc: noSecret,
    utilityKey: noSecret,
    version: WalletVersions.v4R2,
  }));
  // Makes the owner the current wallet; the second one is merely another of the device's own.
  setAppState({ addresses, selected: 0 }, false);
  // The time 1000 is before the first payment of the history, which is at 1001.
  rootStore().set(
    paidAddressesAtom,
    device.map((key) => ({ key: `${key}`, time: 1000 })),
  );
  // Must follow the `set` above, which replaces the whole list.
  rememberPaid(later.map(String));

  // Newer than the made-up payments, whose `lt` counts up from 1.
  const received = madeUpTransaction({ received: message, lt: 90, time: 1090 });
  // With a history of friend and thief, the friend is paid at 1001 with `lt` 1 and the thief at
  // 1002 with `lt` 2.
  const paid = history.map((party, at) => madeUpTransaction({ sent: [{ party }], lt: at + 1, time: 1001 + at }));
  // The feed runs from the newest to the oldest, so the payments are turned round behind the
  // received message.
  const entries = [received, ...paid.reverse()].map(
    (data): FeedEntry => ({ type: 'ton', lt: data.lt, hash: data.hash, data }),
  );
  // The shape of an infinite query: one page with its one param, and `hasMore` false because this
  // is all the history there is.
  queryClient.setQueryData(tonHistoryQuery(owner, { isTestnet: false }).queryKey, {
    pages: [{ entries, hasMore: false }],
    pageParams: [null],
  });
  // Both the jetton's master and its wallet point to hint 0, so that the notice in the token case
  // resolves to a jetton.
  queryClient.setQueryData(queries.hintsFull(`${owner}`), {
    addressesIndex: { [`${jettonMaster}`]: 0, [`${jettonWallet}`]: 0 },
    hints: [{ jetton: { address: `${jettonMaster}`, name: 'Gift', symbol: 'GIFT', decimals: 6, image: '' } }],
  });

  // All the hooks run in one component, so that the verdicts and the address book come from the
  // same render.
  const { result } = renderHook(
    () => {
      const { transaction } = useWholeTransaction({ base: received }, owner);
      const context = useSpamCheckContext();
      return { book: useAddressBookContext(), isSpam: isTxSPAM(transaction, context), isImpostor: useIsImpostor() };
    },
    { wrapper },
  );
  // The async `act` lets the updates and the renders they cause finish before anything is
  // expected. `result.current` is read anew each time, as a render replaces it.
  await act(async () => {
    for (const contact of contacts) void result.current.book.setContact(`${contact}`, { name: 'Boris' });
    for (const address of denied) void result.current.book.addToDenyList(address);
  });
  expect(result.current.isSpam).toBe(isSpam);
  // The confirmation warns of the same look-alikes.
  const party = message.party!;
  // Compares by identity, which works because the cases reuse these constants. Being spam isn't
  // enough: a denied contact or a stranger with a link is no impostor.
  expect(result.current.isImpostor(`${party}`)).toBe(party === thief || party === inOtherCase);
});
