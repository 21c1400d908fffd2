/*
 * Checks the transaction reader against a recorded transaction and the description reader against
 * cells built by hand. The recorded one also serves as raw material for a forged transaction with
 * too many outgoing messages. For descriptions, small writer functions put down the phases bit by
 * bit, and matching constants say what those bits must read back as. A table combines them into
 * one case for each kind.
 */
import { describe, expect, it } from 'vitest';
import { Address } from '../address';
import { toHex } from '../bytes';
import { type Builder, beginCell } from '../cell/Builder';
import { Cell } from '../cell/Cell';
import { readComment } from '../comment';
import { ref, uint } from './codecs';
import { Dictionary } from './dictionary';
import { loadTransaction } from './transaction';
import { loadDescription } from './transactionDescription';

/** From the real virtual machine: the comment "hello" with 1 TON arrives. */
const HELLO =
  'te6cckECBwEAAZsAA7Vxhn6tyFtocrghSQK9zKXdXyylwCc7wgFEI29Ldqt74JAAAAAABbjYBZFUNLAUBfFzCrFWsj7ZXsxZbGdud6cd7fB43uFE65xgAAAAAATEtAa0nOGAABRgwY4IAQIDAQGgBACCcpGs3Tot3aJSXGsdBT6rcbkiGb1/8IRmHPskypQKSX2+SPfhFAdBYTogYjIX+U/af3xoBFutSjsnnhMDqleTLBMCFQQJDuaygBhgwY4RBQYAw2gAMM/VuQttDlcEKSBXuZS7q+WUuATneEAohG3pbtVvfBMABhn6tyFtocrghSQK9zKXdXyylwCc7wgFEI29Ldqt74JQ7msoAAYII1oAAAAAAJiWgtaTnDAAAAAANDK2NjfAAJ5Ae+w9CQAAAAAAAAAAAB0AAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAFvAAAAAAAAAAAAAAAABLUUtpEnlC4z33SeGHxRhIq/htUa7i3D8ghbwxhQTn44E/FVvRg==';

