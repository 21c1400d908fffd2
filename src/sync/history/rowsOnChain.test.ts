/*
 * Sends real messages on a local chain and compares the history rows that come of them with what
 * the chain did. Each case sends one message, lets the blocks run, asks the service for the
 * wallet's transactions and for its token transfers, and merges both into rows written as short
 * text. A result holds the rows of the common list, then an empty string, then those of the
 * token's list. The cases share one chain and one wallet, so balances and history left by one are
 * there for the next.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import { expect, test } from 'vitest';
import { fromBnWithDecimals } from '@/core/money/amounts';
import { Address } from '@/ton/address';
import { toBase64, utf8 } from '@/ton/bytes';
import { beginCell } from '@/ton/cell/Builder';
import type { Cell } from '@/ton/cell/Cell';
import { TonClient4 } from '@/ton/client/TonClient4';
import { fromNano, toNano } from '@/ton/coins';
import { jettonTransferBody } from '@/ton/contracts/jettonTransfer';
import { keyPairFromSeed } from '@/ton/keys/sign';
import { internal } from '@/ton/tlb/message';
import { WalletContractV4 } from '@/ton/wallets/classic';
import { type Person, people, sendFrom } from '../../../localnet/people';
import { startLocalnet } from '../../../localnet/start';
import { contractCode } from '../../../localnet/ton/codes';
import { dollarMaster } from '../../../localnet/ton/genesis';
import { walletOf } from '../../../localnet/ton/jettons';
import { getLiquidStakingAddress } from '../parties/knownPools';
import type { FeedEntry, JettonEntry } from './feeds';
import { extraCurrencyFromTransaction } from './formatTransactions';
import { mergeAccountFeed, mergeJettonFeed } from './mergeFeeds';
import type { FormatContext } from './prepareMessages';
import { readRefused } from './sentTokens';
import { jettonTransferSchema, storedTransactionSchema } from './transactionRecords';

const { alice } = people;
/**
 * A seed takes 32 bytes, which is what SHA-256 gives. The text is fixed, so the wallet has the
 * same address in each run.
 */
const keys = keyPairFromSeed(sha256(utf8.encode('rows')));
const me: Person = { keys, wallet: WalletContractV4.create({ workchain: 0, publicKey: keys.publicKey }) };
const [own, friend] = [me.wallet.address, alice.wallet.address];
/** Its jetton wallet refuses all tokens. */
const locked = new Address(0, sha256(utf8.encode('locked')));
const pool = getLiquidStakingAddress(false);
const dollars = dollarMaster.mainnet;
const MILLION = 1_000_000n;

/**
 * The dollars have six decimals here, so 3n * MILLION is shown as "3 USDT" in the common list.
 * What is left of the gas goes to the own wallet even when the friend sends the order.
 */
const transfer = (destination: Address, forwardTonAmount = 1n): Cell =>
  jettonTransferBody({
    queryId: 0n,
    amount: 3n * MILLION,
    destination,
    responseDestination: own,
    customPayload: null,
    forwardTonAmount,
    forwardPayload: null,
  });
/**
 * Names 1000 USDT (1000n * MILLION units), yet the row expected for it shows just the nanoton sent
 * along: an amount in a body doesn't count unless the message really orders tokens to move.
 */
const notice = beginCell()
  .storeUint(0x7362d09c, 32)
  .storeUint(0, 64)
  .storeCoins(1000n * MILLION)
  .storeAddress(friend)
  .storeBit(0)
  .endCell();

const held = (master: Address, symbol: string, decimals: number) => ({
  master: { address: `${master}`, name: symbol, symbol, decimals },
  isScam: false,
  isVerified: true,
});

