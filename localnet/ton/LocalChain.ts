/*
 * Keeps one network's ledger in memory: its blocks, the state of accounts from block to block, and
 * the messages that wait. Messages from outside are tried when they come and then queued; making a
 * block runs the queues through the emulator, records transactions and new states, and queues what
 * contracts send for the block after. Direct changes such as `put` or `rewrite` take the number of
 * the coming block, so readers of the newest block see them once it is made. Accounts with a
 * script get their answers from TypeScript functions and act through messages written for them.
 */
import type { Address } from '@/ton/address';
import { equalBytes, toHex } from '@/ton/bytes';
import { beginCell } from '@/ton/cell/Builder';
import { Cell } from '@/ton/cell/Cell';
import { ref, uint } from '@/ton/tlb/codecs';
import type { ExtraCurrency } from '@/ton/tlb/currency';
import { Dictionary } from '@/ton/tlb/dictionary';
import { external, loadMessage, type MessageInfo, storeMessage } from '@/ton/tlb/message';
import { storeOutList } from '@/ton/tlb/outList';
import type { TupleItem } from '@/ton/tlb/stack';
import { Refusal } from '../service';
import type { NetworkName } from '../world';
import { emptyState, missingAccount, type NewAccount, readAccount, writeAccount } from './account';
import { type AccountState, type Block, type Chain, type Executed, NO_METHOD, NotAccepted } from './chain';
import { type Refused, type Transacted, theEmulator } from './emulator';
import { runMethodOf } from './oneAccount';
import { type Action, isScripted, type Script } from './scripted';

/** The exit code of a get-method where no contract stands. */
const NO_CONTRACT = -256;
const ACTIVE = 2;
/**
 * Logical times of a block start at its seqno times this step, which lets `blockOf` find the block
 * by division: 5,000,000,003 belongs to block 5000.
 */
const LT_STEP = 1_000_000n;
/** Parsed states that are kept; a read of any other parses its text again. */
const KEPT_STATES = 512;
/** What nodes take from outside at the most. */
const MAX_EXTERNAL_BYTES = 65_535;
const MAX_EXTERNAL_DEPTH = 511;
/** 2025-01-01 */
const NUMBERING_START = 1_735_689_600;

interface Version {
  seqno: number;
  /** Base64 of the account as the node keeps it: far smaller in memory than its cells. */
  shard: string;
}

interface Account {
  address: Address;
  /** What the account was from each block on that changed it. */
  versions: Version[];
  /**
   * In order of execution, the newest last; `transactions` relies on this.
   */
  transactions: { lt: bigint; hash: Uint8Array; cell: string }[];
}

interface Waiting {
  to: Address;
  /** An action is written when its turn comes, on top of the data of the one before. */
  message: Cell | Action;
  /** How the message fared when it was accepted. It stands if the block finds everything as it was. */
  tried?: Run;
  /** Blocks that pass before it enters one. */
  lateBy?: number;
  /** Absent for a message that begins a chain of messages. */
  trace?: Uint8Array;
}

/**
 * A result together with what it was computed from, so that `execute` can tell whether it still
 * holds.
 */
interface Run {
  shard: string;
  seqno: number;
  time: number;
  result: Transacted | Refused;
}

interface LedgerOptions {
  network: NetworkName;
  /** Unix seconds. */
  now: () => number;
  /** Unix seconds that number the first block. Its time may lie before, where a history is played. */
  numberedAt: number;
  /** The last block of the world before this one. */
  after?: number;
  onBlock?: (block: Block) => void;
}

/** A first block far above the blocks of any earlier run, so that a running app sees a gap and drops what it knew. */
function firstSeqno({ network, numberedAt, after = 0 }: LedgerOptions): number {
  const apart = network === 'testnet' ? 1_000_000_000 : 0;
  // Numbers grow by ten for each second of the clock: one year after the start gives 315,360,000,
  // or 1,315,360,000 on testnet. `after + 10` takes over when the former world made blocks faster
  // than that, and 1000 is the floor for early clocks.
  return Math.max(10 * (numberedAt - NUMBERING_START) + apart, after + 10, 1000);
}

export class LocalChain implements Chain {
  readonly network: NetworkName;
  private readonly blocks: Block[];
  private readonly accounts = new Map<string, Account>();
  private readonly scripts = new Map<string, Script>();
  /**
   * Keyed by the version object itself, so a version that replaces another cannot be given the old
   * one's parsed state.
   */
  private readonly parsed = new Map<Version, AccountState>();
  /** By the hash of the transaction and, if one caused it, of the external message. */
  private readonly byHash = new Map<string, Executed>();
  readonly contracts: Address[] = [];
  /** Those of the block that is being made. */
  private newContracts: Address[] = [];
  /** Out messages of the last block. */
  private inner: Waiting[] = [];
  /** Accepted external messages. */
  private outer: Waiting[] = [];

