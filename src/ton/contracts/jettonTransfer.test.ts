/*
 * Checks jetton message bodies in both directions, then how `shareOut` divides the coins of
 * messages. The first part builds bodies by hand with `head` and `burn`, so writer and readers are
 * held to a layout spelled out here and not just to each other. The second part is a table in a
 * small language: `message` turns "10 to friend forward 0.25 rest me" into input for `shareOut`,
 * and the result is printed as "friend 0.25, gas 9.75" for comparison.
 */
import { expect, test } from 'vitest';
import { Address } from '../address';
import { beginCell } from '../cell/Builder';
import { Cell } from '../cell/Cell';
import { fromNano, toNano } from '../coins';
import { commentBody, readComment } from '../comment';
import {
  type JettonTransfer,
  jettonTransferBody,
  readJettonSpending,
  readJettonTransfer,
  shareOut,
} from './jettonTransfer';

/**
 * Fields that may be missing are null here; other tests spread this object and replace what they
 * need.
 */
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
  // `head` stops before the forward payload, and the closing 0 bit says that none follows in a
  // reference.
  expect(jettonTransferBody(bare).equals(head().storeBit(0).endCell())).toBe(true);
  // 2^64 - 1 is the largest id that fits its 64 bits, and a `number` could not hold it exactly.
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
  // After a 0 bit the rest of the body is the payload itself: here 32 zero bits and a text, which
  // together make a comment.
  const inline = readJettonTransfer(head().storeBit(0).storeUint(0, 32).storeStringTail('Lunch').endCell());
  expect(inline?.forwardPayload && readComment(inline.forwardPayload)).toBe('Lunch');
  // Even the payload's bit may be absent; the body then reads as if the bit were 0.
  expect(readJettonTransfer(head().endCell())).toEqual(bare);
});

// Each of these gives null, not an exception. The cut at 200 bits falls inside the destination:
// operation, query id and amount take 32 + 64 + 28 = 124 bits, and the address needs 267 more.
test.each([
  ['another operation', jettonTransferBody(bare, 0xd750cec9)],
  ['a body that is cut off', jettonTransferBody(bare).part(0, 200, 0, 0)],
  ['a reference that is announced and missing', head().storeBit(1).endCell()],
])('%s is no transfer', (_, body) => expect(readJettonTransfer(body)).toBeNull());

const [owner, friend] = [2, 4].map((byte) => new Address(0, new Uint8Array(32).fill(byte)));
const sent = { ...bare, destination: friend!, responseDestination: owner!, forwardTonAmount: toNano('50') };
const burn = () =>
  beginCell().storeUint(0x595f07bc, 32).storeUint(7, 64).storeCoins(1_250_000_000n).storeAddress(owner!);

test.each([
  [
    'a transfer',
    jettonTransferBody(sent),
    { kind: 'transfer', amount: 10_000_000n, destination: friend, forwardTonAmount: toNano('50') },
  ],
  ['a burn', burn().storeBit(0).endCell(), { kind: 'burn', amount: 1_250_000_000n, destination: null }],
  [
    'USDe from their time lock',
    jettonTransferBody(sent, 0xd750cec9),
    { kind: 'usdeWithdrawal', amount: 10_000_000n, destination: friend },
  ],
])('%s gives away jettons', (_, body, expected) => {
  expect(readJettonSpending(body)).toMatchObject({ ...expected, responseDestination: owner });
  // The cuts leave the operation alone, add the query id, end within the amount and end within the
  // first address. Once the operation is known, a broken body throws here, whereas
  // `readJettonTransfer` gives null.
  for (const bits of [32, 96, 104, 300]) expect(() => readJettonSpending(body.part(0, bits, 0, 0))).toThrow();
});

test('other bodies give no jettons away, and a burn may end with its addresses', () => {
  // An empty cell, a text comment and an unknown operation are no broken spendings, so they give
  // null and do not throw.
  for (const body of [Cell.EMPTY, commentBody('Burn'), beginCell().storeUint(0x5eed, 32).endCell()]) {
    expect(readJettonSpending(body)).toBeNull();
  }
  // This body lacks the bit that announces a custom payload, and the absence counts as none.
  expect(readJettonSpending(burn().endCell())).toMatchObject({ kind: 'burn', customPayload: null });
});

