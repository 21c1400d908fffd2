import { type Query, QueryObserver, queryOptions } from '@tanstack/react-query';
import { z } from 'zod';
import { after } from '@/core/calls/after';
import { realClock } from '@/core/calls/backoff';
import { errorText, logger } from '@/core/log';
import { type Network, networkName, solanaNetworkName } from '@/core/network';
import { postToService } from '@/core/service/serviceApi';
import { rootStore } from '@/core/stores/rootStore';
import { Address } from '@/ton/address';
import { toHex } from '@/ton/bytes';
import { chainNow } from '../blocks/chainClock';
import { invalidateSolanaAccount, jointHistoriesOf } from '../blocks/watchSolanaAccount';
import { addressKey } from '../cache/addressKey';
import { entriesOf } from '../cache/pagedQuery';
import { about, queries } from '../cache/queries';
import { queryClient } from '../cache/queryClient';
import { tonClient } from '../chain/clients';
import type { PendingRecord, PendingSolanaTransaction, PendingTransaction } from '../transfers/pendingRecords';
import { pendingSolanaTransactionsState, pendingTransactionsState } from '../transfers/pendingTransfers';
import { type FeedEntry, type JettonEntry, solanaOf, storedOf } from './feeds';
import { expectReturn, readRefused, sentTokensAtom, settleReturn } from './sentTokens';
import { isReadable, type SolanaEntry } from './solanaFeeds';
import type { SolanaTransaction, StoredTransaction } from './transactionRecords';
import { fitsTransfer, standsFor } from './unified';

const REFRESH_MS = 5000;
/** Where only past records are left, histories are read at each so-many-th time. */
const REFRESHES_FOR_PAST = 6;
/** A record that the history has taken over stays this long, so that "Sent" can be read. */
const REMOVAL_MS = 2000;
/** So long a record that has ended counts as news. One that came to nothing does so from when the user has read it. */
const NEWS_MS = 15_000;
/** Some entries never come. */
const LONGEST_WAIT_MS = 86_400_000;
/** By then, tokens that were refused are back: each way to the next contract can take some blocks. */
const RETURN_MS = 30_000;
const LONGEST_PAUSE_MS = 3_600_000;
/** So many of the newest entries may be a pending transfer. */
const WINDOW = 32;
/** A sequence number that is further ahead says nothing of a record. */
const SEQNO_GAP = 1000;

/** Something that goes on while it is wanted: starts it, and gives its end. */
type Task = () => () => void;
/** By a name that stays for as long as the task is the same. */
type Tasks = Map<string, Task>;

const later =
  (ms: number, work: () => void): Task =>
  () =>
    after(ms, work);

/** What the stores of open transfers are told. */
interface Transfers {
  /** The history has the entry of this record, or will never get it. */
  setListed(id: string): void;
}
interface TonTransfers extends Transfers {
  lookNow(address: Address, network: Network): void;
}

/**
 * Sees the pending records of all wallets to their end, for as long as this root lives. Gives the end of watching.
 *
 * It sets no status: neither an entry of the history nor the status service proves that money left. On TON both have
 * `lookNow` look at the chain, which the stores of open transfers ask by themselves otherwise.
 */
export function watchPending(ton: TonTransfers, solana: Transfers): () => void {
  const store = rootStore();
  const tonLists = () => store.get(pendingTransactionsState.forHistory.allAtom);
  const solanaLists = () => store.get(pendingSolanaTransactionsState.forHistory.allAtom);
  const running = new Map<string, () => void>();

  const readHistories: Task = () => {
    let refreshes = 0;
    const timer = setInterval(() => {
      const isForPast = ++refreshes % REFRESHES_FOR_PAST === 0;
      const isDue = ({ records }: { records: PendingRecord[] }) => isForPast || records.some(({ isPast }) => !isPast);
      const inUse = new Set([
        ...tonLists()
          .filter(isDue)
          .flatMap(({ wallet, network }) => historiesInUse(addressKey(wallet, network))),
        ...solanaLists()
          .filter(isDue)
          .flatMap(({ wallet, network }) => solanaHistoriesInUse(wallet, network)),
      ]);
      for (const query of inUse) if (query.state.fetchStatus === 'idle') query.fetch().catch(() => {});
    }, REFRESH_MS);
    return () => clearInterval(timer);
  };

  function review(): void {
    const tasks: Tasks = new Map();
    for (const [owner, sent] of Object.entries(store.get(sentTokensAtom))) {
      for (const { lt, refused } of sent) if (!refused) tasks.set(`${owner} ${lt} tokens`, seeReturn(owner, lt));
    }
    for (const { wallet, network, records } of tonLists()) {
      for (const record of records) addTonTasks(tasks, record, addressKey(wallet, network), network, ton);
    }
    for (const { wallet, network, records } of solanaLists()) {
      for (const record of records) addSolanaTasks(tasks, record, wallet, network, solana);
    }
    if (tonLists().length + solanaLists().length > 0) tasks.set('read', readHistories);
    run(tasks);
  }

  function run(tasks: Tasks): void {
    for (const [name, end] of running) {
      if (tasks.has(name)) continue;
      running.delete(name);
      end();
    }
    for (const [name, start] of tasks) if (!running.has(name)) running.set(name, start());
  }

  const subscriptions = [
    store.sub(pendingTransactionsState.forHistory.allAtom, review),
    store.sub(pendingSolanaTransactionsState.forHistory.allAtom, review),
    store.sub(sentTokensAtom, review),
    queryClient.getQueryCache().subscribe((event) => {
      const isNews = event.type === 'updated' ? event.action.type === 'success' : event.type === 'observerRemoved';
      if (running.size > 0 && isNews && isHistory(event.query)) review();
    }),
  ];
  review();
  return () => {
    for (const end of subscriptions) end();
    run(new Map());
  };
}

