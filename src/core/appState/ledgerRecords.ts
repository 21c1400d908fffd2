import { z } from 'zod';
import { tolerantList } from '../service/schemas';
import { readJson, storage } from '../stores/storage';

const ENABLED = 'app_ledger_enabled';
const SELECTED = 'app_ledger_selected';
const WALLETS = 'ledgerWalletsKey';

const byte = z.number().int().min(0).max(255);

/** An account of a hardware wallet. Its public key is stored as {type: "Buffer", data: byte values}. */
export const LedgerWalletSchema = z.object({
  /** Number of the account on the device. */
  acc: z.number(),
  /** In friendly form. */
  address: z.string(),
  deviceId: z.string().optional(),
  publicKey: z
    .object({ type: z.literal('Buffer'), data: z.array(byte) })
    .transform(({ data }): Uint8Array => Uint8Array.from(data)),
});
export type LedgerWallet = z.infer<typeof LedgerWalletSchema>;

export const getLedgerEnabled = (): boolean => storage.getBoolean(ENABLED) === true;
export const setLedgerEnabled = (enabled: boolean): void => storage.set(ENABLED, enabled);

/** Friendly address of the selected hardware-wallet account; absent while a software wallet is selected. */
export const getLedgerSelected = (): string | undefined => storage.getString(SELECTED);
export const setLedgerSelected = (address: string): void => storage.set(SELECTED, address);
export const clearLedgerSelected = (): void => storage.delete(SELECTED);

export const getLedgerWallets = (): LedgerWallet[] =>
  readJson(storage, WALLETS, tolerantList(LedgerWalletSchema)) ?? [];

export function setLedgerWallets(wallets: readonly LedgerWallet[]): void {
  const records = wallets.map((wallet) => ({ ...wallet, publicKey: { type: 'Buffer', data: [...wallet.publicKey] } }));
  storage.set(WALLETS, JSON.stringify(records));
}
