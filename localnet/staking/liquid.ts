/*
 * Plays the liquid staking pool, which sells shares for nanotons and buys them back after a wait.
 * A message comes through take, which reads a text comment or a binary body and hands it to
 * deposit, withdraw or collect. A deposit mints shares; a withdrawal burns them at once and files
 * a request under the current round; collecting pays the requests that have waited long enough.
 * The account's data, the get-methods and the service's answers are worked out from the same pool
 * record, so they agree with each other.
 */
import type { Address } from '@/ton/address';
import { beginCell } from '@/ton/cell/Builder';
import type { Cell } from '@/ton/cell/Cell';
import { readComment } from '@/ton/comment';
import { uint } from '@/ton/tlb/codecs';
import { Dictionary } from '@/ton/tlb/dictionary';
import { internal } from '@/ton/tlb/message';
import { contractAddress } from '../ton/account';
import { contractCode } from '../ton/codes';
import { writeContent } from '../ton/jettonContent';
import { jettonWalletInit } from '../ton/jettons';
import type { Script, Sending } from '../ton/scripted';
import { addressIn, addressItem, int } from '../ton/stack';
import { treasury } from '../ton/treasury';
import { written } from '../ton/validators';
import type { NetworkName } from '../world';
import { type LiquidPool, poolAddress, total } from './books';
import {
  type Arrival,
  DEPOSIT,
  demand,
  demandWithdrawPrice,
  depositPrice,
  type Place,
  receipt,
  receiving,
  WITHDRAW,
} from './receiving';

const COLLECT = 0x4a10e022;
const INTERNAL_TRANSFER = 0x178d4519;

const ONE = 10n ** 9n;
/**
 * The two rates are inverses in units of ONE: 10 coins buy 8 shares, and 8 shares are worth 10
 * coins. Changing one without the other makes a deposit and withdrawal gain or lose money.
 */
const RATE_DEPOSIT = 800_000_000n;
const RATE_WITHDRAW = 1_250_000_000n;
/** REZA for one share. */
export const SHARE_PRICE = Number(RATE_WITHDRAW) / Number(ONE);
/** Rounds after which a request can be collected. */
const WAIT = 3;
/** Nanotons that keep a new jetton wallet alive. */
const WALLET_MONEY = 50_000_000n;

const roundSeconds: Record<NetworkName, number> = { mainnet: 66_960, testnet: 7200 };
const content = writeContent({ name: 'Veskar Liquid', symbol: 'daROD', decimals: '9' });

/**
 * Bigint division rounds down: 3 of the smallest share units are worth 3.75 nanotons, and give 3.
 */
const worthOf = (shares: bigint) => (shares * RATE_WITHDRAW) / ONE;

function sharesWallet(pool: LiquidPool, owner: Address): Address {
  const { code, data } = jettonWalletInit(pool.address, owner);
  return contractAddress(code, data);
}

/** Books the shares that these nanotons buy. The message brings them to their owner. */
export function mintShares(pool: LiquidPool, owner: Address, amount: bigint): Sending {
  // The supply grows here, before the message is delivered, so the returned message has to be sent
  // exactly once or the supply and the wallets drift apart.
  const shares = (amount * RATE_DEPOSIT) / ONE;
  pool.supply += shares;
  const body = beginCell()
    .storeUint(INTERNAL_TRANSFER, 32)
    .storeUint(0, 64)
    .storeCoins(shares)
    .storeAddress(pool.address)
    .storeAddress(null)
    .storeCoins(0)
    .storeBit(0)
    .endCell();
  // The same init gives the wallet its address and goes along with the message, so that a first
  // deposit can also create the wallet.
  const init = jettonWalletInit(pool.address, owner);
  return { message: internal({ to: sharesWallet(pool, owner), value: WALLET_MONEY, init, body }) };
}

function deposit(pool: LiquidPool, { sender, value }: Arrival, amount: bigint): Sending[] {
  // For a text deposit the amount was derived from the value, so this holds by itself. It matters
  // for a binary body, which names its own amount. Both demands come before mintShares, because
  // that already changes the supply.
  demand(value === amount + depositPrice(pool.terms), 'The value is not the amount, the fee and the receipt price');
  demand(amount >= pool.terms.minStake, 'The stake is below the minimum');
  return [mintShares(pool, sender, amount), receipt(pool.terms, sender, 'deposited')];
}

