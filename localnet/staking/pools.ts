/*
 * Sets up the staking pools of both networks and lets tests or tools steer them. On creation each
 * pool becomes a scripted account on its chain, whose script holds the same pool object that the
 * controls change, so a change shows in the next message or get-method. Each control parses its
 * body through read, which also picks the network's books and finds the pool by its text. Time
 * alone moves nothing: cycles and rounds turn only when a control is called.
 */
import { z } from 'zod';
import { Cell } from '@/ton/cell/Cell';
import { addressText, readAddress, readBody } from '../requests';
import { type Call, networkOf, Refusal, service, stateOf } from '../service';
import { prices } from '../services/prices';
import { amountText, onAccount, onNetwork, setJettonFacts } from '../ton/controls';
import { type Script, scriptedCode } from '../ton/scripted';
import type { NetworkName, World } from '../world';
import { type Books, type LiquidPool, type NominatorPool, newBooks } from './books';
import { liquidScript, mintShares, SHARE_PRICE } from './liquid';
import { endCycle, memberOf, nominatorScript, startCycle } from './nominator';
import type { Place } from './receiving';
import { openUsde } from './usde';

type State = Record<NetworkName, Books>;
type Steering<Schema extends z.ZodType> = Call<State, z.input<Schema>>;

/** Nanotons that the other members have brought, and from which rewards are paid. */
const RESERVE = 10n ** 16n;

/** A pool is named by its id ("club1"), its name ("Club 1") or its address. */
const pool = z.string();
const cycle = onNetwork.extend({ pool: pool.optional(), reward: amountText.optional() });
const rounds = onNetwork.extend({ count: z.int().min(1).optional() });
const unlocking = onAccount.extend({ seconds: z.int() });
const permitting = onAccount.extend({ pool });
const staking = permitting.extend({ amount: amountText });
const changes = onNetwork.extend({
  pool,
  failing: z.boolean().optional(),
  minStake: amountText.optional(),
  poolFee: z.int().min(0).max(10_000).optional(),
});

/**
 * Only nominator pools have members, which is how the two kinds are told apart here and in the
 * stake control.
 */
const scriptOf = (place: Place, one: NominatorPool | LiquidPool): Script =>
  'members' in one ? nominatorScript(place, one) : liquidScript(place, one);

function open(place: Place): Books {
  const { world, network } = place;
  const books = newBooks(network, world.now());
  for (const one of [...books.nominators, books.liquid]) {
    const account = { address: one.address, code: scriptedCode, data: Cell.EMPTY, balance: RESERVE };
    world.ton[network].put(account, scriptOf(place, one));
  }
  setJettonFacts(world, network, books.liquid.address, {
    verified: true,
    // A getter, so that the price of a share is worked out anew at each reading: 1.25 times the
    // current price, even after that price has changed.
    get usd() {
      return SHARE_PRICE * stateOf(world, prices).usd;
    },
  });
  openUsde(place, books);
  return books;
}

/** A control's body, and the network's side of things. */
function read<Schema extends z.ZodType<{ network?: NetworkName }>>(schema: Schema, call: Call<State>) {
  const body = readBody(schema, call);
  const network = networkOf(body);
  const books = call.state[network];
  const find = <T extends NominatorPool | LiquidPool>(among: T[], text: string): T => {
    // The address has to be written just as addressText writes it for this network; other
    // spellings of the same address don't match.
    const found = among.find(({ id, name, address }) => [id, name, addressText({ address, network })].includes(text));
    if (!found) throw new Refusal(400, `"${text}" is no such pool`);
    return found;
  };
  return {
    body,
    network,
    books,
    chain: call.world.ton[network],
    // The stake and settings controls accept the liquid pool too, while cycles and permissions
    // look among nominator pools only and refuse it with a 400.
    anyPool: (text: string) => find([...books.nominators, books.liquid], text),
    /** All of them without a text. */
    nominators: (text?: string) => (text === undefined ? books.nominators : [find(books.nominators, text)]),
  };
}

/**
 * Turns the named pool, or each nominator pool if none is named. A missing reward counts as zero.
 */