function ownerOfHistory({ queryKey }: Query): string | undefined {
  const { chain, owner } = about(queryKey);
  return chain === 'history' ? owner : undefined;
}

const isHistory = (query: Query) => !!ownerOfHistory(query) || query.queryKey[0] === 'solana';

const inUse = (queryKey?: readonly unknown[]) => queryClient.getQueryCache().findAll({ queryKey, type: 'active' });
const historiesInUse = (owner: string) => inUse().filter((query) => ownerOfHistory(query) === owner);

/** The address's own, the joint one, and those of the tokens that are wanted. */
function solanaHistoriesInUse(address: string, network: Network, isWanted = (_mint: unknown) => true): Query[] {
  const { transactions } = queries.solanaAccount(address, solanaNetworkName(network));
  const own = inUse(transactions).filter(({ queryKey }) => {
    const mint = queryKey[transactions.length];
    return mint === undefined || isWanted(mint);
  });
  return [...own, ...jointHistoriesOf(address).filter((query) => query.isActive())];
}

const loaded = <Entry>({ state }: Query) => entriesOf<Entry>(state.data as never);
const transactionsIn = (history: Query): StoredTransaction[] => loaded<FeedEntry>(history).flatMap(storedOf);
const solanaTransactionsIn = (history: Query): SolanaTransaction[] =>
  history.queryKey[0] === 'solana'
    ? loaded<SolanaEntry>(history).filter(isReadable)
    : loaded<FeedEntry>(history).flatMap(solanaOf);

/** The wallet's own request with the record's number or a later one; where numbers don't tell, one made since. */
function suggests({ parsed, time, outMessagesCount }: StoredTransaction, record: PendingTransaction): boolean {
  if (parsed.seqno && parsed.seqno - record.seqno <= SEQNO_GAP) return parsed.seqno >= record.seqno;
  // A gasless transfer comes in from the relay, and sends the payment and its fee.
  return (parsed.kind === 'out' || outMessagesCount > 1) && time >= record.time;
}

/**
 * What has ended leaves home once it is no news any more. What has landed, or may have, stays in the history until that has the
 * entry, though no longer than a day. Gives what removes the record earlier.
 */
function addEnd<Entry extends PendingRecord & { id: string; time: number }>(
  tasks: Tasks,
  name: string,
  { id, time, status, isUnread, isUnclear, isPast }: Entry,
  change: (update: (records: Entry[]) => Entry[]) => void,
  { setListed }: Transfers,
): () => void {
  const remove = () => {
    change((records) => records.filter((record) => record.id !== id));
    setListed(id);
  };
  const leaveHome = () =>
    change((records) => records.map((record) => (record.id === id ? { ...record, isPast: true } : record)));
  if (isPast) {
    tasks.set(`${name} past`, later(Math.max(0, time * 1000 + LONGEST_WAIT_MS - chainNow()), remove));
  } else if (status !== 'pending' && !isUnread) {
    tasks.set(name, later(NEWS_MS, status === 'sent' || isUnclear ? leaveHome : remove));
  }
  return remove;
}

