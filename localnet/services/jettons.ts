/*
 * Describes jettons, their wallets and the shares that an owner hasn't claimed yet. Handlers turn
 * an address from the request into an address and a network, read the contract's data from that
 * network's chain, and write addresses back as text for the same network. `describeJetton` and
 * `knownJettons` are exported and combine the chain's data with the facts, such as price and
 * verification, that the world keeps beside it. The service has no state of its own, so answers
 * follow the chain and those facts.
 */
import { z } from 'zod';
import type { Address } from '@/ton/address';
import { beginCell } from '@/ton/cell/Builder';
import { storeStateInit } from '@/ton/tlb/stateInit';
import { addressText, type Located, readAddress, readBody } from '../requests';
import { Reply, service } from '../service';
import { jettonFacts, unclaimedOf } from '../ton/controls';
import type { JettonContent } from '../ton/jettonContent';
import { jettonWalletInit, mastersOf, readMaster, readWallet, walletOf } from '../ton/jettons';
import type { NetworkName, World } from '../world';
import { pictureOf, placeholderOf } from './pictures';
import { inAllCurrencies } from './prices';

/** The decimals of a jetton that names none. */
const USUAL_DECIMALS = 9;
/** The operation that claims a share. The local jetton carries it along and does nothing with it. */
const CLAIM = 0x0df602d6;

/** A definite no, which a caller may remember. */
const nothing = () => new Reply(204, '');

/**
 * Contents carry decimals as text: "6" gives 6, and a missing value gives 9. Text that isn't a
 * number gives 0, because `parseInt` returns NaN and `||` replaces it.
 */
const decimalsOf = ({ decimals }: JettonContent): number =>
  decimals === undefined ? USUAL_DECIMALS : Number.parseInt(decimals, 10) || 0;

/** What a list shows of a jetton, beside whose it is. */
export function describeJetton(world: World, master: Located, origin: string) {
  // The caller must pass the address of an existing master. For another one `readMaster` has no
  // content to give, and taking it apart throws.
  const { content } = readMaster(world.ton[master.network], master.address)!;
  // A jetton without a known dollar price gets no `price` at all, which differs from a price of 0.
  const { usd, verified } = jettonFacts(world, master.network, master.address);
  return {
    price: usd === undefined ? undefined : { prices: inAllCurrencies(usd) },
    jetton: {
      address: addressText(master),
      name: content.name ?? '',
      symbol: content.symbol ?? '',
      decimals: decimalsOf(content),
      image: pictureOf(content, master, origin),
      verification: verified ? 'whitelist' : 'none',
    },
  };
}

/** The document that adds to the masters and tickers that the app knows by itself. */
export const knownJettons = (world: World) => {
  // The masters are the keys, written as addresses of their network, and the values are empty
  // objects. Jettons that aren't verified are left out.
  const listed = (network: NetworkName) => ({
    tickers: [],
    masters: Object.fromEntries(
      mastersOf(world.ton[network])
        .filter((address) => jettonFacts(world, network, address).verified)
        .map((address) => [addressText({ address, network }), {}]),
    ),
  });
  return { mainnet: listed('mainnet'), testnet: listed('testnet') };
};

/**
 * `seqno` is the number of the block as of which the wallet is looked up.
 */
const walletRequest = z.object({ address: z.string(), master: z.string(), isTestnet: z.boolean(), seqno: z.int() });

