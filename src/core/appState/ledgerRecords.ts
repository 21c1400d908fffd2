import { z } from 'zod';
import { tolerantList } from '../service/schemas';
import { rootStore } from '../stores/rootStore';
import { readJson, storage } from '../stores/storage';
import { ledgerAddressAtom } from './ledgerAddressAtom';

const ENABLED = 'app_ledger_enabled';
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

/** Friendly address of the hardware-wallet account in use; absent while a software wallet is. */
export const getLedgerSelected = (): string | undefined => rootStore().get(ledgerAddressAtom) ?? undefined;

export const getLedgerWallets = (): LedgerWallet[] =>
  readJson(storage, WALLETS, tolerantList(LedgerWalletSchema)) ?? [];

export function setLedgerWallets(wallets: readonly LedgerWallet[]): void {
  const records = wallets.map((wallet) => ({ ...wallet, publicKey: { type: 'Buffer', data: [...wallet.publicKey] } }));
  storage.set(WALLETS, JSON.stringify(records));
}
