import { expect, test } from 'vitest';
import { Address } from '../address';
import { beginCell } from '../cell/Builder';
import { commentBody, readComment } from '../comment';
import { type JettonTransfer, jettonTransferBody, readJettonTransfer } from './jettonTransfer';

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
