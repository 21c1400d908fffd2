/*
 * Renders home's block of requests over a stubbed watcher, address book and server config, and
 * checks which cards appear, in what order, and which of them are shielded. The `requests`
 * variable feeds the watcher stub, so a test sets it before it renders. The card stub is a bare
 * article with the request's id, which lets the tests read the block as a list of ids.
 */
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { Children, type ReactNode } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { Address } from '@/ton/address';
import type { WalletRequest } from '../data/walletRequest';
import { WalletRequests } from './WalletRequests';

/**
 * Read by the stub at each render. A change to it announces nothing, so a rerender has to follow.
 */
let requests: WalletRequest[] = [];

vi.mock('../data/useWalletRequestsWatcher', () => ({ useWalletRequestsWatcher: () => requests }));
// Gives each child a div of its own, so the only thing that can follow a card there is its shield.
// shielded() below relies on this.
vi.mock('@/ui/sections/OnHome', () => ({
  OnHome: ({ children }: { children: ReactNode }) => Children.map(children, (child) => <div>{child}</div>),
}));
vi.mock('./WalletRequestItem', () => ({
  WalletRequestItem: ({ request }: { request: WalletRequest }) => <article>{request.requestId}</article>,
}));

// Byte 3 is denied and byte 5 is a contact; byte 4 is the spam in the config below. The stubs can
// use addressOf, a const declared further down, because they call it only during a render.
vi.mock('@/sync/parties/AddressBookLoader', () => ({
  useAddressBookContext: () => ({
    isDenyAddress: (address: string) => address === `${addressOf(3)}`,
    asContact: (address: string) => (address === `${addressOf(5)}` ? { name: 'Alice' } : null),
  }),
}));
vi.mock('@/sync/config/serverConfig', () => ({
  useServerConfig: () => ({ data: { wallets: { spam: [`${addressOf(4)}`] } } }),
}));

afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

const addressOf = (byte: number) => new Address(0, new Uint8Array(32).fill(byte));
const cards = () => screen.getAllByRole('article');

/**
 * Byte 1 is the wallet that is asked, byte 2 a stranger on none of the lists.
 */
function home(ids: readonly number[]) {
  requests = ids.map((id) => ({ requestId: `${id}`, status: 'pending', requestor: `${addressOf(2)}` }));
  return <WalletRequests address={addressOf(1)} />;
}

test('a flood of requests stands behind "Show more", and so does the next', () => {
  const flood = [...Array(300).keys()];
  const { rerender } = render(home(flood));
  expect(cards().map((card) => card.textContent)).toEqual(['0', '1', '2']);
  fireEvent.click(screen.getByRole('button', { name: 'Show more (297)' }));
  // One press adds ten cards to the first three.
  expect(cards()).toHaveLength(13);

  // Once the few fit without a button, the expansion is forgotten, and the next flood shows 3
  // cards again instead of 13.
  rerender(home([0]));
  expect(screen.queryByRole('button')).toBeNull();
  rerender(home(flood));
  expect(cards()).toHaveLength(3);
});

test("a contact's question isn't lost among those of strangers", () => {
  // home() replaces the array, so the contact's request is pushed after this call and before the
  // render that reads it.
  const flood = home([...Array(300).keys()]);
  requests.push({ requestId: 'mine', status: 'pending', requestor: `${addressOf(5)}` });
  render(flood);
  expect(cards().map((card) => card.textContent)).toEqual(['mine', '0', '1']);
});

test("a card that is new, or has moved to another's place, takes no tap for a moment", () => {
  vi.useFakeTimers();
  const shielded = () => cards().flatMap((card) => (card.nextElementSibling ? card.textContent : []));
  const { rerender } = render(home([1, 2, 3]));
  expect(shielded()).toEqual(['1', '2', '3']);
  act(() => vi.advanceTimersByTime(1000));
  expect(shielded()).toEqual([]);
  rerender(home([1, 3]));
  // Card 3 has moved from the third place to the second, so it gets a new shield. Card 1 kept its
  // place and its spent one.
  expect(shielded()).toEqual(['3']);
});

test('who is blocked, or known for spam, puts nothing on home', () => {
  const home = <WalletRequests address={addressOf(1)} />;
  requests = [2, 3, 4].map((byte) => {
    // Byte 4 is written in the non-bounceable form, so the spam match can't depend on how the
    // requestor happens to be spelled.
    const requestor = addressOf(byte).toString({ bounceable: byte === 3 });
    return { requestId: `${byte}`, status: 'pending', requestor };
  });
  render(home);
  expect(cards().map((card) => card.textContent)).toEqual(['2']);
});
