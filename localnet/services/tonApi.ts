/*
 * Answers HTTP requests about blocks, accounts, transactions and get methods from the local chain
 * of the network that the host names. Handlers read the path, look up a block or account on that
 * chain, and shape plain JSON with amounts and logical times as decimal strings and hashes in
 * Base64. Most routes that name a block by number, and those for history, measure it against the
 * block that `takeNewest` gives, so a block past that one counts as unknown even when the chain
 * has it. Nothing is kept between calls here.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import { Address } from '@/ton/address';
import { fromBase64, toBase64, utf8 } from '@/ton/bytes';
import { writeBoc } from '@/ton/cell/boc';
import { Cell } from '@/ton/cell/Cell';
import { parseStack, serializeStack } from '@/ton/tlb/stack';
import { takeNewest, takePostponement } from '../faults';
import { readPart } from '../requests';
import { type Call, Refusal, service } from '../service';
import { type AccountState, type Block, type Chain, NotAccepted } from '../ton/chain';
import { configAddress, configCell } from '../ton/config';
import { ltOfTransaction } from '../ton/LocalChain';
import { parseTransaction } from '../ton/parsedTransaction';
import type { NetworkName } from '../world';

/**
 * Length of a history answer, also for the parsed route when its count is absent, zero or not a
 * number.
 */
const PAGE = 20;
/**
 * The bits of 0x8000000000000000 read as a signed 64-bit number: TON's id for a shard that is not
 * split.
 */
const WHOLE_SHARD = '-9223372036854775808';

/**
 * Made from the network, the number and the purpose alone, so a block has the same hash in each
 * answer without anything being stored.
 */
const blockHash = ({ network, seqno }: Block, of: string) =>
  toBase64(sha256(utf8.encode(`${network} block ${seqno} ${of}`)));

/** The network is one masterchain and one shard of the basechain, whose blocks have equal numbers. */
export const blockRef = (block: Block, workchain: number) => ({
  workchain,
  seqno: block.seqno,
  shard: WHOLE_SHARD,
  rootHash: blockHash(block, `root ${workchain}`),
  fileHash: blockHash(block, `file ${workchain}`),
});

/**
 * A block that isn't known is an ordinary answer here, while `blockOf` refuses it with 404.
 */
const blockAnswer = (block: Block | null) => {
  if (!block) return { exist: false };
  // The masterchain (-1) comes first, then the basechain (0). Each gets only the transactions of
  // its own addresses.
  const shards = [-1, 0].map((workchain) => ({
    ...blockRef(block, workchain),
    transactions: block.transactions
      .filter(({ address }) => address.workChain === workchain)
      .map(({ address, lt, hash }) => ({ account: address.toString(), hash: toBase64(hash), lt: `${lt}` })),
  }));
  return { exist: true, block: { shards } };
};

/**
 * Shared by the full and the lite answer. Amounts become strings because JSON can't hold a bigint,
 * and a number is exact only up to 2^53.
 */
export const accountFields = ({ balance, currencies, last, storage }: AccountState) => ({
  balance: {
    coins: `${balance}`,
    currencies: Object.fromEntries(Object.entries(currencies).map(([id, amount]) => [id, `${amount}`])),
  },
  last: last && { lt: `${last.lt}`, hash: toBase64(last.hash) },
  storageStat: storage && {
    lastPaid: storage.lastPaid,
    duePayment: storage.duePayment === null ? null : `${storage.duePayment}`,
    used: { bits: storage.bits, cells: storage.cells, publicCells: storage.publicCells },
  },
});

/**
 * A missing cell counts as the empty cell, so an active account without data still gets a hash.
 */
const hashOf = (cell: Cell | null) => toBase64((cell ?? Cell.EMPTY).hash());

/**
 * Code and data may be null in an active account. A frozen one must have its state hash, and other
 * types carry nothing but their name.
 */
const fullState = ({ type, code, data, stateHash }: AccountState) =>
  type === 'active'
    ? { type, code: code?.toBase64() ?? null, data: data?.toBase64() ?? null }
    : type === 'frozen'
      ? { type, stateHash: toBase64(stateHash!) }
      : { type };

/**
 * Differs from `fullState` only for active accounts, where hashes replace the code and data.
 */
export const liteState = (state: AccountState) =>
  state.type === 'active'
    ? { type: state.type, codeHash: hashOf(state.code), dataHash: hashOf(state.data) }
    : fullState(state);

const addressOf = ({ parameters }: Call<unknown>) => readPart('address', () => Address.parse(parameters.address!));

const chainOf = ({ world, host }: Call<unknown>): Chain => world.ton[host as NetworkName];

/** A route asks it once. */
const newestOf = ({ world, host }: Call<unknown>): Block => takeNewest(world, host as NetworkName);

/**
 * With 10 as the newest, block 12 gives null. A null block returns early, without asking
 * `newestOf`.
 */
const knownTo = (call: Call<unknown>, block: Block | null): Block | null =>
  block && block.seqno <= newestOf(call).seqno ? block : null;

/**
 * Asks `newestOf` through `knownTo`, so a handler should call this once and pass the block on.
 */
const blockOf = (call: Call<unknown>): Block => {
  const { seqno } = call.parameters;
  const block = knownTo(call, chainOf(call).block(Number(seqno)));
  if (!block) throw new Refusal(404, `Block ${seqno} is not known`);
  return block;
};

