import { z } from 'zod';
import { Address } from '@/ton/address';
import { toBase64 } from '@/ton/bytes';
import { WalletVersions } from '@/ton/wallets/versions';
import { warn } from '../log';
import {
  bypassEncryptionKey,
  passcodeEncKey,
  passcodeLengthKey,
  passcodeSaltKey,
  storageKindKey,
  storageRefKey,
} from '../secrets/applicationKeyNames';
import { deriveUtilityKey } from '../secrets/utilityKey';
import { base64Schema, textOf } from '../service/schemas';
import { storage } from '../stores/storage';
import { finishStoring } from '../stores/storeTogether';

/** A wallet that lives on this device. */
export interface WalletAccount {
  address: Address;
  /** The address in friendly form, as it was last written or given. */
  addressString: string;
  publicKey: Uint8Array;
  /** The recovery phrase, sealed under the application key. */
  secretKeyEnc: Uint8Array;
  /** Seals the values that the wallet's devices share. */
  utilityKey: Uint8Array;
  version: WalletVersions;
}

export interface AppState {
  /** In the order in which they were added. */
  addresses: readonly WalletAccount[];
  /** Index of the selected account, or -1 when there is none. */
  selected: number;
}

const KEY = 'app_state';
const RESCUE_KEY = 'app_state_rescue';

const sealedAccount = {
  address: textOf((addressString) => ({ address: Address.parse(addressString), addressString })),
  publicKey: base64Schema,
  secretKeyEnc: base64Schema,
};
const recordSchema = z.object({
  version: z.literal(2),
  selected: z.number(),
  addresses: z.array(
    z
      .object({
        ...sealedAccount,
        utilityKey: base64Schema,
        version: z.enum(WalletVersions).default(WalletVersions.v4R2),
      })
      .transform(({ address, ...account }): WalletAccount => ({ ...address, ...account })),
  ),
});
/** The first version knew only V4R2 wallets. It is read in order to be upgraded. */
const firstRecordSchema = z.object({
  version: z.literal(1),
  selected: z.number(),
  addresses: z.array(z.object(sealedAccount).transform(({ address, ...account }) => ({ ...address, ...account }))),
});

/** The accounts as the device remembers them. What is missing or doesn't read has none. */
export function getAppState(): AppState {
  const record = recordSchema.safeParse(readRecord()).data;
  if (!record?.addresses.length) return { addresses: [], selected: -1 };
  const { addresses, selected } = record;
  return { addresses, selected: addresses[selected] ? selected : 0 };
}

/**
 * Writes the accounts, or deletes the record. Screens change them through `saveAccounts`, which also keeps the atom in
 * step. A record that this version can't read is copied aside first.
 */
export function setAppState(state: AppState | null, isTestnet: boolean): void {
  rescueUnreadAppState();
  if (state) write(state, isTestnet);
  else storage.delete(KEY);
}

/**
 * Call it before the record or the application key is replaced. A record that this version can't read may still hold
 * phrases: it is copied aside with what opens them. The first copy stays.
 */
export function rescueUnreadAppState(): void {
  const record = storage.getString(KEY);
  if (!record || recordSchema.safeParse(readRecord()).success || storage.getString(RESCUE_KEY)) return;
  finishStoring();
  const ref = storage.getString(storageRefKey);
  const copy = {
    record,
    kind: storage.getString(storageKindKey),
    bypassEncryption: storage.getBoolean(bypassEncryptionKey),
    ref,
    salt: storage.getString(passcodeSaltKey),
    wrappedKey: storage.getString(passcodeEncKey + ref),
    passcodeLength: storage.getNumber(passcodeLengthKey),
  };
  storage.set(RESCUE_KEY, JSON.stringify(copy));
}

export function serializeAppState({ addresses, selected }: AppState, testOnly: boolean) {
  return {
    version: 2,
    selected,
    addresses: addresses.map(({ address, publicKey, secretKeyEnc, utilityKey, version }) => ({
      address: address.toString({ testOnly }),
      publicKey: toBase64(publicKey),
      secretKeyEnc: toBase64(secretKeyEnc),
      utilityKey: toBase64(utilityKey),
      version,
    })),
  };
}

/** The selected account of the stored record. */
export function getCurrentAddress(): WalletAccount {
  const account = getCurrentAddressNullable();
  if (!account) throw new Error('No active addresses');
  return account;
}

export function getCurrentAddressNullable(): WalletAccount | null {
  const { addresses, selected } = getAppState();
  return addresses[selected] ?? null;
}

/** The account that was added last, in a record of either version. */
export function getBackup(): { address: Address; secretKeyEnc: Uint8Array } {
  const record = z.union([recordSchema, firstRecordSchema]).safeParse(readRecord()).data;
  const last = record?.addresses.at(-1);
  if (!last) throw new Error('No keys');
  return { address: last.address, secretKeyEnc: last.secretKeyEnc };
}

export const canUpgradeAppState = (): boolean => firstRecordSchema.safeParse(readRecord()).success;

/** Opens a sealed phrase; may ask the user to authenticate. */
type OpenPhrase = (secretKeyEnc: Uint8Array) => Promise<{ mnemonics: readonly string[] }>;

/** Brings a record of the first version up to date. If one phrase doesn't open, the record stays as it is. */
export async function doUpgrade(isTestnet: boolean, loadWalletKeys: OpenPhrase): Promise<void> {
  const record = firstRecordSchema.safeParse(readRecord()).data;
  if (!record) return;
  const addresses = await Promise.all(
    record.addresses.map(async (account) => {
      const { mnemonics } = await loadWalletKeys(account.secretKeyEnc);
      return { ...account, utilityKey: await deriveUtilityKey(mnemonics), version: WalletVersions.v4R2 };
    }),
  );
  write({ addresses, selected: record.selected }, isTestnet);
}

function write(state: AppState, isTestnet: boolean): void {
  storage.set(KEY, JSON.stringify(serializeAppState(state, isTestnet)));
}

function readRecord(): unknown {
  const text = storage.getString(KEY);
  if (!text) return undefined;
  try {
    return JSON.parse(text);
  } catch {
    warn('Failed to parse app state');
    return undefined;
  }
}
