/*
 * Answers requests about past transactions on the local chains and, through its controls, makes
 * new payments. The TON lists and the explorer page go through `storedFrom`, which walks an
 * account back from a cursor of `lt` and hash. Jetton lists walk the owner's jetton wallet instead
 * and pick out the transfers. The state holds one block number for each person who has paid. `pay`
 * reads it before a payment and writes it after one, so that a person's second payment doesn't
 * meet the first in the same block.
 */
import { z } from 'zod';
import { fromBase64, fromHex, toHex } from '@/ton/bytes';
import { fromNano } from '@/ton/coins';
import { commentBody } from '@/ton/comment';
import { internal } from '@/ton/tlb/message';
import { people, sendFrom } from '../people';
import { addressText, type Located, networkInPath, readAddress, readBody } from '../requests';
import { type Call, Refusal, service } from '../service';
import { solanaEntries } from '../solana/api';
import { NotAccepted } from '../ton/chain';
import { amountText } from '../ton/controls';
import { jettonTransferOf, storedTransaction } from '../ton/indexed';
import { jettonTransfer, walletOf } from '../ton/jettons';
import { ltOfTransaction } from '../ton/LocalChain';
import { treasury } from '../ton/treasury';
import type { World } from '../world';
import { textPage } from './website';

/**
 * Length of a page on the two transaction routes whose requests carry no `limit`.
 */
const PAGE = 16;
/** Messages of one action of the treasury. */
const BUNDLE = 200;

/**
 * The digits are checked before the conversion, because `BigInt` throws on other text and would
 * turn an empty one into 0n.
 */
const lt = z.string().regex(/^\d+$/).transform(BigInt);
const cursor = z.object({ lt, hash: z.union([z.base64(), z.base64url()]).transform(fromBase64) });
type Cursor = z.infer<typeof cursor>;
/**
 * `jettonTransfers` relies on the lower bound: it compares the length after each push with the
 * limit, so a limit of 0 would never be met.
 */
const limit = z.int().min(1).max(1000);
const hexHash = z.string().regex(/^[\da-f]{64}$/i);

/**
 * `cursor` itself has to be there, but `ton` in it may be null or left out, which asks for the
 * newest page.
 */
const tonPage = z.object({ cursor: z.object({ ton: cursor.nullish() }) });
const accountPage = tonPage.extend({
  account: z.object({ tonAddress: z.string() }),
  network: z.enum(['mainnet', 'testnet']),
  limit,
});
const jettonPage = z.object({
  master: z.string(),
  address: z.string(),
  isTestnet: z.boolean(),
  limit,
  beforeLt: lt.optional(),
});

const payment = z.object({
  from: z.enum(Object.keys(people) as (keyof typeof people)[]),
  to: z.string(),
  amount: amountText,
  /** A master's address; without it, the network's own coin. */
  jetton: z.string().optional(),
  comment: z.string().max(10_000).optional(),
});
const manyPayments = z.object({ address: z.string(), count: z.int().min(0).max(100_000) });

/** Newest first, from the one that is named on. */
const storedFrom = (world: World, account: Located, from: Cursor, count: number) =>
  world.ton[account.network]
    .transactions(account.address, from.lt, from.hash, count)
    .map((cell) => storedTransaction(account, cell));

/** Without a cursor, from the newest. */
function tonEntries(world: World, account: Located, given: Cursor | null | undefined, count: number) {
  // Null and undefined both fall back to the account's last transaction.
  const from = given ?? world.ton[account.network].account(account.address).last;
  // An account without transactions gives an empty list, while a cursor that leads nowhere is
  // refused below.
  if (!from) return [];
  const transactions = storedFrom(world, account, from, count);
  if (transactions.length === 0) throw new Refusal(400, 'The account has no such transaction');
  return transactions.map((data) => ({ type: 'ton', data }));
}

/**
 * Lists an owner's transfers of one jetton, newest first. The chain keeps them under the owner's
 * jetton wallet, so that wallet is found first and its transactions are read, not those of the
 * owner's address.
 */