function addTonTasks(tasks: Tasks, record: PendingTransaction, owner: string, network: Network, ton: TonTransfers) {
  const hash = toHex(record.hash);
  const name = `${owner} ${hash} ${record.status}`;
  const histories = historiesInUse(owner);
  const ofAccount = histories.filter(({ queryKey }) => queryKey[0] === 'transactions');
  const remove = addEnd(tasks, name, record, (update) => pendingTransactionsState.set(owner, network, update), ton);

  if (record.status !== 'sent') {
    const look = () => ton.lookNow(Address.parse(owner), network);
    tasks.set(`${name} status`, () => whenProcessed(hash, network, look));
    for (const history of ofAccount) {
      const found = transactionsIn(history).find((entry, position) => position < WINDOW && suggests(entry, record));
      if (found) tasks.set(`${name} ${found.lt}`, later(0, look));
    }
    return;
  }

  const { lt, body } = record;
  const expect = () => expectReturn(owner, `${lt}`);
  if (lt !== undefined && (body?.type === 'token' || body?.type === 'batch'))
    tasks.set(`${name} tokens`, later(0, expect));

  // Each list that shows the record has to have its entry, or the transfer would be missing there for a while. A token's list
  // may never get one.
  const master = body?.type === 'token' && !record.isPast && addressKey(body.jetton.master, network);
  const ofJetton = master ? inUse(queries.jettons.address(owner).transactions(master)) : [];
  const isTakenOver =
    ofAccount.length > 0 &&
    ofAccount.every((history) => transactionsIn(history).some((entry) => standsFor(record, entry))) &&
    ofJetton.every((history) => loaded<JettonEntry>(history).some(({ data }) => data && fitsTransfer(record, data)));
  if (isTakenOver) tasks.set(`${name} taken over`, later(REMOVAL_MS, remove));
}

/** Sees whether tokens came back, when they have had the time. */
const seeReturn =
  (owner: string, lt: string): Task =>
  () => {
    const leaving = new AbortController();
    void look(owner, lt, leaving.signal);
    return () => leaving.abort();
  };

/** Once it has an answer, it's done. Until then it asks less and less. */
async function look(owner: string, lt: string, signal: AbortSignal): Promise<void> {
  const { address, isTestOnly: isTestnet } = Address.parseFriendly(owner);
  for (let pause = RETURN_MS; ; pause = Math.min(2 * pause, LONGEST_PAUSE_MS)) {
    await realClock.wait(pause, signal);
    if (signal.aborted) return;
    try {
      const refused = await readRefused(tonClient({ isTestnet }), address, lt);
      if (!signal.aborted) settleReturn(owner, lt, refused);
      return;
    } catch (error) {
      logger('returned').warn(errorText(error));
    }
  }
}

function addSolanaTasks(
  tasks: Tasks,
  record: PendingSolanaTransaction,
  owner: string,
  network: Network,
  solana: Transfers,
) {
  const { id, status } = record;
  const name = `${owner} ${id} ${status}`;
  const remove = addEnd(
    tasks,
    name,
    record,
    (update) => pendingSolanaTransactionsState.set(owner, network, update),
    solana,
  );
  if (status === 'pending') return;

  tasks.set(
    `${name} landed`,
    later(0, () => invalidateSolanaAccount(owner, network)),
  );
  // Each list that shows the record has to have its entry.
  const mint = record.type === 'tx' ? record.tx.token?.mint : undefined;
  const ofAccount = solanaHistoriesInUse(owner, network, () => false);
  const ofToken = solanaHistoriesInUse(owner, network, (token) => token === mint);
  const isTakenOver =
    ofAccount.length > 0 &&
    ofToken.every((history) => solanaTransactionsIn(history).some(({ signature }) => signature === id));
  if (isTakenOver) tasks.set(`${name} taken over`, later(REMOVAL_MS, remove));
}

const statusSchema = z.object({ found: z.boolean(), inProgress: z.boolean().optional() }).nullable();

/** What the service knows of an external message. `hash` in hex. */
const transactionStatusQuery = (hash: string, network: Network) =>
  queryOptions({
    queryKey: queries.transactionStatus(hash, networkName(network)),
    queryFn: () => postToService(`/ton/transactions/status/${networkName(network)}`, { txHash: hash }, statusSchema),
    refetchInterval: 6000,
    staleTime: 3000,
    gcTime: 60_000,
  });

function whenProcessed(hash: string, network: Network, work: () => void): () => void {
  const observer = new QueryObserver(queryClient, {
    ...transactionStatusQuery(hash, network),
    notifyOnChangeProps: ['data'],
  });
  return observer.subscribe(({ data }) => {
    if (data?.found && !data.inProgress) work();
  });
}
