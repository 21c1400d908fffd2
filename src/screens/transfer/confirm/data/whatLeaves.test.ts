/*
 * Compares what the confirmation says of an order with what a local chain then does with it. An
 * order goes through `loadTransfer`, the summary functions say who gets what, and `send` signs the
 * draft and lets the chain run, so that balances before and after can be held against the summary.
 * Other tests plant answers at HTTP paths to see what a wrong list or a failing node can change.
 * All of them share one chain and one paying wallet, so tokens, shares and cached lists left by
 * one test are there for the next.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { Order, OrderMessage } from '@/navigation/params/transfer';
import { setLastBlock } from '@/sync/blocks/lastBlock';
import { fetchOnce, queryClient } from '@/sync/cache/queryClient';
import { type ChainConfig, chainConfigQuery } from '@/sync/chain/chainConfig';
import { tonClient } from '@/sync/chain/clients';
import { hintsFullQuery } from '@/sync/jettons/hints';
import { fetchGaslessConfig } from '@/sync/transfers/gasless';
import { fetchGaslessSend } from '@/sync/transfers/gaslessRelay';
import { fetchFrom } from '@/testing/fetchFrom';
import { dollarsOf, dollarWallet } from '@/testing/onChain';
import { seededRandom } from '@/testing/seededRandom';
import { Address } from '@/ton/address';
import { toHex } from '@/ton/bytes';
import { beginCell } from '@/ton/cell/Builder';
import { Cell } from '@/ton/cell/Cell';
import { toNano } from '@/ton/coins';
import { commentBody } from '@/ton/comment';
import { jettonTransferBody, readJettonTransfer } from '@/ton/contracts/jettonTransfer';
import { liquidBody, storeLiquidCollect, storeLiquidDeposit, storeLiquidWithdraw } from '@/ton/contracts/liquidPool';
import {
  createUnstakeLiquidUSDeStakingPayload,
  createWithdrawLiquidUSDeStakingPayload,
  USDE_MESSAGE_VALUE,
} from '@/ton/contracts/usdeStaking';
import { internal } from '@/ton/tlb/message';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { WalletVersions } from '@/ton/wallets/versions';
import { coinsText, unitsText } from '@/ui/format/amountTexts';
import { paymentText } from '@/ui/transfer/paymentText';
import { people, sampleWallets, sendFrom } from '../../../../../localnet/people';
import { relayAddress } from '../../../../../localnet/services/gasless';
import { poolAddress } from '../../../../../localnet/staking/books';
import { usdeAccounts } from '../../../../../localnet/staking/usde';
import { type Localnet, startLocalnet } from '../../../../../localnet/start';
import { dollarMaster } from '../../../../../localnet/ton/genesis';
import { createJetton, mint, readWallet, walletOf } from '../../../../../localnet/ton/jettons';
import { registerName } from '../../../../../localnet/ton/names';
import { type Script, scriptedCode } from '../../../../../localnet/ton/scripted';
import { addressItem, int } from '../../../../../localnet/ton/stack';
import { buildTransfer } from '../../data/buildTransfer';
import type { LoadedTransfer } from './loadedTransfer';
import { LoadRefusal, loadTransfer } from './loadTransfer';
import { objectionsTo } from './objections';
import { pendingRecordOf } from './pendingRecord';
import { onlyGainsOf, operationOf, totalsOf } from './summary';
import { withTokensAtHand } from './tokensAtHand';

const network = { isTestnet: false };
const { wallet: mine, keys } = sampleWallets.v5R1;
const me = mine.address;
const alice = people.alice.wallet.address;
const stranger = people.boris.wallet.address;
const pool = poolAddress('mainnet', 'liquid');
let localnet: Localnet;
let config: ChainConfig;

// `fetch` has to be replaced before the configuration is asked for, as that request must reach the
// local chain. The long time limit covers the start of the local services.
beforeAll(async () => {
  localnet = await startLocalnet({ port: 0, pace: 0 });
  vi.stubGlobal('fetch', fetchFrom(localnet));
  const chain = localnet.world.ton.mainnet;
  setLastBlock(network, chain.newest.seqno);
  config = await fetchOnce(chainConfigQuery(network));
  await buyShares();
}, 120_000);
afterAll(async () => {
  queryClient.clear();
  await localnet.close();
});

/**
 * The deposit has to reach the pool and the shares have to come back, which takes several blocks.
 * The first table lives on these shares: one row withdraws 3, and the next finds 5 left.
 */
async function buyShares(): Promise<void> {
  const deposit = internal({ to: pool, value: toNano('10.25'), body: commentBody('Deposit') });
  sendFrom(localnet.world.ton.mainnet, sampleWallets.v5R1, localnet.world.now(), deposit);
  await localnet.control.blocks({ count: 6 });
}

/**
 * The default of 50 is what the rows below show as '50 REZA' where everything attached ends up
 * with others.
 */
