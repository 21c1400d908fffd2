/*
 * Times the app's own cell, dictionary and wallet code against ton3-core on the same tasks, and
 * prints both times, their ratio and the ratio aimed for. Inputs are random but made once for each
 * comparison, outside the timed calls, so both sides work on equal data. `compare` takes two
 * functions and lets `median` time them one after the other. The last benchmark has no rival: it
 * checks that the cost of a cell stays level as trees grow.
 */
import {
  BOC,
  Coins,
  Contracts,
  HashmapE,
  Address as OtherAddress,
  Builder as OtherBuilder,
  type Cell as OtherCell,
} from 'ton3-core';
import { Address } from '@/ton/address';
import { beginCell } from '@/ton/cell/Builder';
import { Cell } from '@/ton/cell/Cell';
import { commentBody } from '@/ton/comment';
import { keyPairFromSeed } from '@/ton/keys/sign';
import { bytes, uint } from '@/ton/tlb/codecs';
import { Dictionary } from '@/ton/tlb/dictionary';
import { external, internal, storeMessage } from '@/ton/tlb/message';
import { WalletContractV4 } from '@/ton/wallets/classic';
import { WalletContractV5R1 } from '@/ton/wallets/v5r1/WalletContractV5R1';

/** Median time of a call in milliseconds, once the engine has had a tenth of a second to compile it. */
function median(call: () => unknown): number {
  const sample = (calls: number): number => {
    const start = performance.now();
    for (let i = 0; i < calls; i++) call();
    return (performance.now() - start) / calls;
  };
  // Single calls warm the engine up, and the last of them tells how long a call takes. A slow one
  // runs only twice: once before the loop and once in it. Above 300 ms that last time is the
  // result, as 15 more samples would take too long.
  let first = sample(1);
  for (const end = performance.now() + 100; performance.now() < end; ) first = sample(1);
  if (first > 300) return first;

  // Short calls are timed many at once, since the clock costs time itself.
  const times = Array.from({ length: 15 }, () => sample(Math.ceil(1 / first)));
  // With 15 samples in order, place 7 is the middle one: seven are below it and seven above. The
  // comparison function is needed because `sort` would otherwise order numbers as text.
  return times.sort((a, b) => a - b)[7]!;
}

const row = (...cells: string[]) =>
  console.log(cells.map((cell, i) => (i ? cell.padStart(11) : cell.padEnd(34))).join(''));

function compare(name: string, goal: number, ours: () => unknown, theirs: () => unknown): void {
  const [our, their] = [median(ours), median(theirs)];
  // 0.5 ms for ours and 20 ms for theirs print as 40×, so a higher ratio is better for ours.
  row(name, our.toFixed(4), their.toFixed(2), `${Math.round(their / our)}×`, `${goal}×`);
}

const random = (length: number) => crypto.getRandomValues(new Uint8Array(length));

/** Data of distinct cells, 8 to 107 bytes each. */
const randomData = (count: number) => Array.from({ length: count }, () => random(8 + Math.floor(Math.random() * 100)));

/** Four references in each cell, as far as there are cells. */
function tree<T>(data: readonly Uint8Array[], make: (data: Uint8Array, refs: T[]) => T): T {
  const cells = new Array<T>(data.length);
  // Cell `i` refers to cells `4i + 1` to `4i + 4`. Going from the last to the first makes every
  // cell after those it refers to. `slice` stops at the end of the array: of 6 cells, the root
  // refers to 1 to 4, cell 1 to cell 5 alone, and the others to none.
  for (let i = data.length - 1; i >= 0; i--) cells[i] = make(data[i]!, cells.slice(4 * i + 1, 4 * i + 5));
  return cells[0]!;
}

function ourTree(data: readonly Uint8Array[]): Cell {
  const root = tree<Cell>(data, (data, refs) => {
    const builder = beginCell().storeBytes(data);
    for (const ref of refs) builder.storeRef(ref);
    return builder.endCell();
  });
  // Asking for the root's hash puts the hashing into the measured time, as the other library does
  // it during building.
  root.hash();
  return root;
}

/** It hashes each cell while building it. */
const otherTree = (data: readonly Uint8Array[]) =>
  tree<OtherCell>(data, (data, refs) => new OtherBuilder().storeBytes(data).storeRefs(refs).cell());

