/*
 * Carries an exchange order from its deposit to its payout. `review` compares the deposit address
 * with the quote and starts, holds or expires an unpaid order; `advance` then counts blocks
 * through the paid stages and sends the payout. A payout on Solana has its result at once, while
 * one on TON is finished only after `noteArrival` has seen it in a block, so that has to be called
 * for the blocks of the order's network. Changes of status go through `setStatus`, which starts
 * the count of blocks again.
 */
import { randomBytes } from 'node:crypto';
import { base58 } from '@scure/base';
import type { Address as SolanaAddress } from '@solana/kit';
import { Address } from '@/ton/address';
import { equalBytes, toHex } from '@/ton/bytes';
import { formatUnits, parseUnits, toNano } from '@/ton/coins';
import { internal } from '@/ton/tlb/message';
import { people, sendFrom } from '../people';
import { minting, solTransfer, tokenTransfer, treasury } from '../solana/payers';
import { solanaChain } from '../solana/SolanaChain';
import { listedTokens, readTokenAccount, tokenAccountOf } from '../solana/tokens';
import type { Block } from '../ton/chain';
import { dollarMaster } from '../ton/genesis';
import { jettonsOf, jettonTransfer, mint, walletOf } from '../ton/jettons';
import { pay } from '../ton/treasury';
import type { NetworkName, World } from '../world';
import { type Coin, hasChainHere, type Quote } from './market';

const underWay = ['confirming', 'exchanging', 'sending'] as const;
const ends = ['finished', 'failed', 'refunded', 'expired', 'overdue', 'resolved'] as const;
/**
 * `hold` is neither under way nor an end. `review` and `advance` both leave an order there, so
 * only a call of `setStatus` from elsewhere moves it on.
 */
export const statuses = ['new', 'waiting', ...underWay, 'hold', ...ends] as const;
type Status = (typeof statuses)[number];

/**
 * Three stages of six blocks make at least 18 blocks from `confirming` to `finished`.
 */
const BLOCKS_PER_STEP = 6;
/** Nanotons that the paying wallet keeps for its fees. */
const RESERVE = toNano('1');

export interface Order {
  id: string;
  /**
   * The idempotency key of the creation. A request that repeats it gets this order back.
   */
  key: string;
  network: NetworkName;
  from: Coin;
  to: Coin;
  /**
   * Fixed when the order is made, so a later change of price doesn't alter what is asked or paid
   * out.
   */
  quote: Quote;
  payinAddress: string;
  payoutAddress: string;
  status: Status;
  error: string | null;
  /** Unix seconds. */
  createdAt: number;
  updatedAt: number;
  /** As it is sent, so that a test can set any text. */
  expiresAt: string;
  /** Since the status last changed. */
  blocks: number;
  /** On a chain that isn't here. */
  isPaidElsewhere?: boolean;
  /** The external message on TON, the signature on Solana. */
  payout?: { hash: Uint8Array; hasArrived: boolean };
}

export const isUnpaid = ({ status }: Order): boolean => status === 'new' || status === 'waiting';
export const hasEnded = ({ status }: Order): boolean => ends.some((end) => end === status);
export const dateText = (seconds: number): string => new Date(seconds * 1000).toISOString();

/**
 * Clears the old error unless it is passed in again. The zeroed count gives the new stage its full
 * number of blocks.
 */
export function setStatus(world: World, order: Order, status: Status, error: string | null = null): void {
  Object.assign(order, { status, error, updatedAt: world.now(), blocks: 0 });
}

/** Nobody has its key. */
export function freshAddress({ blockchain }: Coin, network: NetworkName): string {
  // A TON address is non-bounceable, so that a deposit stays on an account that has no contract.
  // The ones for other chains than TON and Solana only have the prefix and length of an address,
  // with no valid checksum, which is enough because nothing is sent to them here.
  const bytes = randomBytes(32);
  if (blockchain === 'ton')
    return new Address(0, bytes).toString({ bounceable: false, testOnly: network === 'testnet' });
  if (blockchain === 'solana') return base58.encode(bytes);
  if (blockchain === 'bitcoin') return `bc1q${toHex(bytes).slice(0, 38)}`;
  return blockchain === 'tron' ? `T${base58.encode(bytes).slice(0, 33)}` : `0x${toHex(bytes).slice(0, 40)}`;
}

