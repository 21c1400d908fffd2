import { backoff, realClock } from '@/core/calls/backoff';
import { within } from '@/core/calls/within';
import type { Network } from '@/core/network';
import type { OrderMessage } from '@/navigation/params/transfer';
import { queries } from '@/sync/cache/queries';
import { fetchOrKnown, queryClient } from '@/sync/cache/queryClient';
import { tonClient } from '@/sync/chain/clients';
import { labelSchema, symbolSchema } from '@/sync/jettons/fields';
import { getJettonHint } from '@/sync/jettons/hints';
import { passesCoinsOn, verifyJetton, withOwnWords, withPlainDollar } from '@/sync/jettons/known';
import { jettonMasterContentQuery } from '@/sync/jettons/masterContent';
import { type JettonMasterState, mapJettonFullToMasterState } from '@/sync/jettons/masterState';
import { fetchMintlessHints, type MintlessHint } from '@/sync/jettons/mintless';
import { fetchNftNames, LONGEST_NAME_MS } from '@/sync/nfts/fetchNfts';
import { getLiquidStakingAddress } from '@/sync/parties/knownPools';
import { Address, parseAddress, parseAnyStringAddress } from '@/ton/address';
import { askUntilCurrent } from '@/ton/client/http';
import { readComment } from '@/ton/comment';
import type { JettonSpending } from '@/ton/contracts/jettonTransfer';
import { type LiquidWithdrawal, readLiquidOwner } from '@/ton/contracts/liquidPool';
import type { NftTransfer } from '@/ton/contracts/nftTransfer';
import { getDomainName } from '@/ton/dns/items';
import {
  type OwnContent,
  tryFetchJettonWallet,
  tryFetchOwnContent,
  tryGetJettonWallet,
  tryGetNftOwner,
} from '@/ton/jettonMethods';
import { resolveBounceableTag } from '../../data/resolveBounceableTag';
import type { LoadedOrderMessage, LoadedToken, TransferTarget } from './loadedTransfer';
import { onceEach } from './onceEach';
import { readTokenOrder, type TokenOrder } from './readTokenOrder';

export interface Reading {
  owner: Address;
  network: Network;
  block: number;
  rootDnsAddress: string;
  /** Whether the user prefers wallets in bounceable form. */
  bounceableFormat: boolean;
  /** The form in which an address was last used, where that counts. */
  lastForm: (address: Address) => boolean | undefined;
  signal: AbortSignal;
}

const READS_AT_A_TIME = 8;

type Loaded = Pick<LoadedOrderMessage, 'token' | 'parties'>;

