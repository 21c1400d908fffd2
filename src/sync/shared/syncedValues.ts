import { type QueryClient, queryOptions } from '@tanstack/react-query';
import { accountOnNetwork } from '@/core/appState/accountOnNetwork';
import type { WalletAccount } from '@/core/appState/appState';
import type { LeavingWallet } from '@/core/appState/leavingWallet';
import { type BackoffClock, backoff, type Retry, realClock } from '@/core/calls/backoff';
import { captureError, errorText } from '@/core/log';
import { LostUtilityKeyError } from '@/core/secrets/utilityKey';
import type { KeyValueStore } from '@/core/stores/storage';
import { fromBase64, toBase64 } from '@/ton/bytes';
import { isRefusal } from '@/ton/client/http';
import { queries } from '../cache/queries';
import { AutomergeValue, type Edit } from './AutomergeValue';
import { readValue, type ValueOwner, writeValue } from './storedValue';
import { type DocumentText, UnsentEdits } from './UnsentEdits';
import { deleteWaitingEdit, getWaitingEdit, getWaitingEdits, setWaitingEdit, type ValueId } from './waitingEdits';

interface NamedDocument<T extends object> extends ValueId {
  /** How the document begins. Absent when an edit of an earlier run is sent: only screens know it. */
  initialise?: Edit<T>;
}

export interface SyncedValue<T extends object> extends ValueOwner, NamedDocument<T> {
  publicKey: Uint8Array;
}

interface Device {
  store: KeyValueStore;
  cache: QueryClient;
  retry?: Retry;
  clock?: BackoffClock;
}

/** The device has kept an edit, and the service doesn't have it yet. After any other error the edit is lost. */
export class EditWaitsError extends Error {}

/** In milliseconds. */
const LONGEST_PAUSE = 5000;

/**
 * The values that a wallet's devices share, on one of these devices. The cache holds the newest document that it knows,
 * in Base64. Whatever comes from the service is merged into that one, never put in its place.
 */
