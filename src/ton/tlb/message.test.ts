/*
 * Checks that messages, initial states and action lists survive a round trip through cells, and
 * that their layout and limits hold. Values pass through `write`, which runs a store function on a
 * fresh builder and gives the finished cell; loaders then read that cell, or its reference count,
 * bit length or equality is compared. Some cells are built bit by bit instead, for input that the
 * store functions do not produce, such as an anycast address or an unknown action.
 */
import { describe, expect, it } from 'vitest';
import { Address } from '../address';
import { beginCell } from '../cell/Builder';
import { Cell } from '../cell/Cell';
import { bytes } from './codecs';
import { Dictionary } from './dictionary';
import {
  external,
  internal,
  loadMessage,
  loadMessageRelaxed,
  type Message,
  storeMessage,
  storeMessageRelaxed,
} from './message';
import { loadOutList, type OutAction, storeOutList } from './outList';
import { library, loadStateInit, type StateInit, storeStateInit } from './stateInit';

/**
 * Workchain and hash both differ from those of `src`, so source and destination cannot be swapped
 * unnoticed.
 */
const to = new Address(0, new Uint8Array(32).fill(1));
const src = new Address(-1, new Uint8Array(32).fill(2));
const small = beginCell().storeUint(0xab, 8).endCell();
/**
 * A cell of exactly `bits` bits and no references, so that size alone decides where a body goes.
 */
const filled = (bits: number) => beginCell().storeUint(1, bits).endCell();
const write = (store: (builder: ReturnType<typeof beginCell>) => void) => beginCell().storeWritable(store).endCell();

describe('messages', () => {
  it('reads what it wrote, of every kind', () => {
    const init: StateInit = { code: small, data: Cell.EMPTY };
    const sent = internal({
      to,
      value: 5n,
      bounce: false,
      extracurrency: { 100: 3n, 7: 2n ** 200n },
      init,
      body: small,
    });
    // The values sit at edges: 2^63 does not fit a signed 64-bit number, 257 needs all of its 9
    // bits, and an external address of 0 bits must stay distinct from null. The body of 1000 bits
    // cannot share a cell with its header and takes the path through a reference.
    const messages: Message[] = [
      {
        ...sent,
        info: { ...sent.info, src, bounced: true, forwardFee: 9n, createdLt: 2n ** 63n, createdAt: 77 } as never,
      },
      external({ to, init, body: filled(1000) }),
      { ...external({ to }), info: { type: 'external-in', src: { bits: 9, value: 257n }, dest: to, importFee: 3n } },
      {
        info: { type: 'external-out', src, dest: { bits: 0, value: 0n }, createdLt: 1n, createdAt: 2 },
        init: null,
        body: small,
      },
    ];
    for (const message of messages) expect(loadMessage(write(storeMessage(message)).beginParse())).toEqual(message);
  });

  it('asks for a source only once a message is on the chain', () => {
    const message = internal({ to, value: 1n });
    // `storeMessage` only returns a writer here. The source is checked once that writer gets a
    // builder, so the error appears in the next line.
    expect(() => storeMessage(message)).not.toThrow();
    expect(() => write(storeMessage(message))).toThrow('no source');
    const cell = write(storeMessageRelaxed(message));
    expect(loadMessageRelaxed(cell.beginParse())).toEqual(message);
    expect(() => loadMessage(cell.beginParse())).toThrow('no source');
  });

  it('reads an anycast address as the one that begins with its prefix', () => {
    // Built by hand, because `loadParty` reads the anycast form while the writer takes a plain
    // `Address`.
    const cell = write((builder) => {
      builder.storeUint(0b0100, 4).storeAddress(src);
      // The tag 101 marks a standard address with anycast. A depth of 12 and a prefix of 12 bits
      // follow, then the workchain and the full hash.
      builder.storeUint(0b101, 3).storeUint(12, 5).storeUint(0xabc, 12).storeInt(0, 8).storeBytes(to.hash);
      builder
        .storeCoins(5)
        .storeBit(0)
        .storeCoins(0)
        .storeCoins(0)
        .storeUint(0, 64 + 32 + 2);
    });
    const { info } = loadMessage(cell.beginParse());
    // The prefix abc replaces the first 12 bits of the hash, which were 010. The fourth hex digit,
    // 1, stays, and 30 bytes of 01 follow it.
    expect(info).toMatchObject({ dest: Address.parse(`0:abc1${'01'.repeat(30)}`), value: { coins: 5n } });
  });

  it('refuses more currencies and actions than the chain has, however few cells name them', () => {
    // Ids 0 to 127, one entry each. Writing them succeeds, as the next line shows; it is the
    // reader that refuses.
    const extracurrency = Object.fromEntries(Array.from({ length: 128 }, (_, id) => [id, 1n]));
    const rich = write(storeMessageRelaxed(internal({ to, value: 1n, extracurrency })));
    expect(() => loadMessageRelaxed(rich.beginParse())).toThrow('Too many entries');

    // The same action object fills every place, which is enough because only the length counts
    // here.
    const list = (count: number) => write(storeOutList(new Array(count).fill({ type: 'setCode', newCode: small })));
    expect(loadOutList(list(255).beginParse())).toHaveLength(255);
    expect(() => loadOutList(list(256).beginParse())).toThrow('Too many actions');
  });

  it('puts state and body into the cell while they fit', () => {
    // This length already includes the bit for the missing state and the bit that places the empty
    // body.
    const bare = write(storeMessageRelaxed(internal({ to, value: 1n }))).bitLength;
    const refs = (message: Partial<Parameters<typeof internal>[0]>) =>
      write(storeMessageRelaxed(internal({ to, value: 1n, ...message }))).refs.length;
    // The body fills the cell to its last bit, 1023. One bit more, in the next line, and it moves
    // to a reference.
    expect(refs({ body: filled(1023 - bare) })).toBe(0);
    expect(refs({ body: filled(1024 - bare) })).toBe(1);
    const init = { code: small, data: small };
    // Both references belong to the state, which lies in the message cell itself, as does the
    // body.
    expect(refs({ init, body: small })).toBe(2);
    expect(refs({ init, body: filled(1000) })).toBe(3);
    // Four references are taken, or would be: the state or the body gives way.
    const four = beginCell().storeRef(small).storeRef(small).storeRef(small).storeRef(small).endCell();
    // The state takes two references and leaves two, too few for the four of the body. The body
    // therefore goes into a cell of its own: 2 + 1 = 3.
    expect(refs({ init, body: four })).toBe(3);
    const full = { ...init, libraries: new Dictionary(bytes(32), library, small) };
    // The currencies take one reference and the state would take the other three, leaving none for
    // the body. So the state moves out as well: one each for currencies, state and body.
    expect(refs({ init: full, extracurrency: { 1: 1n }, body: four })).toBe(3);

    // With 264 bits it would fit beside the header, but copying its bits there would lose its
    // kind. An exotic body therefore always goes by reference.
    const exotic = beginCell().storeUint(2, 8).storeUint(0, 256).endCell('library');
    const cell = write(storeMessageRelaxed(internal({ to, value: 1n, body: exotic })));
    expect(cell.refs).toEqual([exotic]);
    expect(loadMessageRelaxed(cell.beginParse()).body.kind).toBe('library');
  });
});