function withdraw({ world, network }: Place, pool: LiquidPool, arrival: Arrival, asked: bigint | 'all'): Sending[] {
  const { sender, value } = arrival;
  demandWithdrawPrice(pool.terms, value);
  // Set inside the callback and used after it, so rewrite has to run the callback before it
  // returns. A demand that fails in there also stops the function before the pool's own books
  // change.
  let shares = 0n;
  // The standard jetton wallet lets no master burn.
  world.ton[network].rewrite(sharesWallet(pool, sender), (data) => {
    demand(data, 'The member has no shares');
    const fields = data.beginParse();
    // The balance is the first field of the wallet's data. What follows it stays in the slice and
    // is copied back untouched.
    const held = fields.loadCoins();
    shares = asked === 'all' ? held : asked;
    // Zero shares are refused here, whereas a nominator pool reads a zero as a wish for
    // everything.
    demand(shares > 0n && shares <= held, 'The member does not have that many shares');
    return beginCell()
      .storeCoins(held - shares)
      .storeSlice(fields)
      .endCell();
  });
  // The shares leave the supply now, though the money is paid only on collection. The request
  // stores nanotons, not shares, so its worth is fixed at this moment.
  pool.supply -= shares;
  const requests = requestsOf(pool, sender);
  // For a first request requestsOf returns a new map that the pool doesn't hold yet, so it has to
  // be set here.
  pool.requests.set(sender.toRawString(), requests);
  // Requests of one round are merged into a single sum.
  requests.set(pool.roundId, (requests.get(pool.roundId) ?? 0n) + worthOf(shares));
  return [receipt(pool.terms, sender, 'delayed')];
}

export const requestsOf = (pool: LiquidPool, member: Address): Map<number, bigint> =>
  pool.requests.get(member.toRawString()) ?? new Map();

/**
 * A request made in round 7 is ready from round 10 on.
 */
const isReady = (pool: LiquidPool, round: number) => round + WAIT <= pool.roundId;

function collect(pool: LiquidPool, { sender, value }: Arrival): Sending[] {
  demandWithdrawPrice(pool.terms, value);
  const requests = requestsOf(pool, sender);
  // Spreading copies the entries, so the later deletions don't disturb this list. Requests that
  // still wait stay in the map.
  const ready = [...requests].filter(([round]) => isReady(pool, round));
  demand(ready.length > 0, 'No request is ready');
  for (const [round] of ready) requests.delete(round);
  return [receipt(pool.terms, sender, 'paid', total(ready.map(([, amount]) => amount)))];
}

function take(place: Place, pool: LiquidPool, arrival: Arrival): Sending[] {
  const comment = readComment(arrival.body);
  // A text deposit stakes all that is left of the value after the deposit price. A value below
  // that price gives a negative amount, which the minimum stake then refuses.
  if (comment === 'Deposit') return deposit(pool, arrival, arrival.value - depositPrice(pool.terms));
  if (comment === 'Withdraw') return withdraw(place, pool, arrival, 'all');
  if (comment === 'Collect') return collect(pool, arrival);

  const body = arrival.body.beginParse();
  const code = body.loadUint(32);
  demand(code === DEPOSIT || code === WITHDRAW || code === COLLECT, 'Unknown operation');
  body.skip(64);
  // A collect request carries no amount, so the address follows the skipped 64 bits directly. The
  // order of these reads is the layout of the message.
  const amount = code === COLLECT ? 0n : body.loadCoins();
  // The body names an owner, but only the sender may be that owner: shares can't be bought or
  // withdrawn for somebody else.
  demand(body.loadAddress().equals(arrival.sender), 'The owner is not the sender');
  if (code === DEPOSIT) demand(body.loadCoins() === 0n, 'There is an extra amount');
  body.endParse();
  if (code === COLLECT) return collect(pool, arrival);
  return code === DEPOSIT ? deposit(pool, arrival, amount) : withdraw(place, pool, arrival, amount);
}

/** The pool's figures, as the service tells them. */
export function liquidStatus(network: NetworkName, pool: LiquidPool) {
  // In an even round proxy 0 is free at the end of the round and proxy 1 one round later; in an
  // odd round it is the other way about. On mainnet, with a start of 1,000,000 in round 4, that
  // gives 1,066,960 and 1,133,920.
  const roundEnd = pool.roundStart + roundSeconds[network];
  // The proxies take turns.
  const heldUntil = (proxy: number) => roundEnd + ((pool.roundId + proxy) % 2) * roundSeconds[network];
  const requests = [...pool.requests.values()].flatMap((rounds) => [...rounds]);
  // With true it sums the requests that can be collected, with false those that still wait.
  // Waiting money counts as sent, because it stays at stake until its round comes; ready money is
  // counted apart.
  const owed = (ready: boolean) =>
    total(requests.flatMap(([round, amount]) => (isReady(pool, round) === ready ? [amount] : [])));
  return {
    rateDeposit: RATE_DEPOSIT,
    rateWithdraw: RATE_WITHDRAW,
    roundId: pool.roundId,
    extras: {
      ...pool.terms,
      enabled: true,
      upgradable: false,
      roundEnd,
      proxyZeroStakeUntil: heldUntil(0),
      proxyOneStakeUntil: heldUntil(1),
    },
    balances: {
      minterSupply: pool.supply,
      totalBalance: worthOf(pool.supply),
      totalSent: worthOf(pool.supply) + owed(false),
      totalPendingWithdraw: owed(false),
      totalBalanceWithdraw: owed(true),
    },
  };
}

