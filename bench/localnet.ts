/*
 * Measures how many transactions a second the local chain takes through its HTTP endpoint, and how
 * much memory the process holds afterwards. All messages are signed and serialized before the
 * clock starts, so only sending and making blocks is timed. The chain runs in this same process,
 * so its memory is part of the figure.
 */
import { Address } from '@/ton/address';
import { beginCell } from '@/ton/cell/Builder';
import { TonClient4 } from '@/ton/client/TonClient4';
import { keyPairFromSeed } from '@/ton/keys/sign';
import { external, internal, storeMessage } from '@/ton/tlb/message';
import { WalletContractV4 } from '@/ton/wallets/classic';
import { startLocalnet } from '../localnet/start';

const TRANSACTIONS = 10_000;
/** Each wallet sends one message for each block, which then arrives: two transactions. */
const WALLETS = 250;

/**
 * One key serves all wallets; their different ids give them different addresses.
 */
const { publicKey, secretKey } = keyPairFromSeed(new Uint8Array(32).fill(7));
const wallets = Array.from({ length: WALLETS }, (_, id) => new WalletContractV4(0, publicKey, id));
const receiver = new Address(0, new Uint8Array(32).fill(1));

const started = performance.now();
const localnet = await startLocalnet({ port: 0, pace: 0 });
console.log(`Start                 ${Math.round(performance.now() - started)} ms`);

for (const { address } of wallets) await localnet.control.fund({ address: address.toString(), amount: '10000000000' });
await localnet.control.blocks();

/**
 * 10,000 / 250 / 2 makes 20 rounds.
 */
const rounds = TRANSACTIONS / WALLETS / 2;
const message = internal({ to: receiver, value: 1n, bounce: false });
const bags = Array.from({ length: rounds }, (_, seqno) =>
  wallets.map((wallet) => {
    // Everything is signed ahead, so a message must stay valid until its round comes.
    const timeout = localnet.world.now() + 3600;
    const body = wallet.createTransfer({ seqno, secretKey, timeout, messages: [message] });
    // A wallet has no code on the chain until its first message brings it.
    const init = seqno === 0 ? wallet.init : undefined;
    const request = external({ to: wallet.address, init, body });
    return beginCell().storeWritable(storeMessage(request)).endCell().toBoc();
  }),
);

const client = new TonClient4({ endpoint: localnet.urls.mainnet });
const sent = performance.now();
for (const round of bags) {
  for (const bag of round) await client.sendMessage(bag);
  // A wallet accepts only its next seqno, so each round must be in a block before the following
  // one is sent.
  await localnet.control.blocks({ count: 1 });
}
await localnet.control.blocks();
const seconds = (performance.now() - sent) / 1000;
console.log(`Through /send         ${Math.round(TRANSACTIONS / seconds)} transactions a second`);
console.log(`Memory after ${TRANSACTIONS}   ${Math.round(process.memoryUsage().rss / 2 ** 20)} MB`);
await localnet.close();