function jettonTransfers(call: Call<unknown>) {
  const { master, address, isTestnet, limit, beforeLt } = readBody(jettonPage, call);
  const { address: owner, network } = readAddress(address, isTestnet);
  const chain = call.world.ton[network];
  const wallet = walletOf(chain, readAddress(master).address, owner);
  // With no jetton wallet, or one without transactions, `last` is falsy and the list is empty
  // rather than an error.
  const last = wallet && chain.account(wallet).last;
  if (!last) return [];
  const transfers = [];
  // The walk has no bound of its own, since transactions that are too new or are no transfers
  // don't count towards `limit`. A bound of `limit` here could give a short page although older
  // transfers exist.
  for (const cell of chain.transactions(wallet, last.lt, last.hash, Number.POSITIVE_INFINITY)) {
    const transfer =
      (beforeLt === undefined || ltOfTransaction(cell) <= beforeLt) && jettonTransferOf(chain, owner, cell);
    // `push` returns the new length, so with a limit of 2 the second transfer found ends the walk.
    // `beforeLt` is inclusive: a transaction with exactly that `lt` is still listed.
    if (transfer && transfers.push(transfer) === limit) break;
  }
  return transfers;
}

function explorerPage({ world, parameters }: Call<unknown>) {
  // A malformed hash becomes undefined instead of throwing. It then matches on no chain and ends
  // in the same 404 as an unknown hash.
  const hex = hexHash.safeParse(parameters.hash).data;
  // The path names no network, so the chains are searched in turn and the first that has executed
  // the hash decides.
  for (const chain of Object.values(world.ton)) {
    const found = hex && chain.executed(fromHex(hex));
    if (!found) continue;
    const account = { address: found.address, network: chain.network };
    // What `executed` found carries `lt` and `hash`, so it serves as a cursor. The walk includes
    // the transaction it starts from, which makes a count of 1 give exactly this one.
    const { time, fees, parsed } = storedFrom(world, account, found, 1)[0]!;
    return textPage({
      title: 'Transaction',
      sections: [
        ['Transaction', toHex(found.hash)],
        ['Account', addressText(account)],
        [parsed.kind === 'in' ? 'From' : 'To', parsed.resolvedAddress],
        ['Amount', `${fromNano(BigInt(parsed.amount))} REZA`],
        ['Fees', `${fromNano(BigInt(fees))} REZA`],
        ['Status', parsed.status],
        ['Time', new Date(time * 1000).toUTCString()],
      ],
    });
  }
  throw new Refusal(404, 'There is no such transaction');
}

/** The block after which each person has last paid. */
type State = Map<string, number>;

/**
 * Sends a payment from one of `people` on the network that the recipient's address names. It
 * returns once the chain has taken the request, without making a block for it.
 */
function pay(call: Call<State, z.input<typeof payment>>) {
  const { from, to: recipient, amount: text, jetton, comment } = readBody(payment, call);
  const { address: to, network } = readAddress(recipient);
  const chain = call.world.ton[network];
  // Amounts count the smallest units: 1500000000 is 1.5 REZA.
  const [person, amount] = [people[from], BigInt(text)];
  const wallet = jetton && walletOf(chain, readAddress(jetton).address, person.wallet.address);
  // This has to come before the message is built. Without a wallet the choice below falls to a
  // payment in the network's own coin, which nobody asked for.
  if (jetton && !wallet) throw new Refusal(400, 'There is no such jetton');
  // A jetton transfer goes through the sender's own jetton wallet and names `to` inside, while a
  // coin payment goes straight to `to`. That one is sent without the bounce flag, so the money
  // stays even where no contract exists yet.
  const message = wallet
    ? jettonTransfer({ wallet, from: person.wallet.address, to, amount, comment })
    : internal({ to, value: amount, bounce: false, body: comment ? commentBody(comment) : undefined });

  // A wallet takes one request for each sequence number.
  if (call.state.get(from) === chain.newest.seqno) chain.makeBlock();
  try {
    sendFrom(chain, person, call.world.now(), message);
  } catch (error) {
    // A request that the chain didn't accept is the caller's matter and becomes a 400. Other
    // errors pass through unchanged, so that they aren't mistaken for a refused payment.
    throw error instanceof NotAccepted ? new Refusal(400, `${from} can't pay: ${error.message}`) : error;
  }
  // Set after the sending has succeeded, so a refused payment leaves no mark. If the newest block
  // is 7, the person is noted with 7, and a second payment that still finds 7 makes block 8 first.
  call.state.set(from, chain.newest.seqno);
  return {};
}

