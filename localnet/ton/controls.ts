import type { Address } from '@/ton/address';
import { commentBody } from '@/ton/comment';
import { addressText, readAddress } from '../requests';
import { type Call, networkOf, Refusal, service, stateOf } from '../service';
import type { NetworkName, World } from '../world';
import { dollarMaster } from './genesis';
import type { JettonContent } from './jettonContent';
import { createJetton, leaveUnclaimed, mint } from './jettons';
import { pay } from './treasury';

interface OnNetwork {
  /** 'mainnet' if absent. */
  network?: NetworkName;
}

interface Fund extends OnNetwork {
  address: string;
  /** Decimal text in the smallest unit. */
  amount: string;
  /** A master's address; without it, the network's own coin. */
  jetton?: string;
  /** The id of an extra currency. */
  currency?: number;
  /** The jettons wait on the mintless list until their owner claims them. */
  unclaimed?: boolean;
  comment?: string;
}

interface NewJetton extends OnNetwork, Omit<JettonContent, 'decimals'>, JettonFacts {
  /** 9 if absent. */
  decimals?: number;
  /** Where the master stands; an address of its own if absent. */
  address?: string;
}

/** Nanotons that travel with an extra currency. */
const CARRIER = 10_000_000n;
/** More than any message travels; accounts that are touched at every block never come to rest. */
const MOST_BLOCKS = 100;

const parseAmount = (text: unknown): bigint => {
  if (typeof text !== 'string' || !/^\d+$/.test(text)) throw new Refusal(400, 'An amount is a decimal text');
  return BigInt(text);
};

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

type TonCall<Body> = Call<TonState, Body>;

const jettonKey = (network: NetworkName, master: Address) => `${network} ${master.toRawString()}`;

export const jettonFacts = (world: World, network: NetworkName, master: Address): JettonFacts =>
  stateOf(world, tonControls).jettons.get(jettonKey(network, master)) ?? {};

export const unclaimedOf = (world: World, network: NetworkName, owner: Address): Unclaimed[] =>
  stateOf(world, tonControls).unclaimed.filter((one) => one.network === network && one.owner.equals(owner));

function newJetton({ state, world, body }: TonCall<NewJetton>) {
  const { network: _, address, usd, verified, first, decimals, ...content } = body;
  const network = networkOf(body);
  const master = createJetton(
    world.ton[network],
    { ...content, decimals: `${decimals ?? 9}` },
    address === undefined ? undefined : readAddress(address).address,
  );
  state.jettons.set(jettonKey(network, master), { usd, verified, first });
  return { address: addressText({ address: master, network }) };
}

function fund({ state, world, body }: TonCall<Fund>) {
  const network = networkOf(body);
  const chain = world.ton[network];
  const { address: to } = readAddress(body.address);
  const amount = parseAmount(body.amount);
  const { comment, currency } = body;
  if (body.jetton !== undefined) {
    const { address: master } = readAddress(body.jetton);
    if (body.unclaimed) {
      const wallet = leaveUnclaimed(chain, master, to);
      state.unclaimed.push({ network, owner: to, master, wallet, amount });
    } else mint(chain, master, to, amount, comment);
    return {};
  }
  const text = comment ? commentBody(comment) : undefined;
  if (currency === undefined) pay(chain, { to, value: amount, body: text });
  else pay(chain, { to, value: CARRIER, extracurrency: { [currency]: amount }, body: text });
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
    jettons: (call: TonCall<OnNetwork & { address: string; count: number }>) => {
      const { address, count, network } = call.body;
      return Array.from({ length: count }, (_, index) => {
        const body = { network, name: `Token ${index + 1}`, symbol: `TOK${index + 1}`, usd: (index + 1) / 100 };
        const master = newJetton({ ...call, body }).address;
        fund({ ...call, body: { network, address, amount: `${(index + 1) * 10 ** 9}`, jetton: master } });
        return master;
      });
    },
    /** A jetton that calls itself "USD₮" and that the hints list first. */
    imitation: (call: TonCall<OnNetwork & { address: string; amount: string }>) => {
      const { network, address, amount } = call.body;
      const body = { network, name: 'Tether USD', symbol: 'USD₮', decimals: 6, usd: 1, first: true };
      const jetton = newJetton({ ...call, body }).address;
      fund({ ...call, body: { network, address, amount, jetton } });
      return { address: jetton };
    },
    /** Sends the account something with every block from now on, or with `stop` no more. */
    touch: ({ state, body }: TonCall<OnNetwork & { address: string; stop?: boolean }>) => {
      const touched = { network: networkOf(body), address: readAddress(body.address).address };
      state.touched = state.touched.filter(
        ({ network, address }) => network !== touched.network || !address.equals(touched.address),
      );
      if (!body.stop) state.touched.push(touched);
      return {};
    },
    pace: ({ state, world, body }: TonCall<OnNetwork & { ms: number }>) => {
      const network = networkOf(body);
      clearInterval(state.timers.get(network));
      if (body.ms > 0)
        state.timers.set(
          network,
          setInterval(() => world.ton[network].makeBlock(), body.ms),
        );
      return {};
    },
    blocks: ({ world, body }: TonCall<OnNetwork & { count?: number }>) => {
      const chain = world.ton[networkOf(body)];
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