/**
 * A name's position becomes its address byte, from 0 for `me` to 4 for `keeper`, so addresses
 * differ and can be turned back into names.
 */
const parties = Object.fromEntries(
  ['me', 'wallet', 'friend', 'stranger', 'keeper'].map((name, byte) => [
    name,
    { name, address: new Address(0, new Uint8Array(32).fill(byte)) },
  ]),
);

/** "200 to friend, forward 50, rest stranger": what a message says. Without "to" it is a burn. "unknown" has no one's word. */
function message(text: string) {
  const [coins, ...words] = text.split(' ');
  // Gives the word right behind the named one: in "200 to friend rest me", `after('rest')` is
  // "me".
  const after = (word: string) => (words.includes(word) ? words[words.indexOf(word) + 1]! : undefined);
  // A missing word gives null, and so does a name that is no party, such as "nobody".
  const [recipient, rest] = [after('to'), after('rest')].map((name) => (name && parties[name]) || null);
  // "plain" leaves `asks` undefined. Otherwise the forward amount defaults to 1 nanoton, and
  // `keeper` receives the rest when no party is named for it.
  return {
    coins: toNano(coins!),
    payer: parties.me!.address,
    target: parties.wallet!,
    asks: words.includes('plain')
      ? undefined
      : {
          recipient: recipient!,
          responseDestination: rest?.address ?? null,
          forwardTonAmount: toNano(after('forward') ?? '0.000000001'),
          isReliable: !words.includes('unknown'),
          rest: rest ?? parties.keeper!,
        },
  };
}

test.each<[string, string[], string[]]>([
  ['coins go where the message goes', ['0.05 plain'], ['wallet 0.05, gas 0']],
  ['what comes back is gas, however much', ['200 to friend rest me'], ['friend 0, gas 200']],
  ['so is what goes on to the payer', ['200 to me forward 50 rest me'], ['me 0, gas 200']],
  ['coins that go on', ['10 to friend forward 0.25 rest me'], ['friend 0.25, gas 9.75']],
  ['no more goes on than there is', ['10 to friend forward 11 rest me'], ['friend 10, gas 0']],
  ['the rest for a stranger', ['200 to friend rest stranger'], ['friend 0, stranger 200, gas 0']],
  ['the rest for nobody', ['200 to friend forward 1 rest nobody'], ['friend 1, keeper 199, gas 0']],
  ['one receiver gains once', ['200 to friend forward 1 rest friend'], ['friend 200, gas 0']],
  ['a burn', ['200 rest me', '200 rest stranger'], ['wallet 0, gas 200', 'wallet 0, stranger 200, gas 0']],
  ['an unknown contract may keep all', ['0.3 unknown to friend rest me'], ['friend 0, wallet 0.3, gas 0']],
  ['or do as it is told', ['5 unknown to friend forward 4 rest stranger'], ['friend 0, wallet 5 for stranger, gas 0']],
  ['it has burnt tokens, too', ['5 unknown rest nobody'], ['wallet 5, gas 0']],
  [
    'small change in all',
    ['0.1 unknown to friend', '0.09 to friend rest stranger', '1 to friend forward 0.01 rest me'],
    ['friend 0, gas 0.1', 'friend 0, gas 0.09', 'friend 0, gas 1'],
  ],
  [
    'much change in all',
    ['0.1 unknown to friend', '0.1 to friend rest stranger', '1 to friend forward 0.01 rest me'],
    ['friend 0, wallet 0.1, gas 0', 'friend 0, stranger 0.1, gas 0', 'friend 0.01, gas 0.99'],
  ],
])('who gets what: %s', (_, messages, expected) => {
  // The messages of a row go into one call, because the last two rows depend on their sum.
  const said = shareOut(messages.map(message)).map(({ gains, gas }) => {
    // "for" is added when `meantFor` is the address of a party, as in "wallet 5 for stranger".
    const texts = gains.map(({ target, coins, meantFor }) => {
      const next = Object.values(parties).find(({ address }) => meantFor?.equals(address));
      return `${target.name} ${fromNano(coins)}${next ? ` for ${next.name}` : ''}`;
    });
    return [...texts, `gas ${fromNano(gas)}`].join(', ');
  });
  expect(said).toEqual(expected);
});