  constructor(private readonly options: LedgerOptions) {
    this.network = options.network;
    const seqno = firstSeqno(options);
    // `onBlock` is not called for this first block. `createWorld` depends on that, because its
    // callback uses a `world` that is not yet assigned while the chains are built.
    this.blocks = [{ network: this.network, seqno, time: options.now(), transactions: [] }];
  }

  get newest(): Block {
    return this.blocks.at(-1)!;
  }

  get isBusy(): boolean {
    return this.inner.length + this.outer.length > 0;
  }

  /**
   * Blocks are numbered without gaps and stay in the list, so the distance from the first one is
   * the index.
   */
  block(seqno: number): Block | null {
    return this.blocks[seqno - this.blocks[0]!.seqno] ?? null;
  }

  /**
   * Several blocks may share a time; the last of them is taken. A time before the first block
   * gives null.
   */
  blockAtTime(time: number): Block | null {
    return this.blocks.findLast((block) => block.time <= time) ?? null;
  }

  /**
   * Expects a logical time from a block of this chain; for any other the result is null in spite
   * of the type.
   */
  blockOf(lt: bigint): Block {
    return this.block(Number(lt / LT_STEP))!;
  }

  put(account: NewAccount, script?: Script): void {
    const shard = writeAccount({ lastPaid: this.time(), ...account }).toBase64();
    // The next seqno keeps blocks that are already announced unchanged.
    this.change(this.at(account.address), { seqno: this.newest.seqno + 1, shard });
    if (account.code) this.newContracts.push(account.address);
    if (script) this.script(account.address, script);
  }

  issue(address: Address, currencies: ExtraCurrency): void {
    this.alter(address, (state) => {
      const all = { ...state.currencies };
      for (const [id, amount] of Object.entries(currencies)) all[Number(id)] = (all[Number(id)] ?? 0n) + amount;
      return { currencies: all };
    });
  }

  rewrite(address: Address, change: (data: Cell | null) => Cell): void {
    this.alter(address, ({ data }) => ({ data: change(data) }));
  }

  /**
   * Scripts have no versions: a new one takes effect at once, also for reads at older blocks.
   */
  script(address: Address, script: Script): void {
    this.scripts.set(address.toRawString(), script);
  }

  act(address: Address, action: Action, lateBy = 0): void {
    this.outer.push({ to: address, message: action, lateBy });
  }

  /**
   * Runs the message against the state at `seqno` as if in the following block, and throws if it
   * is not accepted. Nothing is recorded yet: the trial is only kept with the queued message, and
   * `execute` decides whether it can be used.
   */
  send(message: Cell, { seqno = this.newest.seqno, lateBy }: { seqno?: number; lateBy?: () => number } = {}): void {
    const to = externalDestination(message);
    const { code } = this.account(to, seqno);
    if (code && isScripted(code)) throw new NotAccepted('This account takes no messages from outside', null);
    const shard = this.versionAt(to, seqno)?.shard ?? missingAccount;
    const tried = this.transact(shard, message, seqno + 1, this.time());
    const { result } = tried;
    if (!result.accepted) throw new NotAccepted(result.error, result.exitCode);
    // The same message sent again while it waits succeeds without being queued twice.
    const isKnown = this.outer.some((other) => other.message instanceof Cell && other.message.equals(message));
    if (!isKnown) this.outer.push({ to, message, tried, lateBy: lateBy?.() });
  }

  makeBlock(): Block {
    // Messages between contracts go before those from outside. Those still late are left out here
    // and counted down below: with `lateBy` 2 a message misses two blocks and enters the third.
    const waiting = [...this.inner, ...this.outer.filter(({ lateBy }) => !lateBy)];
    // Both queues are renewed before anything runs, because `execute` adds to them and those
    // additions belong to the next block.
    this.inner = [];
    this.outer = this.outer.flatMap((one) => (one.lateBy ? [{ ...one, lateBy: one.lateBy - 1 }] : []));
    const block: Block = { network: this.network, seqno: this.newest.seqno + 1, time: this.time(), transactions: [] };
    for (const one of waiting) {
      try {
        this.execute(one, block);
      } catch (error) {
        // One message that can't be written or run must not take its block down.
        console.error(`A message to ${one.to} was lost: ${error}`);
      }
    }
    // The block is added after its messages ran. Until then `newest` is the block before, so
    // direct changes made by a script's `receive` get this block's number; those made in `onBlock`
    // get the next one.
    this.blocks.push(block);
    this.contracts.push(...this.newContracts);
    this.newContracts = [];
    this.options.onBlock?.(block);
    return block;
  }

