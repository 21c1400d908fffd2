import { type IncomingMessage, request } from 'node:http';
import { text } from 'node:stream/consumers';
import { setImmediate as turn } from 'node:timers/promises';
import { sha256 } from '@noble/hashes/sha2.js';
import { settings } from '@/core/settings';
import { renewRootStore } from '@/core/stores/rootStore';
import { sharedStoragePersistence } from '@/core/stores/storage';
import { createOpenTransfers } from '@/sync/transfers/createOpenTransfers';
import { fetchGaslessSend } from '@/sync/transfers/gaslessRelay';
import type { Address } from '@/ton/address';
import { utf8 } from '@/ton/bytes';
import { TonClient4 } from '@/ton/client/TonClient4';
import { keyPairFromSeed } from '@/ton/keys/sign';
import type { PostingClock, StreamBlock } from '@/ton/postTransfer';
import { loadTransaction, type Transaction } from '@/ton/tlb/transaction';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import type { WalletVersions } from '@/ton/wallets/versions';
import type { Person } from '../../localnet/people';
import { startLocalnet } from '../../localnet/start';
import { seededRandom } from './seededRandom';

const START = 1_800_000_000_000;
const BLOCK_MS = 1000;
/** Of simulated time, for one `run`. */
const PATIENCE_MS = 3 * 3_600_000;

export const mainnet = { isTestnet: false };

export function personOf(name: string, version: WalletVersions): Person {
  const keys = keyPairFromSeed(sha256(utf8.encode(name)));
  return { keys, wallet: contractFromPublicKey(keys.publicKey, version) };
}

/** Node's `fetch` waits for a real timer whenever it reuses a connection, which adds up over thousands of looks. */
export async function fetchAtOnce(url: string, { method, headers, body, signal }: RequestInit): Promise<Response> {
  const options = { method, headers: headers as Record<string, string>, signal: signal ?? undefined };
  const answer = await new Promise<IncomingMessage>((resolve, reject) => {
    request(url, options, resolve).on('error', reject).end(body);
  });
  return new Response(await text(answer), { status: answer.statusCode });
}

/**
 * The app's posting against an empty local network, in Node and over HTTP. Time passes only inside `run`, and only while
 * no request is under way; each second brings a block.
 */
export async function openPaymentRig(random: () => number = seededRandom(1)) {
  let time = START;
  let timers: { at: number; fire(): void }[] = [];
  const clock: PostingClock = {
    now: () => time,
    random,
    wait: (milliseconds, signal) =>
      new Promise((resolve) => {
        const fire = () => {
          timers = timers.filter((other) => other !== timer);
          signal?.removeEventListener('abort', fire);
          resolve();
        };
        const timer = { at: time + milliseconds, fire };
        timers.push(timer);
        signal?.addEventListener('abort', fire);
      }),
  };

  const underWay = new Set<Promise<unknown>>();
  function tracked<Value>(request: Promise<Value>): Promise<Value> {
    const done: Promise<unknown> = request.catch(() => {}).then(() => underWay.delete(done));
    underWay.add(done);
    return request;
  }

  const localnet = await startLocalnet({ port: 0, pace: 0, seeded: false, now: () => Math.floor(time / 1000) });
  const chain = localnet.world.ton.mainnet;
  const { SERVICE_URL } = settings;
  Object.assign(settings, { SERVICE_URL: localnet.urls.service });
  const client = new TonClient4({
    endpoint: localnet.urls.mainnet,
    httpAdapter: (url, init) => tracked(fetchAtOnce(url, init)),
  });

  let streamBlock: StreamBlock | undefined;
  let nextBlock = time + BLOCK_MS;
  const store = sharedStoragePersistence;
  store.clearAll();
  const startApp = () => {
    renewRootStore();
    streamBlock = undefined;
    return createOpenTransfers({
      store,
      clock,
      client: () => client,
      newestBlock: () => streamBlock,
      sendToRelay: (body, isTestnet) => tracked(fetchGaslessSend(body, isTestnet)),
    });
  };

  const rig = {
    localnet,
    control: localnet.control,
    chain,
    client,
    clock,
    store,
    tracked,
    openTransfers: startApp(),
    isStalled: false,
    isStreamSilent: false,

    /** The process ends, and begins again with what is stored. */
    restart(): void {
      rig.openTransfers.stop();
      rig.openTransfers = startApp();
      rig.openTransfers.resume();
    },

    /** Lets time pass until the work is done. */
    async run<Value>(work: Promise<Value>): Promise<Value> {
      let isDone = false;
      const noteDone = () => {
        isDone = true;
      };
      work.then(noteDone, noteDone);
      for (const limit = time + PATIENCE_MS; ; step()) {
        await turn();
        while (underWay.size > 0) {
          await Promise.all(underWay);
          await turn();
        }
        if (isDone) return work;
        if (time > limit) throw new Error('The work never ends');
      }
    },

    pass: (seconds: number) => rig.run(clock.wait(seconds * 1000)),

    /** Every transaction of an account, newest first, from the ledger itself. */
    historyOf(address: Address): Transaction[] {
      const { last } = chain.account(address);
      const cells = last ? chain.transactions(address, last.lt, last.hash, Number.MAX_SAFE_INTEGER) : [];
      return cells.map((cell) => loadTransaction(cell.beginParse()));
    },

    async close(): Promise<void> {
      rig.openTransfers.stop();
      store.clearAll();
      Object.assign(settings, { SERVICE_URL });
      await localnet.close();
    },
  };

  function step(): void {
    const [timer] = timers.sort((a, b) => a.at - b.at);
    if (timer && timer.at < nextBlock) {
      time = timer.at;
      timer.fire();
      return;
    }
    time = nextBlock;
    nextBlock += BLOCK_MS;
    if (rig.isStalled) return;
    const block = chain.makeBlock();
    if (!rig.isStreamSilent) streamBlock = { seqno: block.seqno, lastUtime: block.time };
  }

  return rig;
}

export type PaymentRig = Awaited<ReturnType<typeof openPaymentRig>>;