/**
 * `amountTo` is already without the exchange's one percent, so only the network fee comes off:
 * 3069 USDC less 0.1 pays out 3068.9. The lowest limit of 31 dollars leaves about 30.59, so the
 * result stays above zero.
 */
const payoutOf = ({ quote, to }: Order) =>
  parseUnits(quote.amountTo, to.decimals) - parseUnits(quote.networkFee, to.decimals);

/** The order as the relay sends it. */
export function recordOf(order: Order) {
  // The actual amounts stay null until a payout exists, while the expected ones are there from the
  // start. The hash is hex for TON and base58 for Solana, as each chain writes it.
  const { id, status, from, to, quote, payinAddress, payoutAddress, payout, error, expiresAt } = order;
  return {
    id,
    status,
    description: null,
    network: from.blockchain,
    fromCurrency: from.ticker,
    toCurrency: to.ticker,
    amountFrom: payout ? quote.amountFrom : null,
    amountTo: payout ? formatUnits(payoutOf(order), to.decimals) : null,
    amountExpectedTo: quote.amountTo,
    amountExpectedFrom: quote.amountFrom,
    exchangeRate: quote.paidPerReceived,
    payinAddress,
    payoutAddress,
    payinHash: null,
    payoutHash: payout ? (to.blockchain === 'ton' ? toHex : base58.encode)(payout.hash) : null,
    networkFee: quote.networkFee,
    changellyFee: quote.fee,
    apiExtraFee: '0',
    totalFee: quote.fee,
    createdAt: dateText(order.createdAt),
    updatedAt: dateText(order.updatedAt),
    error,
    expiresAt,
  };
}

/** What an address holds: by the exchange's ticker, and under their own addresses what the exchange doesn't trade. */
function holdings(world: World, network: NetworkName, { blockchain }: Coin, address: string): Map<string, bigint> {
  if (blockchain === 'ton') {
    const [chain, owner] = [world.ton[network], Address.parse(address)];
    // A jetton that isn't traded keeps its master's address as its key, which lets `review` tell a
    // deposit in the wrong asset from no deposit.
    const jettons = jettonsOf(chain, owner).map(
      ({ master, balance }) => [master.equals(dollarMaster[network]) ? 'usdton' : `${master}`, balance] as const,
    );
    return new Map([['ton', chain.account(owner).balance], ...jettons]);
  }
  const chain = solanaChain(world, network);
  const tokens = listedTokens[network].map(({ address: mint, symbol }) => {
    // A token account that doesn't exist yet counts as an empty one.
    const amount = readTokenAccount(chain.machine, tokenAccountOf(address, mint))?.amount ?? 0n;
    return [symbol === 'USDC' ? 'usdcsol' : mint, amount] as const;
  });
  return new Map([['sol', chain.balance(address)], ...tokens]);
}

/** Looks whether an unpaid order has been paid, or has run out. */
export function review(world: World, order: Order): void {
  // Runs at each block and each time orders are read, so it has to do nothing once an order has
  // left the unpaid statuses.
  if (!isUnpaid(order)) return;
  const { from, network, quote } = order;
  // For a chain that isn't here the map is empty, so such an order can only be marked as paid or
  // run out of time.
  const held = hasChainHere(from) ? holdings(world, network, from, order.payinAddress) : new Map<string, bigint>();
  const paid = held.get(from.ticker) ?? 0n;
  // The order of the checks matters. If 50 USDT are asked, 50 or more confirm the order, 49 put it
  // on hold, and a deposit of TON alone puts it on hold as another asset. Expiry comes last, so a
  // deposit that is found counts even after the deadline.
  if (order.isPaidElsewhere || paid >= parseUnits(quote.amountFrom, from.decimals))
    setStatus(world, order, 'confirming');
  else if (paid > 0n) setStatus(world, order, 'hold', 'The deposit is less than the order asks for');
  else if ([...held.values()].some(Boolean)) setStatus(world, order, 'hold', 'The deposit is in another asset');
  else if (Date.parse(order.expiresAt) <= world.now() * 1000) setStatus(world, order, 'expired');
}