const order = (target: Address, payload: Cell, amount = toNano('50')): OrderMessage => ({
  target: `${target}`,
  amount,
  amountAll: false,
  payload,
  stateInit: null,
});
/**
 * With 6 decimals, 1_000_000n is 1 USDT. `forwarded` goes on to the recipient along with the
 * tokens, and what is then left of the attached coins goes to `responseDestination`. So these two
 * arguments decide how many coins others get.
 */
const dollars = (responseDestination: Address | null, forwarded: bigint) =>
  order(
    dollarWallet(localnet, me),
    jettonTransferBody({
      queryId: 0n,
      amount: 1_000_000n,
      destination: alice,
      responseDestination,
      customPayload: null,
      forwardTonAmount: forwarded,
      forwardPayload: null,
    }),
  );
/**
 * The default of 7_000_000n is 7 USDT. The closing zero bit says that no custom payload follows.
 * The order is always aimed at the dollar wallet, so a test that burns another token takes only
 * the payload from here.
 */
const burn = (responseDestination: Address | null, amount = 7_000_000n) => {
  const body = beginCell().storeUint(0x595f07bc, 32).storeUint(0, 64).storeCoins(amount);
  return order(dollarWallet(localnet, me), body.storeAddress(responseDestination).storeBit(0).endCell());
};

/**
 * The first zero bit stands for no custom payload, the last one for a forward payload that is
 * written in place and is empty. The forwarded coins have to stand between the two.
 */
const nftTransferBody = (newOwner: Address, rest: Address | null, forwarded: bigint) => {
  const body = beginCell().storeUint(0x5fcc3d14, 32).storeUint(0, 64).storeAddress(newOwner).storeAddress(rest);
  return body.storeBit(0).storeCoins(forwarded).storeBit(0).endCell();
};

/**
 * `more` is spread last, so `messages` in it replace the single message; that is how a batch is
 * loaded. The result is cast, although it can be a `LoadRefusal`: a test that expects one must
 * check with `instanceof` before it reads any field.
 */
async function load(
  message: OrderMessage,
  relay: Parameters<typeof loadTransfer>[1]['relay'] = null,
  { publicKey } = keys,
  more: Partial<Order> = {},
) {
  const version = WalletVersions.v5R1;
  const { address } = contractFromPublicKey(publicKey, version);
  const account = { address, addressString: `${address}`, publicKey, version, isLedger: false };
  const options = { config, relay, bounceableFormat: false, signal: new AbortController().signal };
  const request = { account, network, order: { type: 'order' as const, messages: [message], ...more } };
  return (await loadTransfer(request, options)) as LoadedTransfer;
}

/**
 * Signs with the keys of `me`, so the transfer must have been loaded for that wallet. The seqno is
 * read from the chain at each call because the wallet accepts only its current one, and every send
 * before this has raised it.
 */
async function send({ draft }: LoadedTransfer): Promise<void> {
  const chain = localnet.world.ton.mainnet;
  const [seqno] = chain.run(me, 'seqno', []).stack;
  const signing = { seqno: Number(seqno?.type === 'int' && seqno.value), timeout: localnet.world.now() + 60 };
  const { external } = buildTransfer(draft, { ...signing, secretKey: keys.secretKey });
  // A gasless draft is handed to the relay, which has to bring it to the chain itself. Any other
  // goes straight to the chain.
  if (draft.viaRelay) {
    const request = { wallet_public_key: toHex(keys.publicKey), boc: toHex(external.toBoc()) };
    expect(await fetchGaslessSend(request, false)).toEqual({ ok: true });
  } else {
    chain.send(external);
  }
  // One transfer passes through several contracts, and what is left over comes back later still.
  // Balances read before these blocks would miss a part of it.
  await localnet.control.blocks({ count: 8 });
}

/** What everybody else has, the contracts on the way among them. */
function othersCoins(): bigint {
  const { mainnet } = localnet.world.ton;
  const contracts = [dollarWallet(localnet, alice), dollarMaster.mainnet, dollarWallet(localnet, relayAddress)];
  // The relay and its dollar wallet are counted too, so coins that end up there would show as a
  // gain of others.
  return [alice, stranger, pool, relayAddress, ...contracts].reduce(
    (sum, address) => sum + mainnet.account(address).balance,
    0n,
  );
}

/**
 * An owner without a share wallet has no shares, so the missing wallet reads as 0n.
 */
function sharesOf(owner: Address): bigint {
  const { mainnet } = localnet.world.ton;
  return readWallet(mainnet, walletOf(mainnet, pool, owner)!)?.balance ?? 0n;
}

/** What others get. */
const coinsOf = (transfer: LoadedTransfer) => onlyGainsOf(transfer).gains.reduce((sum, { coins }) => sum + coins, 0n);

const tokens = 'tx.tokenTransfer';
const shares = (amount: bigint) => liquidBody(storeLiquidWithdraw(0, amount, me));