  account(address: Address, seqno = this.newest.seqno): AccountState {
    // Throws for an unknown block, before any state is looked up.
    const { time } = this.announced(seqno);
    const version = this.versionAt(address, seqno);
    const state = version ? this.parse(address, version) : emptyState(address);
    // A script may compute its data from the block's time. This replaces the data in the returned
    // copy and leaves the stored version alone.
    const data = this.scripts.get(address.toRawString())?.data?.(time);
    return data ? { ...state, data } : state;
  }

  run(address: Address, method: string, args: TupleItem[], seqno = this.newest.seqno) {
    const state = this.account(address, seqno);
    const { time } = this.announced(seqno);
    const methods = this.scripts.get(address.toRawString())?.methods;
    // Scripted methods come first, even where no code stands. `hasOwn` keeps inherited names such
    // as `toString` from passing for methods.
    if (methods && Object.hasOwn(methods, method)) return { exitCode: 0, stack: methods[method]!(args, state, time) };
    if (!state.code) return { exitCode: NO_CONTRACT, stack: [] };
    if (isScripted(state.code)) return { exitCode: NO_METHOD, stack: [] };
    return runMethodOf({ ...state, code: state.code }, method, args, time);
  }

  transactions(address: Address, lt: bigint, hash: Uint8Array, count: number): Cell[] {
    const all = this.accounts.get(address.toRawString())?.transactions ?? [];
    // Both parts must match. If nothing does, the index is -1 and the slice is empty; with index 4
    // and a count of 3, transactions 4, 3 and 2 are returned, newest first.
    const index = all.findLastIndex((one) => one.lt === lt && equalBytes(one.hash, hash));
    return all
      .slice(Math.max(0, index + 1 - count), index + 1)
      .reverse()
      .map(({ cell }) => Cell.fromBase64(cell));
  }

  executed(hash: Uint8Array): Executed | null {
    return this.byHash.get(toHex(hash)) ?? null;
  }

  isWaiting(hash: Uint8Array): boolean {
    // Queued actions have no message cell yet, so they are passed over.
    return this.outer.some(({ message }) => message instanceof Cell && equalBytes(message.hash(), hash));
  }

  private announced(seqno: number): Block {
    const block = this.block(seqno);
    if (!block) throw new Refusal(404, `Block ${seqno} is not known`);
    return block;
  }

  private time(): number {
    // Block times must not decrease, even if the world's clock is turned back; `blockAtTime`
    // searches on that assumption.
    return Math.max(this.newest.time, this.options.now());
  }

  private ltOf(seqno: number): bigint {
    return BigInt(seqno) * LT_STEP;
  }

  private at(address: Address): Account {
    const key = address.toRawString();
    const account = this.accounts.get(key) ?? { address, versions: [], transactions: [] };
    this.accounts.set(key, account);
    return account;
  }

  private versionAt(address: Address, seqno: number): Version | undefined {
    return this.accounts.get(address.toRawString())?.versions.findLast((version) => version.seqno <= seqno);
  }

  /**
   * Keeps at most one version for a block, with seqnos ascending, as `versionAt` needs. A later
   * change in the same block replaces the earlier one.
   */
  private change({ versions }: Account, version: Version): void {
    if (versions.at(-1)?.seqno === version.seqno) versions.pop();
    versions.push(version);
  }

  private alter(address: Address, changes: (state: AccountState) => Partial<NewAccount>): void {
    const account = this.at(address);
    // Starts from the last version, even one not yet in a block, so that several changes before
    // the next block build on each other.
    const state = readAccount(address, Cell.fromBase64(account.versions.at(-1)?.shard ?? missingAccount));
    const shard = writeAccount({
      ...state,
      code: state.code ?? undefined,
      data: state.data ?? undefined,
      lastPaid: state.storage?.lastPaid,
      ...changes(state),
    });
    this.change(account, { seqno: this.newest.seqno + 1, shard: shard.toBase64() });
  }

  private transact(shard: string, message: Cell, seqno: number, time: number): Run {
    const request = { account: shard, message: message.toBase64(), time, lt: this.ltOf(seqno) };
    try {
      return { shard, seqno, time, result: theEmulator().transact(request) };
    } catch (error) {
      // An emulator failure becomes a refusal, which callers handle like any other message that
      // was not accepted.
      return { shard, seqno, time, result: { accepted: false, exitCode: null, error: String(error) } };
    }
  }

