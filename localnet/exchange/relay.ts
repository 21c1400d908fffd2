/*
 * Answers the app's exchange requests and moves the orders they create. Lists and lookups by id go
 * through `ordersOf`, which reviews unpaid deposits first, so an answer can show a payment before
 * the next block. `onBlock` does the rest: it notes payouts that have arrived and takes paid
 * orders a step further. A pause stops reviews and steps, but not changes made by request or by
 * control.
 */
import { randomBytes } from 'node:crypto';
import { z } from 'zod';
import { toHex } from '@/ton/bytes';
import { isSolana, readAddress, readBody } from '../requests';
import { type Call, Refusal, Reply, service, stateOf } from '../service';
import { tokenPicture } from '../services/pictures';
import type { World } from '../world';
import { coins, coinToPay, coinToReceive, hasChainHere, type Quote, quote } from './market';
import {
  advance,
  dateText,
  freshAddress,
  hasEnded,
  isUnpaid,
  noteArrival,
  type Order,
  recordOf,
  review,
  setStatus,
  statuses,
} from './orders';

interface Exchange {
  /** Oldest first. */
  orders: Order[];
  isPaused: boolean;
}

/**
 * Apart from the service, which spreads it in, so that functions here can reach the state without
 * referring to a service that is itself built from them.
 */
const remembered = { name: 'exchangeRelay', state: (): Exchange => ({ orders: [], isPaused: false }) };

/** Seconds. */
const TIME_TO_PAY = 3600;
/**
 * Counted from the last change of status: an order that ended at second 1000 is listed up to
 * second 1599.
 */
const LISTED_AFTER_END = 600;

/**
 * Plain decimals only: "10" and "0.5" pass, while "-1", ".5" and "1e3" don't.
 */
const pair = z.object({ fromCurrency: z.string(), toCurrency: z.string(), amount: z.string().regex(/^\d+(\.\d+)?$/) });
const creation = pair.extend({
  network: z.string(),
  idempotencyKey: z.string().regex(/^\d+$/),
  wallet: z.string(),
  quillonID: z.string().optional(),
  isTestnet: z.boolean(),
});
const named = z.object({ transactionId: z.string() });
const listing = z.object({
  wallet: z.object({ ton: z.string(), solana: z.string().optional() }),
  limit: z.int().min(0).optional(),
  offset: z.int().min(0).optional(),
  status: z.enum(statuses).optional(),
});

const byId = z.object({ id: z.string() });
/**
 * `expiresAt` takes any text. One that isn't a date parses to NaN, which is never past, so such an
 * order doesn't expire.
 */
const change = byId.extend({
  status: z.enum(statuses).optional(),
  error: z.string().nullable().optional(),
  expiresAt: z.string().optional(),
  payinAddress: z.string().optional(),
});
const pause = z.object({ stop: z.boolean().optional() });
type Control<Schema extends z.ZodType> = Call<Exchange, z.input<Schema>>;

/** All orders as they stand now. */
function ordersOf(world: World): Order[] {
  // Orders of both networks are reviewed, whichever one the caller asks about.
  const { orders, isPaused } = stateOf(world, remembered);
  if (!isPaused) for (const order of orders) review(world, order);
  return orders;
}

export function orderNamed(world: World, id: string): Order {
  const order = ordersOf(world).find((one) => one.id === id);
  if (!order) throw new Refusal(404, 'There is no such order');
  return order;
}

export function payElsewhere(order: Order): void {
  if (hasChainHere(order.from)) throw new Refusal(400, 'This deposit is paid on its own chain');
  if (!isUnpaid(order)) throw new Refusal(400, 'The order waits for no deposit');
  // The status doesn't change here. The next review sees the mark and confirms the order, which
  // during a pause means after it.
  order.isPaidElsewhere = true;
}

/**
 * A body that the app reads as an answer, where a `Refusal` is thrown and ends the request.
 */
const refusal = (error: string, message: string) => ({ ok: false, error, message });
const notFound = refusal('Order not found', 'The exchange knows no such order');

/**
 * Call it only when `beyond` is set, since anything but 'min' is worded as the maximum. The limits
 * go along, so that the app can show them.
 */