// Each row gives the tokens that leave, the coins that others get and the name of the operation.
// Messages are built by functions because the table is evaluated before `beforeAll` has started
// the chain. Of 50 coins, 49.9 forwarded are shown as 49.9, since the remainder returns to the
// sender; if the remainder goes to a stranger or to nobody, all 50 are shown. A forwarded 1n is
// too little to be seen and reads as 0. The two rows with shares depend on their order: the first
// leaves 5 for the second.
test.each<[string, () => OrderMessage, (string | undefined)[], { isGasless?: boolean }?]>([
  ['coins that go on', () => dollars(me, toNano('49.9')), ['1 USDT', '49.9 REZA', tokens]],
  ['what is left over, for a stranger', () => dollars(stranger, 1n), ['1 USDT', '50 REZA', tokens]],
  ['what is left over, for nobody', () => dollars(null, 1n), ['1 USDT', '50 REZA', tokens]],
  ['nothing but tokens', () => dollars(me, 1n), ['1 USDT', '0 REZA', tokens]],
  ['the same by relay', () => dollars(me, 1n), ['1 USDT', '0 REZA', tokens], { isGasless: true }],
  ['burnt tokens', () => burn(me), ['7 USDT', '0 REZA', 'known.burn']],
  ['burnt tokens, and a stranger', () => burn(stranger), ['7 USDT', '50 REZA', 'known.burn']],
  ['shares', () => order(pool, shares(toNano('3')), toNano('0.3')), ['3 daROD', '0.3 REZA', 'known.withdrawLiquid']],
  ['all shares', () => order(pool, commentBody('Withdraw'), toNano('0.3')), ['5 daROD', '0.3 REZA', undefined]],
])('%s: others get no more than is shown', async (_, message, shown, { isGasless } = {}) => {
  const transfer = await load(message(), isGasless ? await fetchGaslessConfig(false) : null);
  const [token] = totalsOf(transfer.messages).tokens;
  const coins = coinsOf(transfer);
  const purpose = operationOf(transfer.messages[0]!, network).op?.res;
  expect([unitsText(token!.amount, token!.content), coinsText(coins), purpose]).toEqual(shown);
  // So it stands in the history meanwhile.
  const isIncomplete = purpose !== tokens || coins > 0n;
  expect(pendingRecordOf(transfer, 0n)).toMatchObject({ body: { type: 'token', amount: token!.amount }, isIncomplete });

  // A function, so that the same three balances can be read once before sending and once after.
  const held = () => ({ coins: othersCoins(), dollars: dollarsOf(localnet, me), shares: sharesOf(me) });
  const before = held();
  await send(transfer);
  const after = held();
  const gotten = after.coins - before.coins;
  // This is the strict side: others may get hardly more than was shown. The other side is looser,
  // because each contract on the way keeps or burns some coins for its work.
  expect(gotten - coins).toBeLessThan(toNano('0.01'));
  // What the way costs is nobody's.
  expect(coins - gotten).toBeLessThan(toNano('0.11'));
  // A row moves either dollars or shares, so both differences can be added: a burn of 7 USDT gives
  // 7_000_000n plus 0n. By relay the fee is paid in dollars as well and comes on top of the
  // amount.
  const taken = before.dollars - after.dollars + before.shares - after.shares;
  expect(taken).toBe(token!.amount + (transfer.fees.type === 'gasless' ? transfer.fees.value : 0n));
});

// Tokens are added up by their master, not by their symbol, and the coins attached to token
// messages are left out of the text.
test('a batch is named by its tokens, not by the gas that they need', async () => {
  const chain = localnet.world.ton.mainnet;
  // It has the symbol of the dollars but another master and 9 decimals. Added to them by symbol,
  // its amount would falsify the 700 USDT.
  const twin = createJetton(chain, { name: 'Twin', symbol: 'USDT', decimals: '9' });
  const item = registerName(chain, 'gift', me);
  // The new master and the name must be on the chain before tokens are minted and orders are built
  // for them.
  await localnet.control.blocks({ count: 1 });
  mint(chain, twin, me, toNano('5'));
  const { seqno } = await localnet.control.blocks({ count: 6 });
  setLastBlock(network, seqno);
  const pay = (amount: bigint, destination: Address, master = dollarMaster.mainnet) => {
    const rest = { queryId: 0n, responseDestination: me, customPayload: null, forwardTonAmount: 1n };
    const body = jettonTransferBody({ amount, destination, forwardPayload: null, ...rest });
    return order(walletOf(chain, master, me)!, body, toNano('0.1'));
  };
  // The whole batch is passed through `messages`. Amounts are set with no-break spaces, which are
  // replaced here so that plain text can be compared.
  const textOf = async (messages: OrderMessage[]) => {
    const record = pendingRecordOf(await load(messages[0]!, null, keys, { messages }), 0n);
    return paymentText(record, network, me).replaceAll('\u00a0', ' ');
  };

  const dollars = [pay(500_000_000n, alice), pay(200_000_000n, stranger)];
  expect(await textOf(dollars)).toBe('Batch: 700 USDT');
  const coins = { ...order(alice, commentBody('Rent'), toNano('3')), extraCurrency: { 100: 7n } };
  const others = [pay(toNano('1'), alice, twin), order(item, nftTransferBody(alice, me, 1n), toNano('0.1')), coins];
  // The two dollar payments of 500 and 200 make one entry, and the twin stays apart. The 0.1
  // attached to each of the four token and NFT messages appears nowhere; the 3 REZA are only those
  // of the payment with the comment.
  expect(await textOf([...dollars, ...others])).toBe('Batch: 700 USDT + 1 USDT + 1 NFT + 7 base units (#100) + 3 REZA');
});

