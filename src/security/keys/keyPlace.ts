import {
  bypassEncryptionKey,
  passcodeEncKey,
  passcodeLengthKey,
  passcodeSaltKey,
  storageKindKey,
  storageRefKey,
} from '@/core/secrets/applicationKeyNames';
import { refOfPasscodeCopy } from '@/core/secrets/securityState';
import { storage } from '@/core/stores/storage';
import { storeIfRoom } from '@/core/stores/storeIfRoom';
import { storedTogether } from '@/core/stores/storeTogether';
import { fromBase64 } from '@/ton/bytes';

const kinds = ['secure-store', 'key-store', 'local-authentication'] as const;
/**
 * Where the application key is read without a passcode. This release writes only "secure-store"; the others come from
 * earlier ones.
 */
export type KeyStorageKind = (typeof kinds)[number];

export function loadKeyStorageType(): KeyStorageKind {
  const stored = storage.getString(storageKindKey);
  if (stored === undefined) return storage.getBoolean(bypassEncryptionKey) ? 'local-authentication' : 'secure-store';
  const kind = kinds.find((name) => name === stored);
  if (!kind) throw new Error('Storage type invalid');
  return kind;
}

/** Names what holds the application key on this device. */
export const loadKeyStorageRef = (): string => storedKeyRef() ?? 'ton-application-key-v5';

export const storedKeyRef = (): string | undefined => storedTogether.getString(storageRefKey) || refOfPasscodeCopy();

/** Where the default store keeps the key for "local-authentication". */
export function plainCopyKey(): string {
  const ref = loadKeyStorageRef();
  return storage.getString(storageKindKey) === undefined ? ref : `ton-storage-key-${ref}`;
}

/** The application key, wrapped under a passcode, and the salt of that passcode's key. */
export function loadPasscodeCopy(): { salt: string; wrapped: Uint8Array } {
  const ref = storedKeyRef();
  const salt = storedTogether.getString(passcodeSaltKey);
  const wrapped = ref === undefined ? undefined : storedTogether.getString(passcodeEncKey + ref);
  if (salt && wrapped) return { salt, wrapped: fromBase64(wrapped) };
  throw new Error(`${salt ? '' : 'Salt '}${wrapped ? '' : 'EncPassKey '}not found`);
}

/** Without it no code opens anything, the right one neither. */
export function hasPasscodeCopy(): boolean {
  try {
    loadPasscodeCopy();
    return true;
  } catch {
    return false;
  }
}

const passcodeLengths = [4, 6] as const;
/** How many digits a passcode has. */
export type PasscodeLength = (typeof passcodeLengths)[number];

/** Undefined when nothing says it: `notePasscodeLength` does, once a code has opened the key. */
export const loadPasscodeLength = (): PasscodeLength | undefined =>
  passcodeLengths.find((length) => length === storedTogether.getNumber(passcodeLengthKey));

export function notePasscodeLength({ length }: string): void {
  if (!loadPasscodeLength()) storeIfRoom(storage, passcodeLengthKey, length);
}