describe('transactions', () => {
  it('reads one of the real virtual machine', () => {
    const cell = Cell.fromBase64(HELLO);
    const transaction = loadTransaction(cell.beginParse());
    // The hash is taken from the whole cell although the slice is read further afterwards:
    // loadTransaction captures the cell before its first read.
    expect(toHex(transaction.hash)).toBe(toHex(cell.hash()));
    // The match is partial, so fields that are not listed go unchecked. The total fees equal the
    // gas fees here, 396,400 nanotons.
    expect(transaction).toMatchObject({
      lt: 6_000_000n,
      totalFees: { coins: 396_400n, extracurrency: {} },
      outMessages: [],
      oldStatus: 'active',
      endStatus: 'active',
      inMessage: { info: { type: 'internal', value: { coins: 1_000_000_000n } } },
      description: {
        type: 'generic',
        computePhase: { type: 'vm', success: true, exitCode: 0, gasFees: 396_400n },
        actionPhase: { resultCode: 0, messagesCreated: 0 },
        aborted: false,
      },
    });
    expect(readComment(transaction.inMessage!.body)).toBe('hello');
    const { dest } = transaction.inMessage!.info as { dest: Address };
    // A transaction holds the account id without a workchain, so workchain 0 is supplied here to
    // compare it with the destination of the message.
    expect(dest.equals(new Address(0, transaction.address))).toBe(true);
  });

  it('refuses more out messages than the chain allows', () => {
    const cell = Cell.fromBase64(HELLO);
    // The first reference holds the messages. Since this transaction sends none, the first
    // reference inside it is the incoming message, which is reused below as the value of all 256
    // entries.
    const [messages, ...rest] = cell.refs;
    const many = new Dictionary(uint(15), ref);
    for (let index = 0; index < 256; index++) many.set(index, messages!.refs[0]!);
    // Copies the bits without the references, so that the first child can be replaced while the
    // others keep their places. The 15-bit message count is copied unchanged; the loader skips it,
    // so the refusal must come from reading the dictionary itself.
    const forged = beginCell().storeSlice(cell.part(0, cell.bitLength, 0, 0).beginParse());
    for (const child of [beginCell().storeBit(0).storeMaybeRef(many.toCell()).endCell(), ...rest])
      forged.storeRef(child);
    expect(() => loadTransaction(forged.endCell().beginParse())).toThrow('Too many entries');
  });

  // Five coins collected, no fees due, then the bits 10: the status changed, and to frozen.
  const storage = (builder: Builder) => builder.storeCoins(5).storeBit(0).storeUint(2, 2);
  // The leading 1 says that due fees follow, 6 coins. The credit is 7 coins, and the last 0 stands
  // for no extra currencies.
  const credit = (builder: Builder) => builder.storeBit(1).storeCoins(6).storeCoins(7).storeBit(0);
  /** The run was skipped for lack of gas; no actions. */
  const skipped = (builder: Builder) => builder.storeUint(0b010, 3).storeBit(0).storeBit(1);
  // The two 256-bit numbers fill the places of the two addresses. splitInfo below does not list
  // them, so their values are not compared.
  const split = (builder: Builder) => builder.storeUint(3, 6).storeUint(4, 6).storeUint(8, 256).storeUint(9, 256);

  const storagePhase = { storageFeesCollected: 5n, storageFeesDue: null, statusChange: 'frozen' };
  const creditPhase = { dueFeesCollected: 6n, credit: { coins: 7n } };
  // What the bits of skipped read back as: 0 for no run, 10 for index 2 in the list of reasons, 0
  // for no action phase, 1 for aborted. The destroyed bit is left to the cases, because a generic
  // transaction has its bounce phase before it.
  const run = { computePhase: { type: 'skipped', reason: 'no-gas' }, actionPhase: null, aborted: true };
  const splitInfo = { currentShardPrefixLength: 3, accountSplitDepth: 4 };

  // Nested writers run from the inside out: the innermost call puts down the first bits. In the
  // generic case 0b0000_1_1 is the four-bit tag, creditFirst and the presence bit of the storage
  // phase. After the run come 1 for a bounce phase, 00 for negative funds and 1 for destroyed.
  it.each<[string, (builder: Builder) => Builder, object]>([
    [
      'generic',
      (to) =>
        skipped(credit(storage(to.storeUint(0b0000_1_1, 6)).storeBit(1)))
          .storeBit(1)
          .storeUint(0, 2)
          .storeBit(1),
      {
        creditFirst: true,
        storagePhase,
        creditPhase,
        ...run,
        bouncePhase: { type: 'negative-funds' },
        destroyed: true,
      },
    ],
    ['storage', (to) => storage(to.storeUint(0b0001, 4)), { storagePhase }],
    [
      'tick-tock',
      (to) => skipped(storage(to.storeUint(0b001_1, 4))).storeBit(0),
      { isTock: true, storagePhase, ...run, destroyed: false },
    ],
    [
      'split-prepare',
      (to) => skipped(split(to.storeUint(0b0100, 4)).storeBit(0)).storeBit(1),
      { splitInfo, storagePhase: null, ...run, destroyed: true },
    ],
    [
      'split-install',
      (to) => split(to.storeUint(0b0101, 4)).storeRef(Cell.EMPTY).storeBit(1),
      { splitInfo, prepareTransaction: Cell.EMPTY, installed: true },
    ],
    [
      'merge-prepare',
      (to) => storage(split(to.storeUint(0b0110, 4))).storeBit(1),
      { splitInfo, storagePhase, aborted: true },
    ],
    [
      'merge-install',
      (to) =>
        skipped(credit(storage(split(to.storeUint(0b0111, 4)).storeRef(Cell.EMPTY).storeBit(1)).storeBit(1))).storeBit(
          0,
        ),
      { splitInfo, prepareTransaction: Cell.EMPTY, storagePhase, creditPhase, ...run, destroyed: false },
    ],
  ])('reads the description of kind %s', (type, write, expected) => {
    const slice = write(beginCell()).endCell().beginParse();
    expect(loadDescription(slice)).toMatchObject({ type, ...expected });
    // The partial match would not notice unread data, so the slice must also be used up. A field
    // read too narrowly at the end shows here.
    slice.endParse();
  });
});
