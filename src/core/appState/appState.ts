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
import { deriveUtilityKey, sealUtilityKey } from '../secrets/utilityKey';
import { base64Schema, textOf } from '../service/schemas';
import { storage } from '../stores/storage';
import { storedTogether } from '../stores/storeTogether';

/** A wallet that lives on this device. */
export interface WalletAccount {
  address: Address;
  /** The address in friendly form, as it was last written or given. */
  addressString: string;
  publicKey: Uint8Array;
  /** The recovery phrase, sealed under the application key. */
  secretKeyEnc: Uint8Array;
  /** Seals the values that the wallet's devices share. `openUtilityKey` opens it. */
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
  publicKey: base64Schema.refine((key) => key.length === 32),
  secretKeyEnc: base64Schema,
};
const accountSchema = z
  .object({
    ...sealedAccount,
    // The phrase gives a lost one anew.
    utilityKey: base64Schema.catch(() => new Uint8Array()),
    version: z.enum(WalletVersions).default(WalletVersions.v4R2),
  })
  .transform(({ address, ...account }): WalletAccount => ({ ...address, ...account }));

/** Each account is read alone. Those that don't read are `damaged`; a record of nothing else doesn't read either. */
const recordSchema = z
  .object({ version: z.literal(2), selected: z.number().catch(0), addresses: z.array(z.unknown()) })
  .transform(({ addresses: entries, selected }) => {
    const accounts = entries.map((entry) => accountSchema.safeParse(entry).data);
    const addresses = accounts.filter((account) => account !== undefined);
    const chosen = accounts[selected];
    return {
      addresses,
      selected: chosen ? addresses.indexOf(chosen) : 0,
      damaged: entries.filter((_, index) => !accounts[index]),
    };
  })
  .refine(({ addresses, damaged }) => addresses.length > 0 || damaged.length === 0);
/** The first version knew only V4R2 wallets. It is read in order to be upgraded. */
const firstRecordSchema = z.object({
  version: z.literal(1),
  selected: z.number(),
  addresses: z.array(z.object(sealedAccount).transform(({ address, ...account }) => ({ ...address, ...account }))),
});

/** The accounts as the device remembers them. A damaged one is left out; a record that doesn't read has none. */
export function getAppState(): AppState {
  const record = recordSchema.safeParse(readRecord()).data;
  if (!record?.addresses.length) return { addresses: [], selected: -1 };
  return { addresses: record.addresses, selected: record.selected };
}

/**
 * Writes the accounts, or deletes the record. Screens change them through `saveAccounts`, which also keeps the atom in
 * step. A record that this version can't read is copied aside first.
 */
export function setAppState(state: AppState | null, isTestnet: boolean): void {
  const damaged = recordSchema.safeParse(readRecord()).data?.damaged ?? [];
  rescueUnreadAppState();
  if (state) write(state, isTestnet, damaged);
  else storage.delete(KEY);
}

/** An earlier version stored the utility keys in the clear. Call it when the device key is at hand. */
export function sealUtilityKeys(isTestnet: boolean): void {
  const state = getAppState();
  const isOpen = state.addresses.some(({ utilityKey }) => sealUtilityKey(utilityKey) !== utilityKey);
  if (isOpen) setAppState(state, isTestnet);
}

/**
 * Call it before the record or the application key is replaced. A record that this version can't read may still hold
 * phrases: it is copied aside with what opens them. The first copy stays.
 */
export function rescueUnreadAppState(): void {
  const record = storage.getString(KEY);
  if (!record || recordSchema.safeParse(parse(record)).success || storage.getString(RESCUE_KEY)) return;
  const ref = storedTogether.getString(storageRefKey);
  const copy = {
    record,
    kind: storage.getString(storageKindKey),
    bypassEncryption: storage.getBoolean(bypassEncryptionKey),
    ref,
    salt: storedTogether.getString(passcodeSaltKey),
    wrappedKey: storedTogether.getString(passcodeEncKey + ref),
    passcodeLength: storedTogether.getNumber(passcodeLengthKey),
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
      utilityKey: toBase64(sealUtilityKey(utilityKey)),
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

/** From a record of either version. */
const storedAccounts = (): readonly { address: Address; secretKeyEnc: Uint8Array }[] =>
  z.union([recordSchema, firstRecordSchema]).safeParse(readRecord()).data?.addresses ?? [];

/** The account that was added last, also before an upgrade. */
export function getBackup(): { address: Address; secretKeyEnc: Uint8Array } {
  const last = storedAccounts().at(-1);
  if (!last) throw new Error('No keys');
  return { address: last.address, secretKeyEnc: last.secretKeyEnc };
}

/** Also before an upgrade. */
export const countAccounts = (): number => storedAccounts().length;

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

/** Damaged entries stay behind the others as they are: each may still hold a phrase. */
function write(state: AppState, isTestnet: boolean, damaged: readonly unknown[] = []): void {
  const record = serializeAppState(state, isTestnet);
  storage.set(KEY, JSON.stringify({ ...record, addresses: [...record.addresses, ...damaged] }));
}

function readRecord(): unknown {
  const text = storage.getString(KEY);
  if (!text) return undefined;
  const record = parse(text);
  if (record !== undefined) return record;
  warn('Failed to parse app state');
  return wholeAccounts(text);
}

/** Of a record that breaks off half-way, the accounts before that. */
function wholeAccounts(text: string): unknown {
  const addresses = text.match(/\{[^{}]*\}/g)?.map(parse);
  return addresses && { version: Number(/"version":\s*(\d+)/.exec(text)?.[1]), selected: 0, addresses };
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}