/** The named transaction and those before it. */
const history = (call: Call<unknown>, count: number) => {
  // A bigint, since logical times can exceed what a number holds exactly.
  const lt = readPart('logical time', () => BigInt(call.parameters.lt!));
  const hash = readPart('hash', () => fromBase64(call.parameters.hash!));
  const address = addressOf(call);
  const transactions = chainOf(call).transactions(address, lt, hash, count);
  // The second test hides a transaction whose block is not known yet. It runs only when something
  // was found, and the named transaction suffices, as the others are older.
  if (transactions.length === 0 || !knownTo(call, chainOf(call).blockOf(lt))) {
    throw new Refusal(404, 'Transaction not found');
  }
  return { address, transactions };
};

/**
 * One entry per transaction in the same order, so a reader can pair them by index. Two
 * transactions of one block repeat its reference.
 */
const blocksOf = (call: Call<unknown>, address: Address, transactions: Cell[]) =>
  transactions.map((cell) => blockRef(chainOf(call).blockOf(ltOfTransaction(cell)), address.workChain));

const run = (call: Call<unknown>) => {
  const block = blockOf(call);
  const address = addressOf(call);
  const { args, method } = call.parameters;
  // The route without arguments runs the method on an empty stack.
  const stack = args ? readPart('arguments', () => parseStack(Cell.fromBase64(args))) : [];
  const { exitCode, stack: result, raw } = chainOf(call).run(address, method!, stack, block.seqno);
  // Exit codes 0 and 1 are the TVM's successes; any other gives a null result. `raw` goes out
  // unchanged if there is one, otherwise the parsed stack is serialized again.
  return {
    exitCode,
    resultRaw: exitCode === 0 || exitCode === 1 ? (raw ?? serializeStack(result).toBase64()) : null,
    block: blockRef(block, -1),
    shardBlock: blockRef(block, address.workChain),
  };
};

const config = (call: Call<unknown>) => {
  const { ids } = call.parameters;
  // Tested before the split, so that `Number` never yields NaN below: "0,-71" passes, "0,"
  // doesn't. Nine digits also keep each id within 32 bits.
  if (ids !== undefined && !/^-?\d{1,9}(,-?\d{1,9})*$/.test(ids)) throw new Refusal(400, 'Unreadable parameter ids');
  const { time } = blockOf(call);
  return {
    config: {
      cell: configCell(time, ids?.split(',').map(Number)).toBase64(),
      address: configAddress.toString(),
      globalBalance: { coins: '5000000000000000000' },
    },
  };
};

export const tonApi = service({
  name: 'tonApi',
  host: ['mainnet', 'testnet'],
  state: () => null,
  routes: {
    'GET /block/latest': (call) => {
      // Read once, so that `last` and the state hash speak of the same block.
      const block = newestOf(call);
      // The number is set to 0, so this hash stays the same while the chain grows.
      const zero = blockHash({ ...block, seqno: 0 }, 'root');
      return {
        last: blockRef(block, -1),
        init: { fileHash: zero, rootHash: zero },
        stateRootHash: blockHash(block, 'state'),
        now: call.world.now(),
      };
    },
    'GET /block/:seqno': (call) => blockAnswer(knownTo(call, chainOf(call).block(Number(call.parameters.seqno)))),
    'GET /block/utime/:time': (call) => blockAnswer(chainOf(call).blockAtTime(Number(call.parameters.time))),
    'GET /block/:seqno/config': config,
    'GET /block/:seqno/config/:ids': config,
    'GET /block/:seqno/:address': (call) => {
      const block = blockOf(call);
      const address = addressOf(call);
      const state = chainOf(call).account(address, block.seqno);
      return {
        account: { state: fullState(state), ...accountFields(state) },
        block: blockRef(block, address.workChain),
      };
    },
    'GET /block/:seqno/:address/lite': (call) => {
      const state = chainOf(call).account(addressOf(call), blockOf(call).seqno);
      return { account: { state: liteState(state), ...accountFields(state) } };
    },
    'GET /block/:seqno/:address/changed/:lt': (call) => {
      const block = blockOf(call);
      const address = addressOf(call);
      // An account without transactions counts as 0, so a caller who sends 0 for it is told that
      // nothing changed.
      const lt = chainOf(call).account(address, block.seqno).last?.lt ?? 0n;
      return { changed: `${lt}` !== call.parameters.lt, block: blockRef(block, address.workChain) };
    },
    'GET /block/:seqno/:address/run/:method': run,
    'GET /block/:seqno/:address/run/:method/:args': run,
    'GET /account/:address/tx/:lt/:hash': (call) => {
      const { address, transactions } = history(call, PAGE);
      return { blocks: blocksOf(call, address, transactions), boc: toBase64(writeBoc(transactions)) };
    },
    'GET /account/:address/tx/parsed/:lt/:hash': (call) => {
      // No count, "0" and "abc" all give 20, and "500" gives 100.
      const count = Math.min(Number(call.query.get('count') ?? PAGE) || PAGE, 100);
      const { address, transactions } = history(call, count);
      return {
        blocks: blocksOf(call, address, transactions),
        transactions: transactions.map((cell) => parseTransaction(address, cell)),
      };
    },
    'POST /send': (call) => {
      const message = readPart('message', () => Cell.fromBase64(call.body.boc));
      try {
        // `lateBy` is a function, so the postponement is taken only when the chain asks for it.
        chainOf(call).send(message, { seqno: newestOf(call).seqno, lateBy: () => takePostponement(call.world) });
      } catch (error) {
        // Only a message that the chain turned down becomes a 400. Other errors go on, so that a
        // failure of the program doesn't pass for a bad message.
        if (!(error instanceof NotAccepted)) throw error;
        // Compared with null, so that exit code 0 would still be shown.
        const code = error.exitCode === null ? '' : ` (exit code ${error.exitCode})`;
        throw new Refusal(400, `${error.message}${code}`);
      }
      return { status: 1 };
    },
  },
});
