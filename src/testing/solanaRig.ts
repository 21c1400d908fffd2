import type { Address } from '@solana/kit';
import { renewRootStore, rootStore } from '@/core/stores/rootStore';
import { sharedStoragePersistence } from '@/core/stores/storage';
import {
  createOpenSolanaTransfers,
  type OpenSolanaTransfers,
} from '@/screens/transfer/solana/data/createOpenSolanaTransfers';
import type { ShownOrder, Signer } from '@/screens/transfer/solana/data/signAndSend';
import { createSolanaRpc } from '@/solana/rpc';
import { pendingSolanaTransactionsState } from '@/sync/transfers/pendingTransfers';
import { minting, type Payer, payerNamed, solTransfer, treasury } from '../../localnet/solana/payers';
import { solanaChain } from '../../localnet/solana/SolanaChain';
import { mints, readTokenAccount, tokenAccountOf } from '../../localnet/solana/tokens';
import { startLocalnet } from '../../localnet/start';
import { mainnet } from './paymentRig';
import { type Process, simulatedProcess } from './simulatedProcess';
import { simulatedTime } from './simulatedTime';

export const SOL = 1_000_000_000n;
const SLOT_MS = 400;

export const PROVIDER = '/solana-rpc/provider/mainnet/';
export const PUBLIC = '/solana-rpc/public/mainnet/';

export const usdc = { mint: mints.usdc, symbol: 'USDC', decimals: 6 };

export const orderOf = (target: string, amount: bigint, rest?: Partial<ShownOrder>): ShownOrder => ({
  type: 'solana',
  target,
  amount,
  token: null,
  comment: null,
  ...rest,
});

/** What hangs since a process has ended must not time out, by the real clock, and leave a record in the next one. */
const NEVER_MS = 2 ** 31 - 1;

/** Over all test files of a process, so that nobody is met twice. */
let people = 0;

/** The app's Solana payments against an empty local network, all in one process. Simulated time brings the slots. */
export async function openSolanaRig(random: () => number = () => 0.5) {
  const localnet = await startLocalnet({ port: 0, pace: 0, seeded: false });
  const chain = solanaChain(localnet.world);
  const time = simulatedTime(random, SLOT_MS, () => chain.passSlots());
  // Test files that ran before in the same process may have left something.
  sharedStoragePersistence.clearAll();

  const clientAt = (path: string, timeout?: number, process?: Process) =>
    createSolanaRpc(`${localnet.urls.service}${path}?api-key=key`, {
      timeout,
      async httpAdapter(url, init) {
        const { method, params } = JSON.parse(String(init.body));
        const ask = async (): Promise<Response> => {
          rig.calls.push(`${path === PROVIDER ? 'provider' : 'public'} ${method}`);
          await rig.beforeCall?.(path, method, params);
          const answer = (at = path): Promise<Response> => time.tracked(localnet.fetch(url.replace(path, at), init));
          return rig.answer ? rig.answer(path, method, answer) : answer();
        };
        return process ? process.call(ask) : ask();
      },
    });

  function startApp(): Process & { transfers: OpenSolanaTransfers } {
    const process = simulatedProcess(time.clock, () => --rig.stepsToEnd === 0);
    const clients = {
      client: clientAt(PROVIDER, NEVER_MS, process),
      publicClient: clientAt(PUBLIC, NEVER_MS, process),
    };
    renewRootStore();
    const rememberPaid = (addresses: readonly string[]) => rig.paid.push(...addresses);
    return {
      ...process,
      transfers: createOpenSolanaTransfers({
        ...process,
        newestBlock: () => undefined,
        clients: () => clients,
        rememberPaid,
      }),
    };
  }

  const rig = {
    ...time,
    control: localnet.control,
    chain,
    store: sharedStoragePersistence,
    clientAt,
    nodes: { client: clientAt(PROVIDER), publicClient: clientAt(PUBLIC), clock: time.clock },
    /** The run of the app that is under way. */
    app: undefined as never as ReturnType<typeof startApp>,
    /** The process ends by itself at the so many-th beginning or end of a request or a write. */
    stepsToEnd: 0,
    get transfers(): OpenSolanaTransfers {
      return rig.app.transfers;
    },
    /** Whom the app has been told to remember. */
    paid: [] as string[],
    /** Endpoint and method of each. */
    calls: [] as string[],
    beforeCall: undefined as ((path: string, method: string, params: string[]) => unknown) | undefined,

    /** Answers in a node's place. */
    answer: undefined as
      | ((path: string, method: string, ask: (path?: string) => Promise<Response>) => Promise<Response>)
      | undefined,

    /** Somebody new, with so many lamports and base units of USDC. */
    person(lamports = 0n, tokens = 0n): Payer {
      const person = payerNamed(`person ${people++}`);
      if (lamports) chain.act(treasury, solTransfer(treasury.address, person.address, lamports));
      if (tokens) chain.act(treasury, ...minting(person.address, mints.usdc, tokens));
      return person;
    },
    signer: ({ keys }: Payer): Signer => ({
      keyPair: keys,
      network: mainnet,
      transfers: rig.transfers,
      agreedRent: SOL,
    }),
    usdcOf: (owner: Address) => readTokenAccount(chain.machine, tokenAccountOf(owner, mints.usdc))?.amount,
    recordsOf: ({ address }: Payer) => pendingSolanaTransactionsState.get(address, mainnet),

    /** The history has every entry by now. */
    listAll(): void {
      const lists = rootStore().get(pendingSolanaTransactionsState.forHistory.allAtom);
      for (const { id } of lists.flatMap(({ records }) => records)) rig.transfers.setListed(id);
    },

    /** The process ends, and begins again with what is stored. */
    restart(): void {
      rig.app.end();
      rig.app = startApp();
      rig.transfers.resume();
    },

    /** Takes away all faults, and forgets the calls. */
    async calm(): Promise<void> {
      rig.beforeCall = undefined;
      rig.calls = [];
      for (const path of [PROVIDER, PUBLIC]) await rig.control.fault({ path, times: 0 });
    },

    async close(): Promise<void> {
      rig.app.end();
      sharedStoragePersistence.clearAll();
      renewRootStore();
      await localnet.close();
    },
  };
  rig.app = startApp();
  return rig;
}

export type SolanaRig = Awaited<ReturnType<typeof openSolanaRig>>;