/** Looks up where messages go, all at one block. Each address is asked about once, however many messages it gets. */
export async function readMessages(messages: readonly OrderMessage[], reading: Reading): Promise<LoadedOrderMessage[]> {
  const { owner, network, block, bounceableFormat, lastForm, signal } = reading;
  const { isTestnet } = network;
  const client = tonClient(network);
  const keyOf = (address: Address) => address.toString({ testOnly: isTestnet });

  const stateOf = onceEach(async (address) => {
    const { account } = await backoff('txLoad-acc', () => client.getAccountLite(block, address), { signal });
    return { balance: BigInt(account.balance.coins), active: account.state.type === 'active' };
  });
  /** Undefined when the node can't run the contract, or the master that has to confirm it. */
  const readOwnJettonWallet = async (address: Address) => {
    if (!(await stateOf(address)).active) return null;
    const claimed = await backoff('txLoad-meta', () => tryFetchJettonWallet(client, block, address), { signal });
    // Anybody else's would refuse the transfer: all that leaves then is the coins.
    if (!claimed?.owner.equals(owner)) return claimed && null;
    const confirmed = await jettonWalletOf(claimed.master, owner);
    return confirmed && (confirmed.equals(address) ? claimed : null);
  };
  const ownJettonWallet = onceEach(readOwnJettonWallet);
  const isOwnNft = onceEach(async (address) => {
    const read = () => tryGetNftOwner(client, block, address);
    return !!(await backoff('txLoad-nft', read, { signal }))?.equals(owner);
  });
  const jettonWalletOf = (master: Address, address: Address) =>
    backoff('txLoad-wallet', () => tryGetJettonWallet(client, block, { master, address }), { signal });
  const walletOf = onceEach((master) => jettonWalletOf(master, owner));
  const listedWallet = onceEach(async (address) => {
    const listed = await findListedWallet(address, reading);
    const confirmed = listed && (await walletOf(listed.master));
    // A stranger's contract would keep the coins, and no tokens would leave. A master that the node can't run denies nothing.
    return confirmed && !confirmed.equals(address) ? null : listed;
  });
  const contentOf = onceEach(async (master) => {
    const read = () => tryFetchOwnContent(client, block, master);
    const [listed, own] = await Promise.all([
      fetchContent(master, owner, network),
      backoff('txLoad-content', read, { signal }),
    ]);
    const known = correct(listed ?? { address: keyOf(master), name: null, symbol: null }, own);
    const content = withPlainDollar(withOwnWords(known, network), network);
    // Without its decimals an amount is shown in base units.
    return listed || content.decimals !== undefined ? content : null;
  });
  const partyOf = onceEach(async (address) => {
    const tag = resolveBounceableTag(address, { testOnly: isTestnet, bounceableFormat });
    return { address, isTestOnly: isTestnet, ...(await stateOf(address)), bounceable: await tag };
  });

  /** Who gets the coins that a token's contracts leave over. Null for the owner. */
  async function restOf({ destination, responseDestination }: JettonSpending, master: Address) {
    if (responseDestination?.equals(owner)) return null;
    // What is for nobody stays where it has come.
    const last = responseDestination ?? (destination && (await jettonWalletOf(master, destination)));
    return partyOf(last ?? master);
  }

  /** A node may fail to run a contract for a moment. Tokens that nobody names would leave as if they were coins alone. */
  async function insist<Answer>(read: () => Promise<Answer | undefined>): Promise<Answer> {
    const answer = await askUntilCurrent(read, (answer) => answer !== undefined, realClock.wait, signal);
    if (answer === undefined) throw new Error("The node can't run a token's contract");
    return answer;
  }

  async function readToken(target: TransferTarget, spending: JettonSpending): Promise<Loaded | null> {
    const wallet = target.address;
    const onChain = await ownJettonWallet(wallet);
    // A share that this transfer claims is not on the chain yet, and its wallet may not be either. Without the claim, only
    // a contract that the node can't run may hold more than the chain says.
    const isUnread = !onChain && target.active;
    const listed = isUnread || spending.customPayload ? await listedWallet(wallet) : null;
    // The list only adds to what the chain says: a stranger's master may name any wallet, such as the one with the dollars.
    const known = listed && (!onChain || listed.master.equals(onChain.master)) ? listed : onChain;
    const held = known === undefined ? await insist(() => readOwnJettonWallet(wallet)) : known;
    // What their time lock held comes to its owner.
    if (!held || (spending.kind === 'usdeWithdrawal' && spending.destination.equals(held.master))) return null;
    const { master, balance } = held;
    const { amount, destination, responseDestination, forwardTonAmount } = spending;
    const { verified: isVerified } = verifyJetton({ master: keyOf(master) }, isTestnet);
    const isReliable = passesCoinsOn(spending, { master: keyOf(master), isVerified }, network);
    const [content, recipient, rest] = await Promise.all([
      contentOf(master),
      destination && partyOf(destination),
      isReliable ? restOf(spending, master) : null,
    ]);
    const transfer = spending.kind === 'transfer' ? spending : undefined;
    return {
      token: { master, content, amount, transfer, wallet, balance },
      parties: { target, asks: { recipient, responseDestination, forwardTonAmount, isReliable, rest } },
    };
  }

  const root = Address.parse(reading.rootDnsAddress);
  // Most are no domains, and nobody waits for a name.
  const domainOf = onceEach((item) =>
    within(
      LONGEST_NAME_MS,
      getDomainName(client, block, { root, item }).catch(() => null),
    ),
  );
  const listedNames = onceEach((address) => fetchNftNames(keyOf(address), isTestnet));
  const nftOf = (item: Address, name: string | null | undefined) => ({
    master: item,
    content: { address: keyOf(item), name: null, symbol: 'NFT', decimals: 0 },
    isNft: true,
    name: name || undefined,
  });

  /** Who owns it isn't asked: it may become this wallet's before the transfer is signed. */
  async function readNft(target: TransferTarget, { newOwner, ...coins }: NftTransfer): Promise<Loaded> {
    const item = target.address;
    const nameOf = async () => {
      const listed = listedNames(owner);
      return (await domainOf(item)) ?? (await listed).get(item.toRawString());
    };
    const [recipient, name] = await Promise.all([partyOf(newOwner), nameOf()]);
    return {
      token: { ...nftOf(item, name), amount: 1n, wallet: item, balance: 1n },
      parties: { target, asks: { ...coins, recipient, isReliable: false, rest: null } },
    };
  }

  async function readShares(pool: Address, { amount }: LiquidWithdrawal): Promise<LoadedToken | null> {
    const wallet = await insist(() => jettonWalletOf(pool, owner));
    const held = wallet && (await insist(() => readOwnJettonWallet(wallet)));
    if (!held) return null;
    const { master, balance } = held;
    return { master, content: await contentOf(master), amount: amount ?? balance, wallet, balance };
  }

  /** What a message takes beside its coins, and whom it is for. */
  async function readOrder(
    { payload }: OrderMessage,
    target: TransferTarget,
    order: TokenOrder | null,
  ): Promise<Loaded> {
    if (order?.kind === 'nftTransfer') return readNft(target, order);
    if (order && order.kind !== 'liquidWithdrawal') {
      return (await readToken(target, order)) ?? { token: null, parties: { target } };
    }
    const token = order && (await readShares(target.address, order));
    const isPool = target.address.equals(getLiquidStakingAddress(isTestnet));
    const named = isPool && payload && readLiquidOwner(payload);
    return { token, parties: { target: named && !named.equals(owner) ? await partyOf(named) : target } };
  }

  async function readMessage(message: OrderMessage): Promise<LoadedOrderMessage> {
    const { address, isBounceable, isTestOnly } = parseAnyStringAddress(message.target, isTestnet);
    const [state, jettonWallet] = await Promise.all([stateOf(address), ownJettonWallet(address)]);
    const order = readTokenOrder(message, network);
    const isCall = !!message.payload && readComment(message.payload) === null;
    // An NFT may put itself up for sale at its owner's word, or lead payments for a name elsewhere.
    const isNft = isCall && !order && state.active && !jettonWallet && (await isOwnNft(address));
    const jetton = jettonWallet
      ? { master: jettonWallet.master, content: await contentOf(jettonWallet.master) }
      : isNft && nftOf(address, await domainOf(address));
    const addr = { address, bounceable: isBounceable, isTestOnly, ...state, ...(jetton && { jetton }) };
    // The form in which the user pays a contract by hand must not keep it from sending back a call that it refuses.
    const wish = (isCall ? undefined : lastForm(address)) ?? isBounceable;
    // What fails at a jetton wallet has to come back. An account without code would send back what is meant to stay.
    const bounce = !!jettonWallet || !!order || ((state.active || !!message.stateInit) && wish);
    return { ...message, addr, bounce, ...(await readOrder(message, addr, order)) };
  }

  return severalAtATime(messages, readMessage);
}

