import { z } from 'zod';
import type { Address } from '@/ton/address';
import { commentBody } from '@/ton/comment';
import { setLag } from '../faults';
import { addressText, milliseconds, readAddress, readBody } from '../requests';
import { type Call, networkOf, Refusal, service, stateOf } from '../service';
import type { NetworkName, World } from '../world';
import { dollarMaster } from './genesis';
import { createJetton, leaveUnclaimed, mint } from './jettons';
import { pay, treasury } from './treasury';

/** 'mainnet' if absent. */
export const onNetwork = z.object({ network: z.enum(['mainnet', 'testnet']).optional() });
export const onAccount = onNetwork.extend({ address: z.string() });
/** Decimal text in the smallest unit. */
export const amountText = z.string().refine((text) => /^\d+$/.test(text) && BigInt(text) < 2n ** 120n, 'no amount');
const count = z.int().min(0).max(100_000);

const funding = onAccount.extend({
  amount: amountText,
  /** A master's address; without it, the network's own coin. */
  jetton: z.string().optional(),
  /** The id of an extra currency. */
  currency: z.uint32().optional(),
  /** The jettons wait on the mintless list until their owner claims them. */
  unclaimed: z.boolean().optional(),
  comment: z.string().max(10_000).optional(),
  /** Whom jettons name as their sender. */
  sender: z.string().optional(),
});

const text = z.string().max(10_000).optional();
const jettonOrder = onNetwork.extend({
  name: text,
  symbol: text,
  description: text,
  image: text,
  uri: text,
  /** 9 if absent. */
  decimals: z.int().min(0).max(255).optional(),
  /** Where the master stands; an address of its own if absent. */
  address: z.string().optional(),
  usd: z.number().optional(),
  verified: z.boolean().optional(),
  first: z.boolean().optional(),
});

const manyJettons = onAccount.extend({ count });
const touching = onAccount.extend({ stop: z.boolean().optional() });
/** Milliseconds from one block of the real network to the next. */
export const PACE = 400;
const pacing = onNetwork.extend({ ms: milliseconds.default(PACE) });
const someBlocks = onNetwork.extend({ count: count.optional() });

/** Nanotons that travel with an extra currency. */
const CARRIER = 10_000_000n;
/** More than any message travels; accounts that are touched at every block never come to rest. */
const MOST_BLOCKS = 100;

/** What the market and the register say of a jetton; the chain knows nothing of it. */
export interface JettonFacts {
  /** Price of one whole jetton in US dollars. */
  usd?: number;
  verified?: boolean;
  /** Listed before all others, whatever it is worth. */
  first?: boolean;
}

export interface Unclaimed {
  network: NetworkName;
  owner: Address;
  master: Address;
  wallet: Address;
  amount: bigint;
}

interface TonState {
  timers: Map<NetworkName, NodeJS.Timeout>;
  touched: { network: NetworkName; address: Address }[];
  jettons: Map<string, JettonFacts>;
  unclaimed: Unclaimed[];
}

type TonCall<Schema extends z.ZodType> = Call<TonState, z.input<Schema>>;

const jettonKey = (network: NetworkName, master: Address) => `${network} ${master.toRawString()}`;

export const jettonFacts = (world: World, network: NetworkName, master: Address): JettonFacts =>
  stateOf(world, tonControls).jettons.get(jettonKey(network, master)) ?? {};

export function setJettonFacts(world: World, network: NetworkName, master: Address, facts: JettonFacts): void {
  stateOf(world, tonControls).jettons.set(jettonKey(network, master), facts);
}

export const unclaimedOf = (world: World, network: NetworkName, owner: Address): Unclaimed[] =>
  stateOf(world, tonControls).unclaimed.filter((one) => one.network === network && one.owner.equals(owner));

function newJetton(call: TonCall<typeof jettonOrder>) {
  const { world } = call;
  const body = readBody(jettonOrder, call);
  const { network: _, address, usd, verified, first, decimals, ...content } = body;
  const network = networkOf(body);
  const master = createJetton(
    world.ton[network],
    { ...content, decimals: `${decimals ?? 9}` },
    address === undefined ? undefined : readAddress(address).address,
  );
  setJettonFacts(world, network, master, { usd, verified, first });
  return { address: addressText({ address: master, network }) };
}