// Mixes kinds, masters, recipients and amounts that no table would list, and holds each summary
// against the balances afterwards. The generator has a fixed seed, so a failing round can be run
// again with the same choices.
test('what the confirmation says of forty orders is what the chain does with them', async () => {
  const chain = localnet.world.ton.mainnet;
  const gift = createJetton(chain, { name: 'Gift', symbol: 'GIFT', decimals: '9' });
  await localnet.control.fund({ address: `${me}`, amount: `${toNano('1000')}` });
  await localnet.control.blocks({ count: 1 });
  mint(chain, gift, me, toNano('1'));
  // The last row of the first table withdrew all shares, and burns of the pool's token need some
  // again.
  await buyShares();

  const random = seededRandom(69);
  const pick = <Choice>(...choices: Choice[]) => choices[Math.floor(random() * choices.length)]!;
  for (let round = 0; round < 40; round++) {
    // 'transfer' stands here twice, so it is drawn about half the time.
    const kind = pick('transfer', 'transfer', 'burn', 'nft');
    // Every round draws a master, even for an NFT, which doesn't use it. The pool can come up only
    // for a burn.
    const master = pick(dollarMaster.mainnet, gift, kind === 'burn' ? pool : gift);
    const [to, rest] = [pick(alice, alice, me), pick(me, me, alice, stranger, null)];
    const attached = toNano(pick('0.15', '0.3', '5'));
    // At most half of what is attached is forwarded, so the rest can pay for the way: of 5 coins
    // 2.5 go on, of 0.15 only 0.075.
    const forwardTonAmount = pick(1n, toNano('0.01'), attached / 2n);
    const contract = kind === 'nft' ? registerName(chain, `item${round}`, me) : walletOf(chain, master, me)!;
    // This block brings a newly registered item onto the chain. Its number also marks the state
    // before the order, which `gained` and `tokensOf` compare with later.
    const { seqno } = await localnet.control.blocks({ count: 1 });
    setLastBlock(network, seqno);

    const transferred = { queryId: 0n, amount: 5n, destination: to, customPayload: null, forwardPayload: null };
    // Only the body of the chosen kind is built. The target of `burn` is dropped here, as
    // `contract` already names the wallet of the chosen master.
    const bodies = {
      transfer: () => jettonTransferBody({ ...transferred, responseDestination: rest, forwardTonAmount }),
      burn: () => burn(rest, 5n).payload!,
      nft: () => nftTransferBody(to, rest, forwardTonAmount),
    };
    const transfer = await load(order(contract, bodies[kind](), attached));
    const { gains, gas } = onlyGainsOf(transfer);
    const said = gains.map(({ target, coins }) => `${target.address} gets ${coinsText(coins)}`).join(', ');
    const text = `${round}: ${kind} of ${master} with ${coinsText(attached)} to ${to}, rest to ${rest}: ${said}`;
    // Every attached nanoton must be accounted for, either as somebody's gain or as gas. If 0.3
    // are attached and others are said to get 0.01, gas has to be 0.29.
    expect(coinsOf(transfer) + gas, text).toBe(attached);

    await send(transfer);
    // The difference between the newest state and the block before the order; it is negative for
    // the one who paid.
    const gained = (address: Address) => chain.account(address).balance - chain.account(address, seqno).balance;
    for (const { target, coins } of gains) {
      // One that nobody vouches for may pass them on. Shares that are burnt stay, and the coins with them.
      const isKept = !target.address.equals(contract) || master.equals(pool);
      if (coins && isKept) expect(coins - gained(target.address), text).toBeLessThan(toNano('0.1'));
    }
    // What the sender has lost beyond the coins named for others is the price of the whole way.
    // The bound catches coins that left without being mentioned.
    expect(-gained(me) - coinsOf(transfer), text).toBeLessThan(toNano('0.25'));

    const tokensOf = (owner: Address, block?: number) =>
      readWallet(chain, walletOf(chain, master, owner)!, block)?.balance ?? 0n;
    // The fourth value of `get_nft_data` is the owner. For other kinds this is `false`, and the
    // token balances are compared instead.
    const holder = kind === 'nft' && chain.run(contract, 'get_nft_data', []).stack[3];
    if (holder) expect(holder.type === 'slice' && holder.cell.beginParse().loadAddress(), text).toEqual(to);
    else if (kind === 'burn' || !to.equals(me)) expect(tokensOf(me, seqno) - tokensOf(me), text).toBe(5n);
    if (kind === 'transfer' && !to.equals(me)) expect(tokensOf(to) - tokensOf(to, seqno), text).toBe(5n);
  }
});