function beyondLimits({ beyond, limits }: Quote): Reply {
  const message = beyond === 'min' ? `Minimal amount is ${limits.min.from}` : `Maximum amount is ${limits.max.from}`;
  const body = JSON.stringify({ ...refusal('Invalid amount', message), limits });
  return new Reply(400, body, { 'Content-Type': 'application/json' });
}

/**
 * One TON account has several spellings, so those are parsed before they are compared, while a
 * Solana address has to match as text. A Solana wallet never reaches the TON parser, and a wallet
 * that is left out matches no order.
 */
const paysOutTo = ({ to, payoutAddress }: Order, wallet: string | undefined) =>
  to.blockchain === 'ton' && wallet !== undefined && !isSolana(wallet)
    ? readAddress(wallet).address.equals(readAddress(payoutAddress).address)
    : wallet === payoutAddress;

function estimate(call: Call<Exchange>) {
  const { fromCurrency: from, toCurrency: to, amount } = readBody(pair, call);
  const offer = quote(call.world, coinToPay(from), coinToReceive(to), amount);
  if (offer.beyond) return beyondLimits(offer);
  const { amountFrom, amountTo, networkFee, fee, receivedPerPaid: rate } = offer;
  const { min, max } = offer.limits;
  const bounds = { min: min.from, minFrom: min.from, minTo: min.to, max: max.from, maxFrom: max.from, maxTo: max.to };
  const result = [{ from, to, amountFrom, amountTo, visibleAmount: amountTo, networkFee, fee, rate, ...bounds }];
  return { id: 'estimate', jsonrpc: '2.0', result };
}

function create(call: Call<Exchange>) {
  const { state, world } = call;
  const body = readBody(creation, call);
  // Looked up before any other check, so a repeated request gets its first order even if the price
  // or the rest of the body has changed since.
  const known = state.orders.find(({ key }) => key === body.idempotencyKey);
  if (known) return creationOf(known);

  const [from, to] = [coinToPay(body.fromCurrency), coinToReceive(body.toCurrency)];
  const network = body.isTestnet ? 'testnet' : 'mainnet';
  // The `network` of the request names the blockchain of the deposit; mainnet or testnet comes
  // from `isTestnet`.
  if (body.network !== from.blockchain) throw new Refusal(400, `"${from.ticker}" is not on "${body.network}"`);
  // A TON address tells its network and has to match. A Solana address looks the same on both, so
  // only its form is checked.
  const fits = to.blockchain === 'ton' ? readAddress(body.wallet).network === network : isSolana(body.wallet);
  if (!fits) throw new Refusal(400, `The wallet can't receive "${to.ticker}"`);
  const offer = quote(world, from, to, body.amount);
  // Nothing is stored for an amount beyond the limits, so the same key can be used again with
  // another amount.
  if (offer.beyond) return beyondLimits(offer);

  const now = world.now();
  const order: Order = {
    id: toHex(randomBytes(8)),
    key: body.idempotencyKey,
    network,
    from,
    to,
    quote: offer,
    payinAddress: freshAddress(from, network),
    payoutAddress: body.wallet,
    status: 'waiting',
    error: null,
    createdAt: now,
    updatedAt: now,
    expiresAt: dateText(now + TIME_TO_PAY),
    blocks: 0,
  };
  // Added at the end, which keeps the oldest first. There is no `await` since the lookup of the
  // key, so two requests with one key can't both get here.
  state.orders.push(order);
  return creationOf(order);
}

/** The answer to a creation has more members, and its own spelling of the key. */
function creationOf(order: Order) {
  // The record is spread first so that the members after it win: its `amountFrom` and `amountTo`
  // are null before the payout, and here they hold the quoted amounts.
  const { id, quote, from, to, payoutAddress: address } = order;
  return {
    ...recordOf(order),
    _id: `record-${id}`,
    amountFrom: quote.amountFrom,
    amountTo: quote.amountTo,
    exchangeFee: quote.fee,
    rate: quote.receivedPerPaid,
    refundAddress: '',
    indempotencyKey: order.key,
    requestParams: { address, amount: quote.amountFrom, from: from.ticker, id, refundAddress: '', to: to.ticker },
    wallet: address,
  };
}