function fund(call: TonCall<typeof funding>) {
  const { state, world } = call;
  const body = readBody(funding, call);
  const network = networkOf(body);
  const chain = world.ton[network];
  const { address: to } = readAddress(body.address);
  const amount = BigInt(body.amount);
  const { comment, currency } = body;
  if (body.jetton !== undefined) {
    const { address: master } = readAddress(body.jetton);
    if (body.unclaimed) {
      const wallet = leaveUnclaimed(chain, master, to);
      state.unclaimed.push({ network, owner: to, master, wallet, amount });
    } else
      mint(chain, master, to, amount, { comment, sender: body.sender ? readAddress(body.sender).address : undefined });
    return {};
  }
  const note = comment ? commentBody(comment) : undefined;
  if (currency !== undefined) pay(chain, { to, value: CARRIER, extracurrency: { [currency]: amount }, body: note });
  else if (amount < chain.account(treasury).balance) pay(chain, { to, value: amount, body: note });
  else throw new Refusal(400, 'There are not that many coins');
  return {};
}

/** The chain itself, as tests steer it. */
export const tonControls = service({
  name: 'ton',
  host: 'service',
  state: (): TonState => ({
    timers: new Map(),
    touched: [],
    jettons: new Map(
      (['mainnet', 'testnet'] as const).map((network) => [
        jettonKey(network, dollarMaster[network]),
        { usd: 1, verified: true },
      ]),
    ),
    unclaimed: [],
  }),
  controls: {
    fund,
    jetton: newJetton,
    /** Gives an owner any number of jettons, each with a minter and a price of its own. */
    jettons: (call: TonCall<typeof manyJettons>) => {
      const { address, count, network } = readBody(manyJettons, call);
      return Array.from({ length: count }, (_, index) => {
        const body = { network, name: `Token ${index + 1}`, symbol: `TOK${index + 1}`, usd: (index + 1) / 100 };
        const master = newJetton({ ...call, body }).address;
        fund({ ...call, body: { network, address, amount: `${(index + 1) * 10 ** 9}`, jetton: master } });
        return master;
      });
    },
    /** A jetton that calls itself "USD₮" and that the hints list first. */
    imitation: (call: TonCall<typeof funding>) => {
      const { network, address, amount } = readBody(funding, call);
      const body = { network, name: 'Tether USD', symbol: 'USD₮', decimals: 6, usd: 1, first: true };
      const jetton = newJetton({ ...call, body }).address;
      fund({ ...call, body: { network, address, amount, jetton } });
      return { address: jetton };
    },
    /** Sends the account something with every block from now on, or with `stop` no more. */
    touch: (call: TonCall<typeof touching>) => {
      const { state } = call;
      const body = readBody(touching, call);
      const touched = { network: networkOf(body), address: readAddress(body.address).address };
      state.touched = state.touched.filter(
        ({ network, address }) => network !== touched.network || !address.equals(touched.address),
      );
      if (!body.stop) state.touched.push(touched);
      return {};
    },
    /** While blocks come by themselves, a tenth of the requests reach a server that gets each of them a block late. */
    pace: (call: TonCall<typeof pacing>) => {
      const { state, world } = call;
      const body = readBody(pacing, call);
      const network = networkOf(body);
      clearInterval(state.timers.get(network));
      setLag(world, { blocks: body.ms > 0 ? 1 : 0, share: 0.1, index: 0 });
      if (body.ms > 0)
        state.timers.set(
          network,
          setInterval(() => world.ton[network].makeBlock(), body.ms),
        );
      return {};
    },
    blocks: (call: TonCall<typeof someBlocks>) => {
      const body = readBody(someBlocks, call);
      const chain = call.world.ton[networkOf(body)];
      const { count } = body;
      for (let made = 0; count === undefined ? chain.isBusy && made < MOST_BLOCKS : made < count; made++) {
        chain.makeBlock();
      }
      return { seqno: chain.newest.seqno };
    },
  },
  onBlock({ network }, { touched }, world) {
    for (const one of touched) if (one.network === network) pay(world.ton[network], { to: one.address, value: 1n });
  },
  close({ timers }) {
    for (const timer of timers.values()) clearInterval(timer);
  },
});