export function createSyncedValues({ store, cache, retry = backoff, clock = realClock }: Device) {
  // Opening a large document takes a while, so every screen shares the one that stands for the cached text.
  const opened = new Map<string, { text: string | null; document: AutomergeValue<object> }>();
  const sending = new Map<string, Promise<void>>();
  const retrying = new Set<string>();
  const unsent = new Map<string, unknown>();

  const unsentOf = <T extends object>(value: NamedDocument<T>) => unsent.get(idOf(value)) as UnsentEdits<T> | undefined;

  const cachedText = ({ address, name }: ValueId) =>
    cache.getQueryData<string | null>(queries.cloud(address, name)) ?? null;

  const setCachedText = ({ address, name }: ValueId, text: string) =>
    cache.setQueryData(queries.cloud(address, name), text);

  function share<T extends object>(value: NamedDocument<T>, text: string | null, document: AutomergeValue<T>): void {
    // Without its beginning, a document may lack members that screens rely on.
    if (value.initialise) opened.set(idOf(value), { text, document });
  }

  /** The document of a cached text, by default of the newest. */
  function documentOf<T extends object>(value: NamedDocument<T>, text = cachedText(value)): AutomergeValue<T> {
    const known = opened.get(idOf(value));
    if (known?.text === text) return known.document as AutomergeValue<T>;

    // After a start the cache may be older than the last edit, and the document than a member that it begins with today.
    const document = assemble(value, [text, getWaitingEdit(store, value)?.document]);
    share(value, text, document);
    return document;
  }

  /** Merges a text of the service into the document in hand, and gives the text that has both. */
  function merge<T extends object>(value: SyncedValue<T>, text: string | null): string {
    const ours = documentOf(value);
    const document = open<T>(text) ?? ours;
    if (text && document !== ours) {
      const wanted = getWaitingEdit(store, value) && unsentOf(value)?.redoOn(document, text, ours);
      document.apply(ours);
      if (wanted) document.become(wanted);
    }
    const merged = toBase64(document.save());
    share(value, merged, document);
    return merged;
  }

  const query = <T extends object>(value: SyncedValue<T>) =>
    queryOptions({
      queryKey: queries.cloud(value.address, value.name),
      queryFn: async (): Promise<string | null> => {
        const text = textOf((await readValue(value)).value);
        const known = cachedText(value);
        return text === null || text === known ? known : merge(value, text);
      },
      // Whenever its wallet is selected: another device may have changed it, or the phrase's other wallet on this one.
      staleTime: 0,
      refetchOnMount: 'always',
      refetchOnWindowFocus: 'always',
      // The user may open the wallet any moment, which renews its key.
      retry: (_failures, error) => error instanceof LostUtilityKeyError || !isRefusal(error),
    });

  async function carry<T extends object>(value: SyncedValue<T>): Promise<void> {
    try {
      let current = await readValue(value);
      for (let round = 1; ; round++) {
        const edit = getWaitingEdit(store, value);
        // Its wallet has left the device meanwhile.
        if (!edit) return;

        const text = merge(value, textOf(current.value));
        setCachedText(value, text);
        unsentOf(value)?.writing(text);
        const answer = await writeValue(value, fromBase64(text), current.seq);
        current = answer.current;
        if (answer.updated && getWaitingEdit(store, value)?.document === edit.document) {
          deleteWaitingEdit(store, value);
          unsent.delete(idOf(value));
          return;
        }
        if (!answer.updated && round >= 3) await clock.wait(Math.round(clock.random() * LONGEST_PAUSE));
      }
    } catch (error) {
      if (isFinal(error)) captureError(error, 'cloud:send');
      throw error;
    } finally {
      sending.delete(idOf(value));
    }
  }

  /** Takes what waits to the service, and what comes to wait meanwhile. */
  function send<T extends object>(value: SyncedValue<T>): Promise<void> {
    const run = sending.get(idOf(value)) ?? carry(value);
    sending.set(idOf(value), run);
    return run;
  }

  function sendUntilAccepted<T extends object>(value: SyncedValue<T>): void {
    const id = idOf(value);
    if (retrying.has(id)) return;
    retrying.add(id);
    retry('cloud', async () => {
      try {
        if (getWaitingEdit(store, value)) await send(value);
      } catch (error) {
        if (!isFinal(error)) throw error;
      }
    }).finally(() => retrying.delete(id));
  }

  /**
   * The edit shows at once; the promise ends when the service has it. An error on the way is raised, and the edit is
   * sent again until it gets there; after a refusal, with the next edit or start.
   */
  async function update<T extends object>(value: SyncedValue<T>, edit: Edit<T>): Promise<void> {
    const document = documentOf(value);
    const waiting = getWaitingEdit(store, value);
    const edits =
      (waiting && unsentOf(value)) ??
      new UnsentEdits([cachedText(value), waiting?.document], (texts) => assemble(value, texts));
    // If the edit can't be kept, it must not show later.
    opened.delete(idOf(value));
    document.update(edit);
    const text = toBase64(document.save());
    const { address, name, network, publicKey } = value;
    setWaitingEdit(store, { address, name, ...network, wallet: toBase64(publicKey), document: text });
    edits.add(edit);
    unsent.set(idOf(value), edits);
    share(value, text, document);
    setCachedText(value, text);

    try {
      await send(value);
    } catch (error) {
      if (!isFinal(error)) sendUntilAccepted(value);
      throw new EditWaitsError(errorText(error), { cause: error });
    }
  }

  /** Sends what an earlier run of the app couldn't. */
  function sendWaitingEdits(accounts: readonly WalletAccount[]): void {
    for (const { address, name, isTestnet, wallet } of getWaitingEdits(store)) {
      const account = accounts.find(({ publicKey }) => toBase64(publicKey) === wallet);
      if (!account) continue;
      const { publicKey, utilityKey } = account;
      sendUntilAccepted({ address, name, network: { isTestnet }, publicKey, utilityKey });
    }
  }

  /** Lets go of the values of a wallet that leaves. They are its key's, so what waits goes on under its heir's address. */
  function handOver({ names, heir }: Pick<LeavingWallet, 'names' | 'heir'>): void {
    for (const edit of getWaitingEdits(store).filter(({ address }) => names.includes(address))) {
      // First, so that a full device has room for the other.
      deleteWaitingEdit(store, edit);
      if (!heir) continue;
      const value = { address: addressOn(heir, edit.isTestnet), name: edit.name };
      const both = assemble(value, [edit.document, getWaitingEdit(store, value)?.document]);
      setWaitingEdit(store, { ...edit, ...value, document: toBase64(both.save()) });
      // Neither knows the edit that has come, and doing the heir's own again would undo it.
      opened.delete(idOf(value));
      unsent.delete(idOf(value));
    }
    for (const held of [opened, unsent]) {
      for (const id of [...held.keys()]) if (names.some((name) => id.startsWith(`${name}/`))) held.delete(id);
    }
    if (!heir) return;
    sendWaitingEdits([heir]);
    // What the other has written, the heir may not have read yet.
    for (const isTestnet of [false, true]) {
      cache.invalidateQueries({ queryKey: queries.cloud(addressOn(heir, isTestnet), '').slice(0, -1) });
    }
  }

  return { query, documentOf, update, sendWaitingEdits, handOver };
}

const idOf = ({ address, name }: ValueId) => `${address}/${name}`;

const addressOn = (account: WalletAccount, isTestnet: boolean) =>
  accountOnNetwork(account, isTestnet).address.toString({ testOnly: isTestnet });

const textOf = (bytes: Uint8Array | null) => bytes && toBase64(bytes);

/** Without its key on the device, a value can't be sent either. */
const isFinal = (error: unknown) => error instanceof LostUtilityKeyError || isRefusal(error);

/** One document of several texts, with all that the value begins with. */
function assemble<T extends object>(value: NamedDocument<T>, texts: readonly DocumentText[]): AutomergeValue<T> {
  const initial = AutomergeValue.fromEmpty(value.initialise ?? (() => {}));
  const [document = initial, ...others] = [...texts.flatMap((one) => open<T>(one) ?? []), initial];
  for (const other of others) document.apply(other);
  return document;
}

/** Null for a text that is no document. */
function open<T extends object>(text: DocumentText): AutomergeValue<T> | null {
  try {
    return text ? AutomergeValue.fromExisting<T>(fromBase64(text)) : null;
  } catch {
    return null;
  }
}