function benchTrees(): void {
  const inputs = [1, 100, 1000, 10_000].map(randomData);
  for (const data of inputs) {
    const goal = data.length === 10_000 ? 1000 : 100;
    const bag = ourTree(data).toBoc();
    compare(
      `read a bag, ${data.length} cells`,
      goal,
      () => Cell.fromBoc(bag),
      () => BOC.from(bag),
    );
  }
  // At 10,000 cells the other one takes minutes.
  for (const data of inputs.slice(0, 3)) {
    // Both trees are built here, outside the timed functions, so only the writing is measured.
    const [ours, theirs] = [ourTree(data), new BOC([otherTree(data)])];
    const options = { hash_crc32: true, topological_order: 'depth-first' } as const;
    compare(
      `write it, ${data.length} cells`,
      100,
      () => ours.toBoc(),
      () => theirs.toBytes(options),
    );
  }
  for (const data of inputs) {
    compare(
      `build and hash, ${data.length} cells`,
      100,
      () => ourTree(data),
      () => otherTree(data),
    );
  }
}

function benchDictionary(): void {
  const entries = Array.from({ length: 1000 }, (_, i) => [random(32), i] as const);
  const write = () => {
    const dictionary = new Dictionary(bytes(32), uint(32));
    for (const [key, value] of entries) dictionary.set(key, value);
    // `toCell` may return nothing, but this dictionary has 1000 entries.
    return dictionary.toCell()!;
  };
  const serializers = {
    key: (key: Uint8Array) => new OtherBuilder().storeBytes(key).bits,
    value: (value: number) => new OtherBuilder().storeUint(value, 32).cell(),
  };
  const writeOther = () => {
    // Keys are 32 bytes, which makes 256 bits.
    const dictionary = new HashmapE<Uint8Array, number>(256, { serializers });
    for (const [key, value] of entries) dictionary.set(key, value);
    return dictionary.cell();
  };
  compare('write a dictionary, 1000 keys', 30, () => write().hash(), writeOther);

  const ours = write();
  const theirs = writeOther();
  const deserializers = {
    key: (key: unknown[]) => key,
    value: (value: OtherCell) => value.slice().loadUint(32),
  };
  compare(
    'read it',
    30,
    () => [...new Dictionary(bytes(32), uint(32), ours)],
    () => [...HashmapE.parse(256, theirs.slice(), { deserializers } as never)],
  );
}

function benchTransfers(): void {
  const { publicKey, secretKey } = keyPairFromSeed(random(32));
  const to = new Address(0, random(32));
  const args = { seqno: 7, secretKey, timeout: 1_800_000_000, sendMode: 1 };
  const owner = { workchain: 0, publicKey };
  const write = (wallet: Address, body: Cell) =>
    beginCell()
      .storeWritable(storeMessage(external({ to: wallet, body })))
      .endCell()
      .toBoc();

  // The request is put together by hand, field by field, and its order must stay as it is. Both
  // wallet versions below are compared with this same one.
  const writeOther = () => {
    const message = new Contracts.MessageInternal(
      { bounce: true, src: OtherAddress.NONE as never, dest: new OtherAddress(to.toString()), value: new Coins(1) },
      { body: new OtherBuilder().storeUint(0, 32).storeString('hello').cell() },
    );
    const body = new OtherBuilder().storeUint(698983191, 32).storeUint(args.timeout, 32).storeUint(args.seqno, 32);
    const request = body.storeUint(0, 8).storeUint(1, 8).storeRef(message.cell()).cell();
    const dest = new OtherAddress(to.toString());
    return new BOC([new Contracts.MessageExternalIn({ dest }, { body: request }).sign(secretKey)]).toBytes({
      hash_crc32: true,
    });
  };
  for (const [name, wallet] of [
    ['V4R2', WalletContractV4.create(owner)],
    ['V5R1', WalletContractV5R1.create(owner)],
  ] as const) {
    // The message is made anew in each call, since building it is part of what is timed. Its value
    // of 10^9 nanotons equals the `Coins(1)` of the other side.
    const messages = () => [internal({ to, value: 10n ** 9n, body: commentBody('hello') })];
    const ours = () => write(wallet.address, wallet.createTransfer({ ...args, messages: messages() }));
    compare(`${name} transfer: build, sign, write`, 10, ours, writeOther);
  }
}

/** The time for a cell should hardly depend on how many there are. */
function benchGrowth(): void {
  row('\nµs a cell', 'build, hash', 'write', 'read');
  for (const count of [100, 10_000, 100_000]) {
    const data = randomData(count);
    const root = ourTree(data);
    const bag = root.toBoc();
    // `map` also passes an index and the array, which `median` ignores.
    const times = [() => ourTree(data), () => root.toBoc(), () => Cell.fromBoc(bag)].map(median);
    // Milliseconds for the whole tree become microseconds for a cell: 50 ms for 10,000 cells print
    // as 5.00.
    row(`${count} cells`, ...times.map((time) => ((time / count) * 1000).toFixed(2)));
  }
}

row('ms', 'ours', 'ton3-core', 'ratio', 'goal');
benchTrees();
benchDictionary();
benchTransfers();
benchGrowth();