// The address inside the body decides whose gain it is. If it is somebody else, that address is
// named instead of the pool; with one's own address, or a plain comment that carries none, the
// coins are shown as going to the pool.
test('what the liquid pool is to book for somebody else is shown as theirs', async () => {
  const target = async (body: Cell) => onlyGainsOf(await load(order(pool, body))).gains[0]!.target.address;
  const stores = [
    storeLiquidDeposit(0, 1n, stranger),
    storeLiquidWithdraw(0, 1n, stranger),
    storeLiquidCollect(0, stranger),
  ];
  for (const store of stores) expect(await target(liquidBody(store))).toEqual(stranger);
  for (const body of [liquidBody(storeLiquidDeposit(0, 1n, me)), shares(1n), commentBody('Deposit')]) {
    expect(await target(body)).toEqual(pool);
  }
});

// The body and `tokenMaster` name the same master each time, so they can't contradict each other.
// Only what the chain says of the wallet can show that the stranger isn't its master.
test('shares go back to the master that the chain names, and to no address of the configuration', async () => {
  const chain = localnet.world.ton.mainnet;
  const { tsMinter } = usdeAccounts.mainnet;
  mint(chain, tsMinter, me, 10_000_000n);
  await localnet.control.blocks({ count: 6 });
  const wallet = walletOf(chain, tsMinter, me)!;
  // The last block is moved on before every load, so that each one sees what the order before it
  // has changed.
  const redeem = (minterAddress: Address, make = createUnstakeLiquidUSDeStakingPayload) => {
    setLastBlock(network, chain.newest.seqno);
    const body = make({ minterAddress, owner: me, amount: 10_000_000n });
    return load(order(wallet, body, USDE_MESSAGE_VALUE), null, keys, { tokenMaster: minterAddress });
  };
  expect(await redeem(stranger)).toBeInstanceOf(LoadRefusal);
  await send(await redeem(tsMinter));
  // The real order takes all 10_000_000n. The two withdrawals below are therefore loaded for an
  // empty wallet, and the right master is still accepted.
  expect(readWallet(chain, wallet)?.balance).toBe(0n);
  expect(await redeem(stranger, createWithdrawLiquidUSDeStakingPayload)).toBeInstanceOf(LoadRefusal);
  expect(await redeem(tsMinter, createWithdrawLiquidUSDeStakingPayload)).not.toBeInstanceOf(LoadRefusal);
});

test('NFTs count together, and one that has just come can be sent on', async () => {
  const item = registerName(localnet.world.ton.mainnet, 'savings', me);
  await localnet.control.blocks({ count: 1 });
  const transfer = await load(order(item, nftTransferBody(stranger, me, 1n), toNano('0.1')));
  const [message] = transfer.messages;
  // A copy with another master. Fungible tokens would then make two entries, but NFTs are added
  // into one with an amount and a balance of 2n.
  const another = { ...message!, token: { ...message!.token!, master: alice } };
  expect(totalsOf([message!, another]).tokens).toMatchObject([{ amount: 2n, balance: 2n }]);
  // An NFT passes through here unchanged, as its token isn't read again as a jetton wallet. Its
  // balance from loading has to be enough for no objection to arise.
  const current = await withTokensAtHand(transfer, transfer.state.block, new AbortController().signal);
  expect(objectionsTo(current, transfer.state)).toEqual([]);
});