/** Takes a paid order one block further. `others` share the paying wallet with it. */
export function advance(world: World, order: Order, others: readonly Order[]): void {
  // Not an exact match, because `sending` can last longer than six blocks while the payout waits
  // for the wallet or for its arrival.
  const isDue = ++order.blocks >= BLOCKS_PER_STEP;
  if (order.status === 'confirming' && isDue) {
    // Bought a whole stage ahead, so that the blocks of `exchanging` lie between the purchase and
    // the payout that spends it.
    if (order.to.blockchain === 'ton') stockUp(world, order);
    setStatus(world, order, 'exchanging');
  } else if (order.status === 'exchanging' && isDue) setStatus(world, order, 'sending');
  else if (order.status === 'sending') {
    // `payOut` may leave without sending when the wallet is busy, and is then tried again at the
    // next block.
    if (!order.payout) payOut(world, order, others);
    if (isDue && order.payout?.hasArrived) setStatus(world, order, 'finished');
  }
}

const payer = people.changelly.wallet.address;

/** What the paying wallet lacks, it buys from the treasury. */
function stockUp(world: World, order: Order): void {
  const { network, to } = order;
  const held = holdings(world, network, to, `${payer}`);
  const [coins, dollars] = to.ticker === 'ton' ? [payoutOf(order), 0n] : [0n, payoutOf(order)];
  // Buys the full need and not the difference: with 5.5 TON held and 5 to pay out, 6 more are
  // bought. A payout in dollars needs just the reserve in coins.
  if (held.get('ton')! < coins + RESERVE) pay(world.ton[network], { to: payer, value: coins + RESERVE });
  if ((held.get('usdton') ?? 0n) < dollars) mint(world.ton[network], dollarMaster[network], payer, dollars);
}

function payOut(world: World, order: Order, others: readonly Order[]): void {
  const { network, to } = order;
  const amount = payoutOf(order);
  if (to.blockchain === 'solana') {
    // Relies on USDC being the first listed token of each network.
    const [owner, usdc] = [order.payoutAddress as SolanaAddress, listedTokens[network][0]!.address];
    // Dollars are minted to the treasury in the same act that passes them on, so it needs no stock
    // of them.
    const instructions =
      to.ticker === 'sol'
        ? [solTransfer(treasury.address, owner, amount)]
        : [...minting(treasury.address, usdc, amount), ...tokenTransfer(treasury.address, owner, usdc, amount)];
    // The result is known at once, so the order either has its arrival noted here or fails.
    const { signature, err } = solanaChain(world, network).act(treasury, ...instructions)!;
    order.payout = { hash: base58.decode(signature), hasArrived: !err };
    if (err) setStatus(world, order, 'failed', 'The payout has failed');
    return;
  }
  const chain = world.ton[network];
  // A wallet takes one request at a time.
  if (others.some(({ payout }) => payout && chain.isWaiting(payout.hash))) return;
  const owner = Address.parse(order.payoutAddress);
  // Without the bounce flag, coins stay at an address whose wallet isn't deployed yet, where they
  // would otherwise come back.
  const message =
    to.ticker === 'ton'
      ? internal({ to: owner, value: amount, bounce: false })
      : jettonTransfer({ wallet: walletOf(chain, dollarMaster[network], payer)!, from: payer, to: owner, amount });
  // Sending is not arrival. The hash is kept so that `noteArrival` can follow the message through
  // later blocks.
  order.payout = { hash: sendFrom(chain, people.changelly, world.now(), message), hasArrived: false };
}

/** Notes whether the payout's chain of messages reaches its last account in this block. */
export function noteArrival(world: World, { network, to, payoutAddress, payout }: Order, block: Block): void {
  if (!payout || payout.hasArrived || to.blockchain !== 'ton') return;
  const [chain, owner] = [world.ton[network], Address.parse(payoutAddress)];
  // Dollars end at the receiver's jetton wallet, not at the receiver's own account.
  const account = to.ticker === 'ton' ? owner : walletOf(chain, dollarMaster[network], owner)!;
  // There is no trace until the wallet has executed the external message. Comparing traces also
  // tells this payout from another one that reaches the same account.
  const trace = chain.executed(payout.hash)?.trace;
  payout.hasArrived = block.transactions.some(
    ({ address, hash }) => !!trace && address.equals(account) && equalBytes(chain.executed(hash)!.trace, trace),
  );
}