  private execute({ to, message: given, tried, trace }: Waiting, block: Block): void {
    const account = this.at(to);
    const shard = account.versions.at(-1)?.shard ?? missingAccount;
    const message = given instanceof Cell ? given : actionMessage(to, given, shard);
    const { seqno, time } = block;
    // The result depends on the account, the logical time derived from the seqno, and the time. If
    // one of them differs, the message is run again.
    const isCurrent = tried?.shard === shard && tried.seqno === seqno && tried.time === time;
    const { result } = isCurrent ? tried : this.transact(shard, message, seqno, time);
    if (!result.accepted) {
      // An earlier message of this block may have used up the seqno or the money. What contracts send always runs.
      if (!isFromOutside(message)) console.error(`A message to ${to} was lost: ${result.error}`);
      return;
    }

    const transaction = Cell.fromBase64(result.transaction);
    const done = { address: to, lt: ltOfTransaction(transaction), hash: transaction.hash() };
    // The first transaction's hash names the whole trace; out messages carry it on to the
    // transactions they cause.
    const executed = { ...done, trace: trace ?? done.hash };
    this.byHash.set(toHex(done.hash), executed);
    if (isFromOutside(message)) this.byHash.set(toHex(message.hash()), executed);
    block.transactions.push(done);
    account.transactions.push({ lt: done.lt, hash: done.hash, cell: result.transaction });
    this.change(account, { seqno: block.seqno, shard: result.account });
    if (madeContract(transaction)) this.newContracts.push(to);
    for (const cell of outMessages(transaction)) {
      const { info } = loadMessage(cell.beginParse());
      if (info.type === 'internal') this.inner.push({ to: info.dest, message: cell, trace: executed.trace });
    }
    const { receive } = this.scripts.get(to.toRawString()) ?? {};
    // Messages written from an action are not shown to `receive`, or a script would be answering
    // its own actions. The action it returns waits in `outer` and starts a trace of its own.
    const action = given instanceof Cell && receive?.(loadMessage(message.beginParse()), block.time);
    if (action) this.act(to, action);
  }

  private parse(address: Address, version: Version): AccountState {
    const state = this.parsed.get(version) ?? readAccount(address, Cell.fromBase64(version.shard));
    // Deleting and setting again moves the entry to the end of the map, so the first key is the
    // one unused for longest and is dropped beyond the limit.
    this.parsed.delete(version);
    this.parsed.set(version, state);
    if (this.parsed.size > KEPT_STATES) this.parsed.delete(this.parsed.keys().next().value!);
    return state;
  }
}

/**
 * The header of an internal message starts with a 0 bit, that of an external one with a 1.
 */
const isFromOutside = (message: Cell) => message.beginParse().loadBit();

function externalDestination(message: Cell): Address {
  // Size and depth are checked before parsing. A message that cannot be parsed leaves `info`
  // undefined and is refused like one of the wrong kind.
  if (message.toBoc().length > MAX_EXTERNAL_BYTES) throw new NotAccepted('The message is too large', null);
  if (message.depth() > MAX_EXTERNAL_DEPTH) throw new NotAccepted('The message is too deep', null);
  let info: MessageInfo | undefined;
  try {
    info = loadMessage(message.beginParse()).info;
  } catch {}
  if (info?.type !== 'external-in') throw new NotAccepted('Not a message from outside to a contract', null);
  return info.dest;
}

/**
 * Writes the body as two references, the list of messages to send and the data to store. Without
 * new data the current data is put in again, so an action that just sends leaves it unchanged.
 * Mode 1 pays the fees apart from the message's value.
 */
function actionMessage(to: Address, { messages = [], data }: Action, shard: string): Cell {
  const actions = messages.map(({ message, mode = 1 }) => ({ type: 'sendMsg' as const, mode, outMsg: message }));
  const body = beginCell()
    .storeRef(beginCell().storeWritable(storeOutList(actions)).endCell())
    .storeRef(data ?? readAccount(to, Cell.fromBase64(shard)).data ?? Cell.EMPTY)
    .endCell();
  return beginCell()
    .storeWritable(storeMessage(external({ to, body })))
    .endCell();
}

/**
 * Skips the 4-bit tag and the 256-bit account address that stand before the logical time.
 */
export const ltOfTransaction = (transaction: Cell): bigint =>
  transaction
    .beginParse()
    .skip(4 + 256)
    .loadUintBig(64);

/** True if the account became active. */
function madeContract(transaction: Cell): boolean {
  // Steps over the tag, address, logical time, previous hash and logical time, time and
  // out-message count: 691 bits. Two states of 2 bits follow, first the one before and then the
  // one after, so the order of the reads matters.
  const slice = transaction.beginParse().skip(4 + 256 + 64 + 256 + 64 + 32 + 15);
  const before = slice.loadUint(2);
  return slice.loadUint(2) === ACTIVE && before !== ACTIVE;
}

/** The message cells as the chain carries them: writing a parsed message again may change its hash. */
function outMessages(transaction: Cell): Cell[] {
  // The first reference holds the optional incoming message and then the outgoing ones, so the
  // former has to be read past before the dictionary.
  const messages = transaction.refs[0]!.beginParse();
  messages.loadMaybeRef();
  return Dictionary.load(messages, uint(15), ref).values();
}