function turnCycle(call: Call<State>, turn: (pool: NominatorPool, reward: bigint) => void) {
  const { body, chain, nominators } = read(cycle, call);
  for (const one of nominators(body.pool)) {
    // The books change before the transaction, so a watcher that it wakes already reads the new
    // positions.
    turn(one, BigInt(body.reward ?? 0));
    // The transaction tells whoever watches the pool.
    chain.act(one.address, {});
  }
  return {};
}

/** The staking pools of both networks. Their cycles and rounds move only by these controls. */
export const pools = service({
  name: 'pools',
  host: 'service',
  state: (world): State => ({
    mainnet: open({ world, network: 'mainnet' }),
    testnet: open({ world, network: 'testnet' }),
  }),
  controls: {
    endCycle: (call: Steering<typeof cycle>) => turnCycle(call, (one, gain) => endCycle(one, gain, call.world.now())),
    // The reward is ignored here, as only the end of a cycle pays one.
    startCycle: (call: Steering<typeof cycle>) => turnCycle(call, (one) => startCycle(one, call.world.now())),
    nextRound: (call: Steering<typeof rounds>) => {
      const { body, books } = read(rounds, call);
      // A count of 3 makes a request of the current round collectable in one call. However many
      // rounds are skipped, the new round starts now.
      books.liquid.roundId += body.count ?? 1;
      books.liquid.roundStart = call.world.now();
      return { roundId: books.liquid.roundId };
    },
    /** Moves the end of a USDe time lock to so many seconds from now. */
    unlock: (call: Steering<typeof unlocking>) => {
      const { body, books } = read(unlocking, call);
      const lock = books.locks.get(readAddress(body.address).address.toRawString());
      if (!lock) throw new Refusal(400, 'Nothing of this wallet is locked');
      // The seconds may be zero or negative, which puts the end of the lock at or before the
      // present.
      lock.limit = call.world.now() + body.seconds;
      return {};
    },
    permit: (call: Steering<typeof permitting>) => {
      const { body, nominators } = read(permitting, call);
      // A pool without a list of permitted wallets is open to all, so there is nothing to add.
      for (const one of nominators(body.pool)) one.permitted?.add(readAddress(body.address).address.toRawString());
      return {};
    },
    /** A position of so many nanotons without a payment. In the liquid pool they become shares, two blocks later. */
    stake: (call: Steering<typeof staking>) => {
      const { body, chain, anyPool } = read(staking, call);
      const [one, { address }, amount] = [anyPool(body.pool), readAddress(body.address), BigInt(body.amount)];
      // This goes past the minimum stake and the permission check, and it fills the balance
      // directly even during a cycle, where a paid deposit would have to wait.
      if ('members' in one) {
        const { position, deposits } = memberOf(one, address);
        position.balance += amount;
        deposits.push({ amount, time: call.world.now() });
      } else chain.act(one.address, { messages: [mintShares(one, address, amount)] });
      return {};
    },
    /** What is left out stays as it is. The get-methods of a `failing` pool end with an error. */
    pool: (call: Steering<typeof changes>) => {
      const { body, network, chain, anyPool } = read(changes, call);
      const one = anyPool(body.pool);
      // The terms are changed in place. The scripts read them from the pool at each call, so they
      // needn't be installed again.
      if (body.minStake !== undefined) one.terms.minStake = BigInt(body.minStake);
      one.terms.poolFee = body.poolFee ?? one.terms.poolFee;
      if (body.failing !== undefined) {
        // Only the get-methods are dropped, so a failing pool still takes deposits and
        // withdrawals. Sending false puts the full script back, and leaving the field out keeps
        // whichever script is in force.
        const script = scriptOf({ world: call.world, network }, one);
        chain.script(one.address, body.failing ? { ...script, methods: {} } : script);
      }
      return { address: addressText({ address: one.address, network }) };
    },
  },
});

/**
 * The way for other services to reach the books. They get the live record, so they should read it
 * and leave changes to the scripts and controls.
 */
export const booksOf = (world: World, network: NetworkName): Books => stateOf(world, pools)[network];
