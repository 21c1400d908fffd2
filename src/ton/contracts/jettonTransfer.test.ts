import { expect, test } from 'vitest';
import { Address } from '../address';
import { beginCell } from '../cell/Builder';
import { Cell } from '../cell/Cell';
import { toNano } from '../coins';
import { commentBody, readComment } from '../comment';
import {
  coinsGivenAway,
  type JettonTransfer,
  jettonTransferBody,
  readJettonSpending,
  readJettonTransfer,
} from './jettonTransfer';

const bare: JettonTransfer = {
  queryId: 0n,
  amount: 10_000_000n,
  destination: new Address(0, new Uint8Array(32).fill(1)),
  responseDestination: null,
  customPayload: null,
  forwardTonAmount: 1n,
  forwardPayload: null,
};

/** `bare` up to its forward payload, field by field as the standard has it. */
const head = () =>
  beginCell()
    .storeUint(0x0f8a7ea5, 32)
    .storeUint(0, 64)
    .storeCoins(10_000_000)
    .storeAddress(bare.destination)
    .storeUint(0, 2)
    .storeBit(0)
    .storeCoins(1);

test('a transfer is written as the standard says, and read back', () => {
  expect(jettonTransferBody(bare).equals(head().storeBit(0).endCell())).toBe(true);
  const full = {
    ...bare,
    queryId: 2n ** 64n - 1n,
    responseDestination: new Address(-1, new Uint8Array(32).fill(2)),
    customPayload: commentBody('claim'),
    forwardPayload: commentBody('Lunch'),
  };
  for (const transfer of [bare, full]) expect(readJettonTransfer(jettonTransferBody(transfer))).toEqual(transfer);
});

test('a forward payload may stand in the body itself, or be left out', () => {
  const inline = readJettonTransfer(head().storeBit(0).storeUint(0, 32).storeStringTail('Lunch').endCell());
  expect(inline?.forwardPayload && readComment(inline.forwardPayload)).toBe('Lunch');
  expect(readJettonTransfer(head().endCell())).toEqual(bare);
});

test.each([
  ['another operation', jettonTransferBody(bare, 0xd750cec9)],
  ['a body that is cut off', jettonTransferBody(bare).part(0, 200, 0, 0)],
  ['a reference that is announced and missing', head().storeBit(1).endCell()],
])('%s is no transfer', (_, body) => expect(readJettonTransfer(body)).toBeNull());

const [owner, stranger, friend] = [2, 3, 4].map((byte) => new Address(0, new Uint8Array(32).fill(byte)));
const sent = { ...bare, destination: friend!, responseDestination: owner!, forwardTonAmount: toNano('50') };
const burn = (response: Address | null = owner!) =>
  beginCell().storeUint(0x595f07bc, 32).storeUint(7, 64).storeCoins(1_250_000_000n).storeAddress(response);

test.each<[string, (response: Address | null) => Cell, object, { gas: bigint }]>([
  [
    'a transfer',
    (responseDestination) => jettonTransferBody({ ...sent, responseDestination }),
    { kind: 'transfer', amount: 10_000_000n, destination: friend, forwardTonAmount: toNano('50') },
    { gas: toNano('0.1') },
  ],
  [
    'a transfer that passes on a nanoton',
    (responseDestination) => jettonTransferBody({ ...sent, responseDestination, forwardTonAmount: 1n }),
    { kind: 'transfer', forwardTonAmount: 1n },
    { gas: toNano('50.1') },
  ],
  [
    'a transfer to oneself',
    (responseDestination) => jettonTransferBody({ ...sent, responseDestination, destination: owner! }),
    { kind: 'transfer', destination: owner },
    { gas: toNano('50.1') },
  ],
  [
    'a burn',
    (response) => burn(response).storeBit(0).endCell(),
    { kind: 'burn', amount: 1_250_000_000n, destination: null },
    { gas: toNano('50.1') },
  ],
  [
    'USDe from their time lock',
    (responseDestination) => jettonTransferBody({ ...sent, responseDestination }, 0xd750cec9),
    { kind: 'usdeWithdrawal', amount: 10_000_000n, destination: friend },
    { gas: toNano('0.1') },
  ],
])('%s gives away jettons, and all coins that do not come back', (_, body, expected, { gas }) => {
  const attached = toNano('50.1');
  const given = (response: Address | null) => coinsGivenAway(readJettonSpending(body(response))!, attached, owner!);
  expect(readJettonSpending(body(owner!))).toMatchObject({ ...expected, responseDestination: owner });
  expect([owner!, stranger!, null].map(given)).toEqual([attached - gas, attached, attached]);
  for (const bits of [32, 96, 104, 300]) expect(() => readJettonSpending(body(owner!).part(0, bits, 0, 0))).toThrow();
});

test('other bodies give no jettons away, and a burn may end with its addresses', () => {
  for (const body of [Cell.EMPTY, commentBody('Burn'), beginCell().storeUint(0x5eed, 32).endCell()]) {
    expect(readJettonSpending(body)).toBeNull();
  }
  expect(readJettonSpending(burn().endCell())).toMatchObject({ kind: 'burn', customPayload: null });
});