/** What accounts sent and received, read off the ledger. */
export const history = service({
  name: 'history',
  host: 'service',
  state: (): State => new Map(),
  routes: {
    'POST /transactions/:address': (call) => ({
      transactions: storedFrom(call.world, readAddress(call.parameters.address), readBody(cursor, call), PAGE),
    }),
    'POST /transactions/v2/:address': (call) => ({
      data: tonEntries(call.world, readAddress(call.parameters.address), readBody(tonPage, call).cursor.ton, PAGE),
    }),
    'POST /transactions/v3': (call) => {
      // Here `cursor` and `limit` are the values from the request and hide the schemas of the same
      // names.
      const { account, network, cursor, limit } = readBody(accountPage, call);
      // Up to `limit` TON entries are enough for the merged page: even if no Solana entry is new
      // enough, they fill it.
      const ton = tonEntries(call.world, readAddress(account.tonAddress, network === 'testnet'), cursor.ton, limit);
      const solana = solanaEntries(call, network).map((data) => ({ type: 'solana', data }));
      // The two kinds name their time differently. The sort compares them directly, so both must
      // count in the same unit.
      const timeOf = ({ data }: (typeof ton | typeof solana)[number]) => ('time' in data ? data.time : data.timestamp);
      // Newest first. The sort is stable, so at equal times TON entries stay ahead of Solana ones.
      return { data: [...ton, ...solana].sort((a, b) => timeOf(b) - timeOf(a)).slice(0, limit) };
    },
    'POST /jettons/wallet/transactions': jettonTransfers,
    'POST /ton/transactions/status/:network': (call) => {
      const chain = call.world.ton[networkInPath(call.parameters)];
      const hash = fromHex(readBody(z.object({ txHash: hexHash }), call).txHash);
      const executed = chain.executed(hash);
      // The time is that of the block which holds the transaction's `lt`.
      if (executed) return { found: true, lt: executed.lt, timestamp: chain.blockOf(executed.lt).time };
      // A hash that is neither executed nor waiting is answered with `found: false`, not with an
      // error, so a caller can go on asking.
      return chain.isWaiting(hash) ? { found: true, inProgress: true } : { found: false };
    },
    'GET /explorer/transaction/:hash': explorerPage,
  },
  controls: {
    /** One of `people` pays, with the next block. Before somebody's second payment, the block for the first is made. */
    payment: pay,
    /** So many payments of 0.1 REZA with the comments "No. 1" and on. They all arrive with the block after the next. */
    history: (call: Call<State, z.input<typeof manyPayments>>) => {
      const { address, count } = readBody(manyPayments, call);
      const { address: to, network } = readAddress(address);
      const messages = Array.from({ length: count }, (_, index) => ({
        message: internal({ to, value: 100_000_000n, bounce: false, body: commentBody(`No. ${index + 1}`) }),
      }));
      // The messages are split because one action takes a limited bundle. A count of 450 makes
      // three actions, of 200, 200 and 50 messages, and a count of 0 makes none.
      for (let first = 0; first < count; first += BUNDLE) {
        call.world.ton[network].act(treasury, { messages: messages.slice(first, first + BUNDLE) });
      }
      return {};
    },
  },
});