function resolve(call: Call<Exchange>) {
  const { transactionId, wallet } = readBody(named.extend({ wallet: z.string() }), call);
  const order = ordersOf(call.world).find(({ id }) => id === transactionId);
  // A wallet that isn't the order's gets the same answer as an unknown id.
  if (!order || !paysOutTo(order, wallet)) return notFound;
  if (order.payout) return refusal('Order is paid out', 'An order that is paid out can not be closed');
  setStatus(call.world, order, 'resolved');
  return { ok: true };
}

function list(call: Call<Exchange>) {
  // `slice` with an end of Infinity runs to the end of the list, so no limit means all orders.
  const { wallet, status, offset = 0, limit = Infinity } = readBody(listing, call);
  const { network } = readAddress(wallet.ton);
  // The filters make a new array, so `reverse` leaves the stored order alone. The newest comes
  // first: of five matching orders, an offset of 1 and a limit of 2 give the fourth and the third.
  const listed = ordersOf(call.world)
    .filter((order) => order.network === network && (paysOutTo(order, wallet.ton) || paysOutTo(order, wallet.solana)))
    .filter((order) => !hasEnded(order) || call.world.now() < order.updatedAt + LISTED_AFTER_END)
    .filter((order) => !status || order.status === status)
    .reverse();
  return { ok: true, data: listed.slice(offset, offset + limit).map(recordOf) };
}

/** The exchange, as the maker's service relays it. */
export const exchangeRelay = service({
  ...remembered,
  host: 'service',
  routes: {
    'GET /changelly/currencies': ({ query, origin }) => {
      const wanted = coinToReceive(query.get('currencyTo') ?? '');
      // Coins that are off stay in the list: `enabled: true` stands before the spread, so the
      // coin's own `false` replaces it. The price is taken out and not sent.
      return coins
        .filter((coin) => coin !== wanted)
        .map(({ usd: _, ...coin }) => ({ enabled: true, ...coin, image: `${origin}/changelly/pictures/${coin.name}` }));
    },
    'GET /changelly/pictures/:symbol': ({ parameters }) => tokenPicture(parameters),
    'POST /changelly/estimate': estimate,
    'POST /changelly/transaction/create': create,
    'POST /changelly/transaction/details': (call) => {
      const { transactionId } = readBody(named, call);
      const order = ordersOf(call.world).find(({ id }) => id === transactionId);
      return order ? { ok: true, data: recordOf(order) } : notFound;
    },
    'POST /changelly/transaction/resolve': resolve,
    'POST /changelly/transactions': list,
  },
  controls: {
    /** Oldest first. */
    exchangeOrders: ({ world }) => ordersOf(world).map(recordOf),
    /** Pays a deposit on a chain that isn't here. */
    exchangeDeposit: (call: Control<typeof byId>) => {
      payElsewhere(orderNamed(call.world, readBody(byId, call).id));
      return {};
    },
    /** What is left out stays as it is. */
    exchangeOrder: (call: Control<typeof change>) => {
      // The status goes first and keeps the present error, which `setStatus` would clear. The
      // members given are assigned after that, so an `error` in the request wins, and null removes
      // it.
      const { id, status, ...rest } = readBody(change, call);
      const order = orderNamed(call.world, id);
      if (status) setStatus(call.world, order, status, order.error);
      Object.assign(order, rest);
      return {};
    },
    /** No order moves, until `stop` ends the pause. */
    exchangePause: (call: Control<typeof pause>) => {
      // An empty object pauses, and so does `stop: false`.
      call.state.isPaused = !readBody(pause, call).stop;
      return {};
    },
  },
  // The blocks of one network drive only its own orders. They are TON blocks, so orders between
  // Solana coins are timed by them too.
  onBlock(block, { orders, isPaused }, world) {
    const own = orders.filter(({ network }) => network === block.network);
    for (const order of own) {
      // Noted even during a pause, because a block is handed over once and an arrival in it would
      // be missed. It comes before `advance`, so a payout that lands in this block can finish its
      // order in the same one.
      noteArrival(world, order, block);
      if (isPaused) continue;
      // An order that is confirmed here takes its first step at the next block, not in this one.
      if (isUnpaid(order)) review(world, order);
      else advance(world, order, own);
    }
  },
});