it('leaves out extra currencies of which there is nothing: with an amount of 0 the chain refuses the message', () => {
  const cell = write(storeMessageRelaxed(internal({ to, value: 1n, extracurrency: { 100: 0n } })));
  expect(cell.equals(write(storeMessageRelaxed(internal({ to, value: 1n }))))).toBe(true);
});

it('reads and writes all fields of an initial state', () => {
  const libraries = new Dictionary(bytes(32), library).set(small.hash(), { isPublic: true, root: small });
  // A depth of 0 and a `tock` of false are values, not absences, and must come back as such.
  const init: StateInit = { code: null, data: small, splitDepth: 0, special: { tick: true, tock: false }, libraries };
  const cell = write(storeStateInit(init));
  const read = loadStateInit(cell.beginParse());
  expect(read).toMatchObject({ code: null, splitDepth: 0, special: { tick: true, tock: false } });
  expect(read.libraries!.get(small.hash())).toEqual({ isPublic: true, root: small });
  // Writing the result again also covers `data`, which the comparisons above leave out.
  expect(write(storeStateInit(read)).equals(cell)).toBe(true);
});

it('reads and writes lists of actions in the order of execution', () => {
  const actions: OutAction[] = [
    { type: 'sendMsg', mode: 3, outMsg: internal({ to, value: 1n, body: small }) },
    { type: 'setCode', newCode: small },
    { type: 'reserve', mode: 2, currency: { coins: 4n, extracurrency: { 5: 6n } } },
    { type: 'changeLibrary', mode: 1, library: small.hash() },
    { type: 'changeLibrary', mode: 0, library: small },
  ];
  expect(loadOutList(write(storeOutList(actions)).beginParse())).toEqual(actions);
  expect(loadOutList(write(storeOutList([])).beginParse())).toEqual([]);
  // The reference makes the reader expect an action here; without one, the cell would count as the
  // end of the list.
  const unknown = beginCell().storeRef(Cell.EMPTY).storeUint(5, 32).endCell();
  expect(() => loadOutList(unknown.beginParse())).toThrow('Unknown action');
});