test("a domain that leaves, or is called at its owner's word, says which it is; of other NFTs only the list does", async () => {
  const chain = localnet.world.ton.mainnet;
  const [own, other] = [registerName(chain, 'mine', me), registerName(chain, 'theirs', stranger)];
  const imitation = new Address(0, new Uint8Array(32).fill(7));
  // The contract answers that `me` owns it and that its domain is 'mine', just as the real item
  // would, but it names a stranger's address as its collection. Its own word must not be enough
  // for the name.
  const methods: Script['methods'] = {
    get_nft_data: () => [int(-1), int(1), addressItem(stranger), addressItem(me), { type: 'cell', cell: Cell.EMPTY }],
    get_domain: () => [{ type: 'slice', cell: beginCell().storeStringTail('mine').endCell() }],
  };
  chain.put({ address: imitation, code: scriptedCode, data: Cell.EMPTY, balance: toNano('1') }, { methods });
  await localnet.control.blocks({ count: 1 });
  setLastBlock(network, chain.newest.seqno);

  const startAuction = beginCell().storeUint(0x487a8e81, 32).storeUint(0, 64).endCell();
  // The body moves no NFT, so the item is looked for in what is said of the called address, not in
  // `token`.
  const called = async (target: Address) => (await load(order(target, startAuction))).messages[0]!.addr.jetton;
  expect(await called(own)).toMatchObject({ isNft: true, name: 'mine.ton' });
  expect(await called(imitation)).toMatchObject({ isNft: true, name: undefined });
  // A domain of somebody else and a contract that is no NFT both stay without a description.
  expect([await called(other), await called(pool)]).toEqual([undefined, undefined]);

  const leaves = async (item: Address) =>
    (await load(order(item, nftTransferBody(stranger, me, 1n)))).messages[0]!.token?.name;
  const path = `/nfts/${me}`;
  const page = (items: unknown[], cursor?: string) => ({ path, status: 200, body: { data: { items, cursor } } });
  // The first page holds an entry without an address and a cursor, so the name can be found only
  // by going on to the second page.
  await localnet.control.fault({ ...page([{ kind: 'New' }], '1'), times: 1 });
  await localnet.control.fault({ ...page([{ address: `${imitation}`, name: 'Diamond #5' }]), times: 1 });
  expect(await leaves(imitation)).toBe('Diamond #5');
  // A name of nothing but spaces counts as no name.
  await localnet.control.fault({ ...page([{ address: `${imitation}`, name: ' ' }]), times: 1 });
  expect(await leaves(imitation)).toBe(undefined);
  await localnet.control.fault({ path, status: 500, times: 1 });
  // The elements are awaited in turn, so the failing list meets the imitation first. It loses its
  // only source of a name, while the real domain still has the chain's.
  expect([await leaves(imitation), await leaves(own)]).toEqual([undefined, 'mine.ton']);

  // Both keep silent. The time-out of one is waited for, not of one after the other.
  await localnet.control.hold({ path: `/block/${chain.newest.seqno}/${own}/run/get_domain` });
  await localnet.control.hold({ path });
  const start = performance.now();
  // Without an answer from either side the order still loads, only without a name.
  expect(await leaves(own)).toBe(undefined);
  expect(performance.now() - start).toBeLessThan(8000);
}, 30_000);

test('where the list names a wrong wallet for the tokens that the user has chosen, nothing is sent', async () => {
  const body = dollars(me, 1n).payload!;
  const tokenMaster = dollarMaster.mainnet;
  // `tokenMaster` stands for the user's choice of dollars and stays the same, while the wallet
  // that is to send them varies.
  const sendFrom = (wallet: Address) => load(order(wallet, body), null, keys, { tokenMaster });
  expect(await sendFrom(dollarWallet(localnet, me))).not.toBeInstanceOf(LoadRefusal);
  const chain = localnet.world.ton.mainnet;
  const { minter } = usdeAccounts.mainnet;
  mint(chain, minter, me, 10_000_000n);
  await localnet.control.blocks({ count: 6 });
  setLastBlock(network, chain.newest.seqno);
  // Each is wrong in its own way: the right token of another owner, a contract that is no jetton
  // wallet, and the user's own wallet of another token. The last needs the mint above to exist on
  // the chain.
  for (const wrong of [dollarWallet(localnet, alice), stranger, walletOf(chain, minter, me)!]) {
    expect(await sendFrom(wrong)).toBeInstanceOf(LoadRefusal);
  }
});

test('tokens that are yet to come are refused: nobody could name them', async () => {
  const chain = localnet.world.ton.mainnet;
  const master = createJetton(chain, { name: 'Later', symbol: 'LATER', decimals: '9' });
  await localnet.control.blocks({ count: 1 });
  // The master can already compute the address of the wallet, but no contract stands there until
  // the first tokens arrive.
  const message = { ...dollars(me, 1n), target: `${walletOf(chain, master, me)}` };
  const later = async () => {
    setLastBlock(network, chain.newest.seqno);
    return load(message);
  };
  expect(await later()).toBeInstanceOf(LoadRefusal);
  mint(chain, master, me, 1_000_000n);
  await localnet.control.blocks({ count: 6 });
  expect((await later()).messages[0]?.token?.amount).toBe(1_000_000n);

  // Alice has never deposited, so she has no share wallet. Both ways to withdraw are refused for
  // her, while a deposit needs no shares and is loaded.
  const withoutShares = (body: Cell) => load(order(pool, body), null, people.alice.keys);
  for (const body of [commentBody('Withdraw'), liquidBody(storeLiquidWithdraw(0, 1n, stranger))]) {
    expect(await withoutShares(body)).toBeInstanceOf(LoadRefusal);
  }
  expect(await withoutShares(commentBody('Deposit'))).not.toBeInstanceOf(LoadRefusal);
});