/**
 * Lays the figures of liquidStatus out as the contract's storage. The order and width of the
 * fields are the format that a reader of the account's data parses, so they can't be rearranged
 * freely.
 */
function liquidData(network: NetworkName, pool: LiquidPool): Cell {
  const { extras, balances } = liquidStatus(network, pool);
  const held = 2 * roundSeconds[network];
  const proxy = written<number>((until, builder) => {
    // The stake's start is worked back from its end: two round lengths earlier, which on mainnet
    // is 133,920 seconds. Each proxy is given half of the sent total.
    builder.storeUint(until - held, 32).storeUint(until, 32);
    builder.storeCoins(balances.totalSent / 2n);
    // No query is under way.
    builder.storeUint(0, 64).storeUint(0, 32).storeCoins(0);
    builder.storeUint(held, 32).storeBit(1);
  });
  const proxies = new Dictionary(uint(1), proxy).set(0, extras.proxyZeroStakeUntil).set(1, extras.proxyOneStakeUntil);
  // Appends the amounts to the builder it is given and closes the cell. The last reference uses
  // this to put its two flag bits before the coins.
  const withCoins = (builder: ReturnType<typeof beginCell>, ...amounts: (bigint | number)[]) =>
    amounts.reduce((to, amount) => to.storeCoins(amount), builder).endCell();
  const { totalBalance, totalSent, totalBalanceWithdraw, totalPendingWithdraw } = balances;
  const flags = beginCell().storeBit(extras.enabled).storeBit(extras.upgradable);
  return beginCell()
    .storeAddress(treasury)
    .storeAddress(poolAddress(network, 'controller'))
    .storeUint(pool.roundStart, 32)
    .storeUint(pool.roundId, 32)
    .storeCoins(0)
    .storeRef(withCoins(beginCell(), totalBalance, totalSent, totalBalanceWithdraw, totalPendingWithdraw))
    .storeRef(beginCell().storeCoins(pool.supply).storeRef(content).storeRef(contractCode('jettonWallet')).endCell())
    .storeRef(
      beginCell()
        .storeUint(0, 8)
        .storeAddress(poolAddress(network, 'proxy0'))
        .storeAddress(poolAddress(network, 'proxy1'))
        .storeWritable((builder) => proxies.store(builder))
        .endCell(),
    )
    .storeRef(withCoins(flags, extras.minStake, extras.depositFee, extras.withdrawFee, extras.poolFee))
    .endCell();
}

/** The pool is also the master of its shares, whose wallets are the standard ones. */
export const liquidScript = (place: Place, pool: LiquidPool): Script => ({
  receive: receiving(place, (arrival) => take(place, pool, arrival)),
  data: () => liquidData(place.network, pool),
  methods: {
    get_jetton_data: () => [
      int(pool.supply),
      int(true),
      addressItem(treasury),
      { type: 'cell', cell: content },
      { type: 'cell', cell: contractCode('jettonWallet') },
    ],
    // An argument that holds no address gives an empty stack.
    get_wallet_address([who]) {
      const owner = addressIn(who);
      return owner ? [addressItem(sharesWallet(pool, owner))] : [];
    },
    get_ton_balance: ([shares]) => (shares?.type === 'int' ? [int(worthOf(shares.value))] : []),
    // The messages of this script go only to members, so the sent stake is still in the account's
    // balance and has to be taken off, together with the money that is ready for collection.
    get_unowned(_args, { balance }) {
      const { totalSent, totalBalanceWithdraw } = liquidStatus(place.network, pool).balances;
      return [int(balance - totalSent - totalBalanceWithdraw)];
    },
    get_pool_status() {
      const { rateDeposit, rateWithdraw, roundId, extras, balances } = liquidStatus(place.network, pool);
      const { enabled, upgradable, minStake, depositFee, withdrawFee, receiptPrice, poolFee } = extras;
      // The terms are listed by hand to fix their order on the stack. The balances follow by
      // Object.values, so the order of the properties in liquidStatus is part of this method's
      // answer.
      const terms = [enabled, upgradable, minStake, depositFee, withdrawFee, receiptPrice, poolFee];
      return [rateDeposit, rateWithdraw, roundId, ...terms, ...Object.values(balances)].map(int);
    },
  },
});
