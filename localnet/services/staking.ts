/*
 * Tells which pools an address may stake in, what it holds there and what stakes earn. The figures
 * come from the books of the network concerned and from jetton wallets on its chain. Requests
 * about a member start with `asked`, which settles address and network once and hands back helpers
 * bound to them. Handlers just read, so there is no state.
 */
import { z } from 'zod';
import type { Address } from '@/ton/address';
import { addressText, networkInPath, readAddress, readBody } from '../requests';
import { type Call, Refusal, service } from '../service';
import { electionsAt } from '../staking/elections';
import { liquidStatus, requestsOf } from '../staking/liquid';
import { holdingOf, isOpenTo, positionOf } from '../staking/nominator';
import { booksOf } from '../staking/pools';
import { USDE_RATE, usdeAccounts } from '../staking/usde';
import { contractCode } from '../ton/codes';
import { readWallet, walletOf } from '../ton/jettons';
import type { NetworkName } from '../world';

const member = z.object({ isTestnet: z.boolean(), address: z.string() });
/**
 * The body that holds `pools` is also read with `member`. Plain zod objects drop fields they don't
 * know, so neither reading trips over the other's.
 */
const poolList = z.object({ pools: z.array(z.string()) });

/** Whom a request asks about. */
function asked(call: Call<null>) {
  const body = readBody(member, call);
  const { address, network } = readAddress(body.address);
  // The network is stated twice, by the flag and by the address, and a contradiction is refused
  // rather than settled in favour of one.
  if (body.isTestnet !== (network === 'testnet')) throw new Refusal(400, 'The address is of the other network');
  const chain = call.world.ton[network];
  return {
    address,
    network,
    books: booksOf(call.world, network),
    text: (of: Address) => addressText({ address: of, network }),
    /** Undefined without a wallet of that jetton. */
    sharesOf(master: Address) {
      // The balance is undefined both when no wallet address is found and when no wallet can be
      // read there. Callers turn that into null, which differs from a balance of 0.
      const wallet = walletOf(chain, master, address);
      return wallet ? readWallet(chain, wallet)?.balance : undefined;
    },
  };
}

/** On these paths the test network is called "sandbox". */
const electionNetworks = new Map<string, NetworkName>([
  ['mainnet', 'mainnet'],
  ['sandbox', 'testnet'],
]);

function elections({ world, parameters }: Call<null>) {
  const network = electionNetworks.get(parameters.network!);
  if (!network) throw new Refusal(404, `There is no network "${parameters.network}"`);
  // Elections are reckoned from the time of the chain's newest block, not from the computer's
  // clock.
  return electionsAt(world.ton[network].newest.time);
}

/** What stakes earn, and who has what in which pool. */
export const staking = service({
  name: 'staking',
  host: 'service',
  state: () => null,
  routes: {
    'GET /config/:address': ({ world, parameters }) => {
      const { address, network } = readAddress(parameters.address);
      const pools = booksOf(world, network)
        .nominators.filter((pool) => isOpenTo(pool, address))
        .map((pool) => addressText({ address: pool.address, network }));
      // The first open pool is recommended. If none is open to the address, the list is empty and
      // `recommended` is undefined.
      return { pools, recommended: pools[0] };
    },
    'POST /staking/member/info': (call) => {
      const { address, books, text } = asked(call);
      const { pools } = readBody(poolList, call);
      const positions = books.nominators.map((pool) => [text(pool.address), positionOf(pool, address)] as const);
      // Pools are matched by their text, so a request must spell them as `addressText` does. Pools
      // in which the address holds nothing are left out, even when asked for.
      return Object.fromEntries(positions.filter(([pool, held]) => pools.includes(pool) && holdingOf(held) > 0n));
    },
    'GET /staking/:network/pool/liquid/info': ({ world, parameters }) => {
      const network = networkInPath(parameters);
      const { liquid } = booksOf(world, network);
      const status = liquidStatus(network, liquid);
      // `extras` is spread again because a plain replacement would lose the fields that the status
      // already has there.
      return { ...status, extras: { ...status.extras, address: addressText({ address: liquid.address, network }) } };
    },
    'POST /staking/member/liquid/info': (call) => {
      const { address, books, text, sharesOf } = asked(call);
      // The liquid pool is itself the master of its jetton, so a stake is the balance of an
      // ordinary jetton wallet.
      const balance = sharesOf(books.liquid.address);
      if (balance === undefined) return null;
      return {
        balance,
        owner: text(address),
        master: text(books.liquid.address),
        code: contractCode('jettonWallet').toBase64(),
        pendingWithdrawals: Object.fromEntries(requestsOf(books.liquid, address)),
      };
    },
    'POST /usde/staking/member/liquid/info': (call) => {
      const { address, network, books, text, sharesOf } = asked(call);
      const { tsMinter } = usdeAccounts[network];
      const balance = sharesOf(tsMinter);
      if (balance === undefined) return null;
      // Locks are keyed by the raw form of the address, which doesn't vary with flags or network
      // as the friendly form does.
      const lock = books.locks.get(address.toRawString());
      const timeLocked = lock ? { balance: lock.balance, limit: `${lock.limit}` } : null;
      return { balance, owner: text(address), minter: text(tsMinter), timeLocked };
    },
    'GET /usde/:network/rate': ({ parameters }) => networkInPath(parameters) && { usdeRate: USDE_RATE },
    'GET /usde/:network/apy': ({ parameters }) => ({ apy: networkInPath(parameters) === 'mainnet' ? 8.52 : 5 }),
    'GET /net/:network/elections/latest/apy': ({ parameters }) => networkInPath(parameters) && { apy: '5' },
    'GET /net/:network/elections/:id': (call) => {
      const all = elections(call);
      // `map` has made a new array, so reversing it leaves `all` in its order. The word "latest"
      // gets a list of ids, while an id gets one whole election.
      if (call.parameters.id === 'latest') return { elections: all.map(({ id }) => id).reverse() };
      // The id is compared as text, so a parameter that is no number just finds nothing and ends
      // in the 404.
      const election = all.find(({ id }) => `${id}` === call.parameters.id);
      if (!election) throw new Refusal(404, 'There was no such election');
      return { election };
    },
  },
});