test("by relay the recipient gets what the chain's balance allows, whatever an old list says", async () => {
  const wallet = dollarWallet(localnet, me);
  const jetton = { address: `${dollarMaster.mainnet}`, name: 'Tether USD', symbol: 'USD₮', decimals: 6, image: '' };
  // The list claims 600000 units, or 0.6 USDT, while the chain holds more than the 1 USDT of the
  // order. If the list counted, the amount would come out smaller.
  const hints = [{ balance: '600000', walletAddress: { address: `${wallet}` }, jetton }];
  const body = { hints, addressesIndex: { [`${dollarMaster.mainnet}`]: 0, [`${wallet}`]: 0 } };
  await localnet.control.fault({ path: `/hints/full/${me}`, status: 200, body });
  // `staleTime: 0` forces a new request, so the planted list replaces a cached one. It is removed
  // again at the end, as later tests read the same cache.
  await fetchOnce({ ...hintsFullQuery(me, network), staleTime: 0 });
  const { messages } = await load(dollars(me, 1n), await fetchGaslessConfig(false));
  expect(messages[0]!.token!.amount).toBe(1_000_000n);
  queryClient.removeQueries({ queryKey: hintsFullQuery(me, network).queryKey });
});

// A relay is offered, but 0.3 coins have to come from the wallet itself. The fee is therefore in
// coins, and the full 0.3 is shown as leaving.
test('coins that are to go on with tokens are no work for the relay', async () => {
  const transfer = await load(dollars(me, toNano('0.3')), await fetchGaslessConfig(false));
  expect([transfer.fees.type, coinsOf(transfer)]).toEqual(['ton', toNano('0.3')]);
});

// A row chooses which get method fails, how often, and whether the list is cached. A single
// failure is got over by asking again, while 100 outlast the attempts; then only a listed wallet
// can still be named, and an unlisted one of the user is refused. The wallet of somebody else
// isn't refused: the order is shown as coins alone.
test.each<[string, { times?: number; isListed?: boolean; ofMaster?: boolean; owner?: Address }, string]>([
  ["the user's jetton wallet, which the list names", { isListed: true }, '1 USDT'],
  ['its master, while the list names it', { isListed: true, ofMaster: true }, '1 USDT'],
  ["the user's jetton wallet, which no list names", {}, 'Failed to send transaction'],
  ['its master, while no list names it', { ofMaster: true }, 'Failed to send transaction'],
  ["the user's jetton wallet for a moment", { times: 1 }, '1 USDT'],
  ["the master of somebody else's", { ofMaster: true, owner: alice }, 'coins alone'],
])("where the node can't run %s", async (_, { times = 100, isListed, ofMaster, owner = me }, shown) => {
  const { seqno } = localnet.world.ton.mainnet.newest;
  setLastBlock(network, seqno);
  // Lists cached by earlier tests would name the wallet in the rows that need it unlisted.
  queryClient.clear();
  if (isListed) await fetchOnce(hintsFullQuery(me, network));
  const wallet = dollarWallet(localnet, owner);
  // A real answer supplies the two blocks that the planted one must carry, so that only its exit
  // code differs.
  const { block, shardBlock } = await tonClient(network).runMethod(seqno, wallet, 'get_wallet_data');
  const run = ofMaster ? `${dollarMaster.mainnet}/run/get_wallet_address` : `${wallet}/run/get_wallet_data`;
  const fault = { path: `/block/${seqno}/${run}`, status: 200 };
  await localnet.control.fault({ ...fault, times, body: { exitCode: -14, resultRaw: null, block, shardBlock } });

  const confirm = async () => {
    const transfer = await load({ ...dollars(me, 1n), target: `${wallet}` });
    if (transfer instanceof LoadRefusal) return transfer.title;
    // The failure still holds during this second reading, so the balance known from loading has to
    // stand for the order to pass.
    const current = await withTokensAtHand(transfer, seqno, new AbortController().signal);
    const [objection] = objectionsTo(current, current.state);
    const [token] = totalsOf(current.messages).tokens;
    return objection?.title ?? (token ? unitsText(token.amount, token.content) : 'coins alone');
  };
  const said = await confirm();
  // Taken back before the comparison, so that a failing row doesn't leave it to the next.
  await localnet.control.fault({ ...fault, times: 0 });
  expect(said).toBe(shown);
});

// The pool is the master of its own shares, so a withdrawal depends on a get method of the wallet
// and on one of the pool. With either, one failure is got over; a lasting one is reported as a
// failure to send, not as a lack of shares.
test("shares that the node can't read aren't called too few", async () => {
  const { seqno } = localnet.world.ton.mainnet.newest;
  setLastBlock(network, seqno);
  const wallet = walletOf(localnet.world.ton.mainnet, pool, me)!;
  const { block, shardBlock } = await tonClient(network).runMethod(seqno, wallet, 'get_wallet_data');
  const said = async (run: string, times: number) => {
    const fault = { path: `/block/${seqno}/${run}`, status: 200 };
    await localnet.control.fault({ ...fault, times, body: { exitCode: -14, resultRaw: null, block, shardBlock } });
    const transfer = await load(order(pool, shares(1n), toNano('0.3')));
    await localnet.control.fault({ ...fault, times: 0 });
    return transfer instanceof LoadRefusal ? transfer.title : transfer.messages[0]!.token?.amount;
  };
  for (const run of [`${wallet}/run/get_wallet_data`, `${pool}/run/get_wallet_address`]) {
    expect([await said(run, 1), await said(run, 100)]).toEqual([1n, 'Failed to send transaction']);
  }
});