/** Jetton masters and wallets, as their contracts on the chain describe them. */
export const jettons = service({
  name: 'jettons',
  host: 'service',
  state: () => null,
  routes: {
    'GET /metadata/:address': ({ world, parameters }) => {
      const { address, network } = readAddress(parameters.address);
      const chain = world.ton[network];
      const text = (other: Address) => addressText({ address: other, network });
      // An address may belong to a jetton wallet, to a master or to neither, so both readings are
      // tried, and what doesn't fit stays undefined.
      const wallet = readWallet(chain, address);
      const master = readMaster(chain, address);
      // The block number goes along so that a caller can ask the wallet routes about the same
      // moment.
      return {
        seqno: chain.newest.seqno,
        jettonWallet: wallet
          ? { balance: wallet.balance, owner: text(wallet.owner), master: text(wallet.master), address: text(address) }
          : undefined,
        jettonMaster: master
          ? {
              totalSupply: master.supply,
              // The clients know the field by this name.
              mintalbe: master.mintable,
              owner: master.admin && text(master.admin),
              content: master.link === null ? { type: 'onchain' } : { type: 'offchain', link: master.link },
            }
          : undefined,
      };
    },
    'GET /jettons/metadata': ({ world, query, origin }) => {
      const located = readAddress(query.get('address') ?? '');
      const master = readMaster(world.ton[located.network], located.address);
      if (!master) return nothing();
      // A missing name or symbol becomes null here, whereas `describeJetton` gives empty text. A
      // missing description stays undefined.
      const { name = null, symbol = null, description } = master.content;
      // `pictureOf` returns empty text for a jetton that says it has no picture. Both image fields
      // then become null, and no placeholder is computed.
      const picture = pictureOf(master.content, located, origin);
      return {
        name,
        symbol,
        description,
        decimals: decimalsOf(master.content),
        originalImage: picture || null,
        image: picture ? { preview256: picture, blurhash: placeholderOf(master.content) } : null,
      };
    },
    'GET /jettons/wallet/:address': ({ world, parameters, query }) => {
      const { address, network } = readAddress(parameters.address, query.get('isTestnet') === 'true');
      // Reads the wallet as of the block that the caller names, not as of the newest one.
      const wallet = readWallet(world.ton[network], address, Number(query.get('seqno')));
      if (!wallet) return nothing();
      const text = (other: Address) => addressText({ address: other, network });
      return { balance: wallet.balance, owner: text(wallet.owner), master: text(wallet.master) };
    },
    'POST /jettons/wallet/address': (call) => {
      const { isTestnet, seqno, ...body } = readBody(walletRequest, call);
      const { address: owner, network } = readAddress(body.address, isTestnet);
      // The owner's address decides the network. Of the master just the bare address is used, and
      // its own network isn't compared.
      const address = walletOf(call.world.ton[network], readAddress(body.master).address, owner, seqno);
      return address ? { address: addressText({ address, network }) } : nothing();
    },
    'GET /mintless/jettons/:master/transfer/:owner/payload': ({ world, parameters }) => {
      const { address: owner, network } = readAddress(parameters.owner);
      const { address: master } = readAddress(parameters.master);
      // Addresses are objects, so they are compared with `equals`; `===` would compare identities
      // and miss a match.
      const share = unclaimedOf(world, network, owner).find((one) => one.master.equals(master));
      // Without an unclaimed share the answer has the same two fields, both null, so a transfer
      // goes out without extras.
      if (!share) return { customPayload: null, stateInit: null };
      // The order of the fields is the message's format: 32 bits of operation, the owner, then the
      // amount.
      const claim = beginCell().storeUint(CLAIM, 32).storeAddress(owner).storeCoins(share.amount).endCell();
      // The initial code and data of the owner's jetton wallet. On TON a message that carries them
      // can create the contract at its address, which a wallet needs if it doesn't exist before
      // the claim.
      const init = beginCell()
        .storeWritable(storeStateInit(jettonWalletInit(master, owner)))
        .endCell();
      return { customPayload: claim.toBase64(), stateInit: init.toBase64() };
    },
    'GET /mintless/jettons/:owner': ({ world, parameters, origin }) => {
      const { address: owner, network } = readAddress(parameters.owner);
      // The balance is the unclaimed amount, and the address is that of the owner's jetton wallet,
      // not of the owner. Price and description come from `describeJetton`, spread into the same
      // object.
      return unclaimedOf(world, network, owner).map(({ master, wallet, amount }) => ({
        balance: amount,
        walletAddress: { address: addressText({ address: wallet, network }), isScam: false, isWallet: true },
        ...describeJetton(world, { address: master, network }, origin),
        extensions: ['custom_payload'],
        lock: null,
      }));
    },
  },
});
