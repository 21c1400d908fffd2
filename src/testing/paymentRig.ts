import { sha256 } from '@noble/hashes/sha2.js';
import { settings } from '@/core/settings';
import { renewRootStore } from '@/core/stores/rootStore';
import { sharedStoragePersistence } from '@/core/stores/storage';
import { clients } from '@/sync/chain/clients';
import { repeatReads } from '@/sync/chain/repeatReads';
import { createOpenTransfers } from '@/sync/transfers/createOpenTransfers';
import { fetchGaslessSend } from '@/sync/transfers/gaslessRelay';
import type { Address } from '@/ton/address';
import { utf8 } from '@/ton/bytes';
import { TonClient4 } from '@/ton/client/TonClient4';
import { keyPairFromSeed } from '@/ton/keys/sign';
import type { StreamBlock } from '@/ton/postTransfer';
import { loadTransaction, type Transaction } from '@/ton/tlb/transaction';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import type { WalletVersions } from '@/ton/wallets/versions';
import type { Person } from '../../localnet/people';
import { startLocalnet } from '../../localnet/start';
import { createLiar } from './liar';
import { seededRandom } from './seededRandom';
import { simulatedProcess } from './simulatedProcess';
import { simulatedTime } from './simulatedTime';

const BLOCK_MS = 1000;

export const mainnet = { isTestnet: false };

export function personOf(name: string, version: WalletVersions): Person {
  const keys = keyPairFromSeed(sha256(utf8.encode(name)));
  return { keys, wallet: contractFromPublicKey(keys.publicKey, version) };
}

