import { z } from 'zod';
import type { WalletAccount } from '@/core/appState/appState';
import { type KeyValueStore, readJson } from '@/core/stores/storage';
import { toBase64 } from '@/ton/bytes';

const PREFIX = 'synced-edit/';

const editSchema = z.object({
  /** Friendly, in the form of the value's network. */
  address: z.string(),
  name: z.string(),
  isTestnet: z.boolean(),
  /** Public key of the wallet, in Base64. A wallet has several addresses. */
  wallet: z.string(),
  /** The whole edited document, in Base64: it can be merged into whatever the service holds by then. */
  document: z.string(),
});
/** A change of a synced value that the service hasn't accepted yet. It outlives a restart. */
export type WaitingEdit = z.infer<typeof editSchema>;

/** One value of one wallet, as the query cache names it. */
export type ValueId = Pick<WaitingEdit, 'address' | 'name'>;

const keyOf = ({ address, name }: ValueId) => `${PREFIX}${address}/${name}`;

export const getWaitingEdit = (store: KeyValueStore, value: ValueId) => readJson(store, keyOf(value), editSchema);

export const setWaitingEdit = (store: KeyValueStore, edit: WaitingEdit): void =>
  store.set(keyOf(edit), JSON.stringify(edit));

export const deleteWaitingEdit = (store: KeyValueStore, value: ValueId): void => store.delete(keyOf(value));

export const getWaitingEdits = (store: KeyValueStore): WaitingEdit[] =>
  store
    .keys()
    .filter((key) => key.startsWith(PREFIX))
    .flatMap((key) => readJson(store, key, editSchema) ?? []);

/** What waits for a wallet that has left the device goes too. */
export function deleteEditsOfOthers(store: KeyValueStore, accounts: readonly WalletAccount[]): void {
  const wallets = new Set(accounts.map(({ publicKey }) => toBase64(publicKey)));
  for (const edit of getWaitingEdits(store)) if (!wallets.has(edit.wallet)) deleteWaitingEdit(store, edit);
}