test('a row says what the ledger does, in the common list and in that of the token', async () => {
  const localnet = await startLocalnet({ port: 0, pace: 0 });
  try {
    const { control, world, urls } = localnet;
    const chain = world.ton.mainnet;
    const client = new TonClient4({ endpoint: urls.mainnet });
    const [purse, friendsPurse, lockedPurse] = [own, friend, locked].map((one) => walletOf(chain, dollars, one)!);
    const data = beginCell().endCell();
    // With the code of an NFT item at the address of its jetton wallet, tokens sent to `locked`
    // find a contract that can't take them in, and they bounce.
    chain.put({ address: lockedPurse!, code: contractCode('nftItem'), data, balance: toNano('1') });
    await control.fund({ address: `${own}`, amount: `${toNano('100')}` });
    await control.fund({ address: `${friend}`, currency: 100, amount: '5' });
    // Enough for the friend's two payments of 3 dollars. The own wallet is funded with coins
    // alone, and gets its tokens from those payments.
    await control.fund({ address: `${friend}`, jetton: `${dollars}`, amount: `${100n * MILLION}` });
    await control.blocks();

    const names = new Map(
      Object.entries({ me: own, friend, locked, pool, purse }).map(([name, one]) => [`${one}`, name]),
    );
    const ask = async (path: string, body: object) =>
      (await localnet.fetch(urls.service + path, { method: 'POST', body: JSON.stringify(body) })).json();

    /** The newest first, with those of the token behind a line. */
    async function rowsAfter(who: Person, message: Parameters<typeof internal>[0]): Promise<string[]> {
      // Has to be read before sending. The history grows from case to case, and only rows from
      // blocks after this one belong to the present case.
      const since = chain.newest.seqno;
      const isNew = (lt: string) => chain.blockOf(BigInt(lt)).seqno > since;
      sendFrom(chain, who, world.now(), internal(message));
      await control.blocks();

      // Read once the blocks have run, so that the page starts at the wallet's newest transaction.
      const { lt, hash } = chain.account(own).last!;
      const page = await ask(`/transactions/v2/${own}`, { cursor: { ton: { lt: `${lt}`, hash: toBase64(hash) } } });
      const entries = page.data.map((one: { data: unknown }) => {
        const entry = storedTransactionSchema.parse(one.data);
        return { type: 'ton', lt: entry.lt, hash: entry.hash, data: entry };
      }) as FeedEntry[];
      const list = await ask('/jettons/wallet/transactions', {
        master: `${dollars}`,
        address: `${own}`,
        isTestnet: false,
        limit: 20,
      });
      const transfers = list.map((one: unknown) => ({ data: jettonTransferSchema.parse(one) })) as JettonEntry[];
      // `readRefused` is asked about the wallet's newest transaction, which is the payment itself
      // only if nothing reached the wallet after it. That holds for refused tokens, whose return
      // the wallet isn't told of. For a transaction that ordered no tokens the answer is an empty
      // list.
      const context: FormatContext = {
        owner: `${own}`,
        network: { isTestnet: false },
        jettons: { [`${purse}`]: held(dollars, 'USDT', 6), [`${pool}`]: held(pool, 'daROD', 9) },
        relay: null,
        sentTokens: [{ lt: `${lt}`, refused: await readRefused(client, own, `${lt}`) }],
      };

      const rows = mergeAccountFeed(entries, context, { ton: [], solana: [], young: [] }, () => false);
      const ofToken = mergeJettonFeed(transfers, context, { records: [], young: [] }, () => false);
      // The empty string is there even if a list has no rows: ['friend: failed', ''] means one row
      // in the common list and none in the token's.
      return [
        ...rows.flatMap((row) => {
          if (row.type !== 'blockchain' || row.network !== 'ton' || !isNew(row.data.lt)) return [];
          // What the gas has left over.
          if (!row.data.isOutgoing && row.data.counterparty === `${purse}`) return [];
          const { status, isOutgoing, item, symbolText, jettonDecimals = 9, coins, counterparty } = row.data;
          const sign = isOutgoing ? '-' : '+';
          const amount = `${sign}${fromBnWithDecimals(item.amount, jettonDecimals)}${symbolText}`;
          // Stands outside the choice between "failed" and an amount, so the bare "friend: failed"
          // of the first case also shows that no currency is claimed for a refused payment.
          const carried = Object.keys(extraCurrencyFromTransaction(row.data) ?? {}).map((id) => ` and currency ${id}`);
          const beside = coins ? ` and ${sign}${fromNano(coins)} REZA` : '';
          return `${names.get(counterparty)}: ${status === 'failed' ? 'failed' : amount + beside}${carried.join('')}`;
        }),
        '',
        ...ofToken.flatMap(({ data, status }) => {
          if (!('source' in data) || !isNew(data.transaction_lt)) return [];
          // In a payment to oneself the destination is the own wallet both ways, and only
          // `isWayOut` tells them apart: "me: +3000000" and "me: -3000000". Amounts in this list
          // stay in the token's smallest units.
          const isIn = data.destination === `${own}` && !data.isWayOut;
          const party = names.get(isIn ? data.source : data.destination);
          return `${party}: ${status === 'failed' ? 'failed' : `${isIn ? '+' : '-'}${data.amount}`}`;
        }),
      ];
    }
    const pay = (body: Cell | null, value: string, to = purse!) => rowsAfter(me, { to, value: toNano(value), body });
    // 11 coins cover the larger forward of 10 and leave the rest for gas. The order goes to the
    // friend's jetton wallet, not to the own one.
    const friendPays = (forward: string) =>
      rowsAfter(alice, { to: friendsPurse!, value: toNano('11'), body: transfer(own, toNano(forward)) });

    // The properties are evaluated from top to bottom, and the order matters. The first two cases
    // need a wallet that has never sent anything. The friend's payments bring in 3 USDT each, and
    // the order without gas spends none, so 6 are there when the wallet pays itself and then the
    // locked one.
    expect({
      'a new wallet refuses coins': await rowsAfter(alice, {
        to: own,
        value: toNano('0.1'),
        extracurrency: { 100: 2n },
      }),
      'but not its first tokens': await friendPays('0.05'),
      'an order that names tokens and takes none': await pay(notice, '0.000000001'),
      'an order without gas': await pay(transfer(friend), '0.003'),
      'tokens and coins': await friendPays('10'),
      'to oneself': await pay(transfer(own), '0.1'),
      'a pool asked for tokens that it has not': await pay(transfer(friend), '1', pool),
      'tokens that their recipient refuses': await pay(transfer(locked), '0.1'),
    }).toEqual({
      'a new wallet refuses coins': ['friend: failed', ''],
      'but not its first tokens': ['friend: +3 USDT', '', 'friend: +3000000'],
      'an order that names tokens and takes none': ['purse: -0.000000001 REZA', ''],
      'an order without gas': ['friend: failed', '', 'friend: failed'],
      'tokens and coins': ['friend: +3 USDT and +10 REZA', '', 'friend: +3000000'],
      'to oneself': ['me: +3 USDT', 'me: -3 USDT', '', 'me: +3000000', 'me: -3000000'],
      'a pool asked for tokens that it has not': ['pool: +1 REZA', 'pool: -1 REZA', ''],
      'tokens that their recipient refuses': ['locked: failed', '', 'locked: failed'],
    });
  } finally {
    // Runs after a failed expectation too, or the servers would outlive the test.
    await localnet.close();
  }
}, 120_000);