/** The app's posting against an empty local network, all in one process. Each second of simulated time brings a block. */
export async function openPaymentRig(random: () => number = seededRandom(1)) {
  const { clock, tracked, run, pass } = simulatedTime(random, BLOCK_MS, passBlock);
  const localnet = await startLocalnet({ port: 0, pace: 0, seeded: false, now: () => Math.floor(clock.now() / 1000) });
  const chain = localnet.world.ton.mainnet;
  const { SERVICE_URL } = settings;
  const { fetch } = globalThis;
  const appClients = { ...clients.ton };
  Object.assign(settings, { SERVICE_URL: localnet.urls.service });
  Object.assign(globalThis, { fetch: localnet.fetch });

  const liar = createLiar({
    random,
    ask: localnet.fetch,
    own: localnet.urls.mainnet,
    other: localnet.urls.testnet,
    otherBlock: () => localnet.world.ton.testnet.newest.seqno,
  });
  /** What one of TON's servers says. */
  const askServer = async (url: string, init: RequestInit) => {
    const { lies } = rig;
    if (lies === 0 || !url.includes(rig.wrongAbout) || random() >= lies) {
      const answer = await fetchAt(url, init);
      if (answer.ok) liar.hear(url, await answer.clone().text());
      return answer;
    }
    // What is posted to it gets lost, or not.
    const truth = init.method === 'POST' && random() < 0.5 ? '{"status":1}' : await (await fetchAt(url, init)).text();
    return new Response(await liar.lie(url, init, truth));
  };
  const fetchAt = async (url: string, init: RequestInit) => {
    const { seconds, blocks } = rig.wrongClocks;
    const { oldAnswers } = rig;
    const [, asked] = /\/block\/(\d+)\/EQ/.exec(url) ?? [];
    // Whoever has made up a block answers by the newest one.
    const isMadeUp = Number(asked) > chain.newest.seqno + blocks / 2;
    const isOld = !!asked && oldAnswers.share > 0 && url.includes(rig.wrongAbout) && random() < oldAnswers.share;
    const block = (isMadeUp ? chain.newest.seqno : Number(asked)) - (isOld ? oldAnswers.blocks : 0);
    const answer = await localnet.fetch(isMadeUp || isOld ? url.replace(asked!, `${Math.max(1, block)}`) : url, init);
    if (!url.endsWith('/block/latest') || !answer.ok || random() >= rig.wrongClocks.share) return answer;
    const { last, now, ...latest } = await answer.json();
    return Response.json({ ...latest, last: { ...last, seqno: last.seqno + blocks }, now: now + seconds });
  };

  let streamBlock: StreamBlock | undefined;
  const store = sharedStoragePersistence;
  store.clearAll();
  const startApp = () => {
    renewRootStore();
    streamBlock = undefined;
    const phoneClock = { ...clock, now: () => clock.now() + rig.clockError };
    const process = simulatedProcess(phoneClock, () => --rig.stepsToEnd === 0);
    const ask = (url: string, init: RequestInit) => process.call(() => tracked(askServer(url, init)));
    const httpAdapter = repeatReads(ask, process.clock.wait);
    const client = new TonClient4({
      endpoint: localnet.urls.mainnet,
      httpAdapter,
      knownBlock: () => streamBlock?.seqno,
    });
    Object.assign(clients.ton, { mainnet: client, testnet: client });
    const openTransfers = createOpenTransfers({
      store: process.store,
      clock: process.clock,
      client: () => client,
      newestBlock: () => streamBlock,
      sendToRelay: (body, isTestnet) => process.call(() => tracked(fetchGaslessSend(body, isTestnet))),
      rememberPaid: (addresses) => rig.paid.push(...addresses),
    });
    return { ...process, client, openTransfers };
  };

  const rig = {
    localnet,
    control: localnet.control,
    chain,
    clock,
    store,
    tracked,
    /** The run of the app that is under way. */
    app: undefined as never as ReturnType<typeof startApp>,
    get openTransfers() {
      return rig.app.openTransfers;
    },
    get client() {
      return rig.app.client;
    },
    /** Whom the app has been told to remember. */
    paid: [] as string[],
    isStalled: false,
    isStreamSilent: false,
    /** Seconds by which the stream's blocks are ahead of their time. */
    streamLead: 0,
    /** Of TON's servers this share has clocks that are wrong by so much, and names blocks that are so far ahead. */
    wrongClocks: { share: 0, seconds: 0, blocks: 0 },
    /** Of the answers about accounts this share is so many blocks old, whatever block was asked for. */
    oldAnswers: { share: 0, blocks: 0 },
    /** This share of all answers is wrong, and has the status of a right one. */
    lies: 0,
    /** Only answers about this address are old or wrong; all if empty. */
    wrongAbout: '',
    /** Milliseconds by which the phone's clock is wrong. */
    clockError: 0,
    /** The process ends by itself at the so many-th beginning or end of a request or a write. */
    stepsToEnd: 0,

    /** The process ends, and begins again with what is stored. */
    restart(): void {
      rig.app.end();
      rig.app = startApp();
      rig.openTransfers.resume();
    },

    run,
    pass,

    /** Every transaction of an account, newest first, from the ledger itself. */
    historyOf(address: Address): Transaction[] {
      const { last } = chain.account(address);
      const cells = last ? chain.transactions(address, last.lt, last.hash, Number.MAX_SAFE_INTEGER) : [];
      return cells.map((cell) => loadTransaction(cell.beginParse()));
    },

    async close(): Promise<void> {
      rig.app.end();
      store.clearAll();
      Object.assign(settings, { SERVICE_URL });
      Object.assign(globalThis, { fetch });
      Object.assign(clients.ton, appClients);
      await localnet.close();
    },
  };

  function passBlock(): void {
    if (rig.isStalled) return;
    const block = chain.makeBlock();
    if (rig.isStreamSilent) return;
    // The app drops a block whose number doesn't follow before it gets here. The time is left to lie about.
    const lie = rig.lies > 0 && random() < rig.lies ? liar.wrongBy() : 0;
    streamBlock = { seqno: block.seqno, lastUtime: block.time + rig.streamLead + lie };
  }

  rig.app = startApp();
  return rig;
}

export type PaymentRig = Awaited<ReturnType<typeof openPaymentRig>>;
