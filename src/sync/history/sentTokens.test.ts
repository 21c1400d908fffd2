/*
 * Checks that `readRefused` finds the tokens that came back from a large batch, and that it raises
 * when the chain is read at a block from before the payment. The batch has one recipient who
 * refuses tokens, one order with too little gas and forty ordinary orders. Later payments then
 * bury it in the wallet's history.
 */
import { expect, test } from 'vitest';
import { transferOf } from '@/testing/madeUpHistory';
import { Address } from '@/ton/address';
import { beginCell } from '@/ton/cell/Builder';
import { TonClient4 } from '@/ton/client/TonClient4';
import { toNano } from '@/ton/coins';
import { internal } from '@/ton/tlb/message';
import { loadTransaction } from '@/ton/tlb/transaction';
import { people, sampleWallets, sendFrom } from '../../../localnet/people';
import { startLocalnet } from '../../../localnet/start';
import { contractCode } from '../../../localnet/ton/codes';
import { dollarMaster } from '../../../localnet/ton/genesis';
import { walletOf } from '../../../localnet/ton/jettons';
import { readRefused } from './sentTokens';

const { alice } = people;
const { v5R1: me } = sampleWallets;
const own = me.wallet.address;
/** Its jetton wallet refuses all tokens. */
const locked = new Address(0, new Uint8Array(32).fill(7));

test('what came back is found among many payments and after many others, and never denied too early', async () => {
  const { control, world, urls, close } = await startLocalnet({ port: 0, pace: 0 });
  try {
    const chain = world.ton.mainnet;
    const [purse, lockedPurse] = [own, locked].map((one) => walletOf(chain, dollarMaster.mainnet, one)!);
    chain.put({
      address: lockedPurse!,
      code: contractCode('nftItem'),
      data: beginCell().endCell(),
      balance: toNano('1'),
    });
    await control.fund({ address: `${own}`, amount: `${toNano('100')}` });
    await control.blocks();
    // Kept for the end of the test, where a server that hasn't seen the payment yet is imitated
    // with it.
    const before = chain.newest.seqno;

    const pay = (to: Address, gas = '0.1') => internal({ to: purse!, value: toNano(gas), body: transferOf(1n, to) });
    // Together with the two that fail these make 42 messages in one transaction, more than the
    // four that a v4 wallet can send at once.
    const friends = Array.from({ length: 40 }, () => pay(alice.wallet.address));
    // Of the second the owner's own jetton wallet sends nothing.
    sendFrom(chain, me, world.now(), pay(locked), pay(alice.wallet.address, '0.01'), ...friends);
    await control.blocks();
    // A block for each puts at least thirty newer transactions on top of the batch.
    for (let count = 0; count < 30; count++) {
      sendFrom(chain, alice, world.now(), internal({ to: own, value: toNano('0.1') }));
      chain.makeBlock();
    }
    await control.blocks();
    const { lt, hash } = chain.account(own).last!;
    const history = chain.transactions(own, lt, hash, 100).map((cell) => loadTransaction(cell.beginParse()));
    // The batch is the one transaction here with several outgoing messages.
    const sentLt = `${history.find(({ outMessages }) => outMessages.length > 1)!.lt}`;

    const client = new TonClient4({ endpoint: urls.mainnet });
    // The jetton wallet's transactions are read from the newest, so message 1 comes before message
    // 0. An array has to match in length too: none of the forty may be reported.
    expect(await readRefused(client, own, sentLt)).toMatchObject([{ index: 1 }, { index: 0 }]);
    // Changes the client for good, so it comes last. An empty list would mean that nothing came
    // back, and `settleReturn` would drop the record, hence the demand for an error.
    client.getNewestBlock = async () => ({ seqno: before, now: world.now() });
    await expect(readRefused(client, own, sentLt)).rejects.toThrow();
  } finally {
    await close();
  }
}, 60_000);