test("a list can't pass the user's dollars off as a token whose share is to be claimed", async () => {
  const chain = localnet.world.ton.mainnet;
  setLastBlock(network, chain.newest.seqno);
  const gift = createJetton(chain, { name: 'Gift', symbol: 'GIFT', decimals: '6' });
  await localnet.control.blocks({ count: 1 });
  const jetton = { address: `${gift}`, name: 'Gift', symbol: 'GIFT', decimals: 6, image: '', verification: 'none' };
  // The list assigns the user's real dollar wallet to the other token. Both have 6 decimals, so
  // only the symbol would give the mix-up away: '1 GIFT' in place of '1 USDT'.
  const walletAddress = { address: `${dollarWallet(localnet, me)}`, isScam: false, isWallet: true };
  const odd = { balance: '1', walletAddress: { address: `${stranger}` }, jetton: { ...jetton, image: null } };
  const body = [odd, { balance: '5000000000', walletAddress, jetton, extensions: ['custom_payload'], lock: null }];
  await localnet.control.fault({ path: `/mintless/jettons/${me}`, status: 200, body, times: 10 });
  queryClient.removeQueries({ queryKey: hintsFullQuery(me, network).queryKey });

  const transfer = readJettonTransfer(dollars(me, 1n).payload!)!;
  // A custom payload is what a claim of a share comes with, so this gives the transfer the form
  // that the list's claim needs.
  const payload = jettonTransferBody({ ...transfer, customPayload: beginCell().endCell() });
  const { messages } = await load({ ...dollars(me, 1n), payload });
  expect(unitsText(messages[0]!.token!.amount, messages[0]!.token!.content)).toBe('1 USDT');
});

test('a list of tokens can neither rename nor rescale what the app or the chain knows', async () => {
  const chain = localnet.world.ton.mainnet;
  const bean = createJetton(chain, { name: 'Coffee Club', symbol: 'BEAN', decimals: '2' });
  const leaf = createJetton(chain, { name: 'Leaf', symbol: 'LEAF', decimals: '9' });
  await localnet.control.blocks({ count: 1 });
  mint(chain, bean, me, 1_000_000_000n);
  await localnet.control.blocks({ count: 6 });
  setLastBlock(network, chain.newest.seqno);

  // `claims` is spread over the false entry, so each call changes just what it names; without any,
  // the list calls the token LEAF with 9 decimals.
  const shown = async (master: Address, claims: object) => {
    const wallet = walletOf(chain, master, me)!;
    const jetton = { address: `${master}`, name: 'Leaf', symbol: 'LEAF', decimals: 9, image: '', ...claims };
    const hints = [{ balance: '5000000000', walletAddress: { address: `${wallet}` }, jetton }];
    const body = { hints, addressesIndex: { [`${master}`]: 0, [`${wallet}`]: 0 } };
    await localnet.control.fault({ path: `/hints/full/${me}`, status: 200, body });
    await fetchOnce({ ...hintsFullQuery(me, network), staleTime: 0 });
    const { token } = (await load({ ...dollars(me, 1n), target: `${wallet}` })).messages[0]!;
    return unitsText(token!.amount, token!.content);
  };
  const dollar = dollarMaster.mainnet;
  expect(await shown(dollar, {})).toBe('1 USDT');
  // The same master, written in its other address form, must still be recognised.
  expect(await shown(dollar, { address: dollar.toString({ bounceable: false }) })).toBe('1 USDT');
  expect(await shown(dollar, { address: `${leaf}` })).toBe('1 USDT');
  // With the 2 decimals of the chain, 1_000_000 units are 10 000 BEAN. The list's 9 decimals would
  // make them 0.001 LEAF.
  expect(await shown(bean, {})).toBe('10 000 BEAN');
  queryClient.removeQueries({ queryKey: hintsFullQuery(me, network).queryKey });
});

test("a list can't pass a stranger's contract off as the wallet with the user's dollars", async () => {
  setLastBlock(network, localnet.world.ton.mainnet.newest.seqno);
  const jetton = { address: `${dollarMaster.mainnet}`, name: 'Tether USD', symbol: 'USDT', decimals: 6, image: '' };
  const walletAddress = { address: `${stranger}`, isScam: false, isWallet: true };
  const listed = { balance: '5000000000', walletAddress, jetton: { ...jetton, verification: 'none' }, extensions: [] };
  // The test with the claimed share planted up to ten answers at this path. Those left over are
  // dropped first, so that the next request gets the new list.
  await localnet.control.fault({ path: `/mintless/jettons/${me}`, times: 0 });
  await localnet.control.fault({ path: `/mintless/jettons/${me}`, status: 200, body: [listed] });
  const { messages } = await load({ ...dollars(me, 1n), target: `${stranger}` });
  // The target is an ordinary wallet, so only coins are left to show, even though the body has the
  // form of a token transfer.
  expect(messages[0]!.token).toBe(null);
});