/** The owner's jetton wallet at this address as the service lists it, with what waits to be claimed. */
async function findListedWallet(wallet: Address, { owner, network, signal }: Reading) {
  const key = owner.toString({ testOnly: network.isTestnet });
  const cached = queryClient.getQueryData<MintlessHint[]>(queries.mintless(key)) ?? [];
  // The cache answers for the address of a master as well.
  const isIts = (hint: Pick<MintlessHint, 'walletAddress'>) => parseAddress(hint.walletAddress.address)?.equals(wallet);
  const hint =
    [getJettonHint({ owner, wallet, ...network }), ...cached].find((hint) => hint?.balance && isIts(hint)) ??
    // Without an answer the tokens would leave unnamed.
    (await backoff('txLoad-mintless', () => fetchMintlessHints(key), { signal })).find(isIts);
  const master = hint && parseAddress(hint.jetton.address);
  return master && hint.balance ? { master, balance: BigInt(hint.balance) } : null;
}

/** Null without an answer: nobody waits for a name. */
async function fetchContent(master: Address, owner: Address, network: Network): Promise<JettonMasterState | null> {
  const hint = getJettonHint({ owner, master, ...network });
  if (hint) return mapJettonFullToMasterState(hint);
  return (await fetchOrKnown(jettonMasterContentQuery(master, network))) ?? null;
}

/** What the chain knows, no list can say otherwise. */
const correct = (listed: JettonMasterState, own: OwnContent | null): JettonMasterState => ({
  ...listed,
  name: own?.name === undefined ? listed.name : labelSchema.parse(own.name),
  symbol: own?.symbol === undefined ? listed.symbol : symbolSchema.parse(own.symbol),
  decimals: own?.decimals ?? listed.decimals,
});

async function severalAtATime<Item, Answer>(items: readonly Item[], read: (item: Item) => Promise<Answer>) {
  const answers: Answer[] = [];
  let next = 0;
  const work = async () => {
    while (next < items.length) {
      const index = next++;
      answers[index] = await read(items[index]!);
    }
  };
  await Promise.all(Array.from({ length: READS_AT_A_TIME }, work));
  return answers;
}
