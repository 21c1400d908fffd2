/*
 * Checks how the application key that seals recovery phrases is made, stored, moved and opened.
 * The key can lie in the device's vault, behind its owner's consent, and as a copy wrapped with
 * the passcode; decryptData uses that copy when it is given a code and otherwise asks the device.
 * Several tests cut the work off after a number of writes and demand that the phrase can still be
 * opened. Storage, vault and the owner's answer are shared by all tests, so afterEach clears up
 * behind each one.
 */
import { randomBytes } from '@noble/hashes/utils.js';
import { afterEach, expect, test, vi } from 'vitest';
import { type AppState, getAppState, setAppState } from '@/core/appState/appState';
import { doEncrypt } from '@/core/secrets/seal';
import { getPasscodeState, PasscodeState, storePasscodeState } from '@/core/secrets/securityState';
import { storage } from '@/core/stores/storage';
import { answerForOwner, type OwnerAnswer } from '@/platform/browserDevice/askOwner';
import { fillLegacyVault } from '@/platform/legacyVault.web';
import { deleteFromVault, writeVault } from '@/platform/vault';
import { Address } from '@/ton/address';
import { toBase64, toHex, utf8 } from '@/ton/bytes';
import { WalletVersions } from '@/ton/wallets/versions';
import { decryptData, encryptData, getApplicationKey } from './appKey';
import { loadKeyStorageRef, loadKeyStorageType, loadPasscodeLength } from './keyPlace';
import {
  encryptAndStoreAppKeyWithBiometrics,
  encryptAndStoreAppKeyWithPasscode,
  generateNewKeyAndEncryptWithPasscode,
  migrateAndroidKeyStore,
  updatePasscode,
} from './protectAppKey';
import { loadWalletKeys, SecureAuthenticationCancelledError, SecureFailedLoadKeysError } from './walletKeys';

/**
 * The ref under which a key is looked for when 'ton-storage-ref' names no other.
 */
const DEFAULT_REF = 'ton-application-key-v5';
const phrase =
  'hospital stove relief fringe tongue always charge angry urge sentence again match ' +
  'nerve inquiry senior coconut label tumble carry category beauty bean road solution';
const secret = utf8.encode(phrase);
const ignore = () => {};

/**
 * Starts as a function that does nothing, so that it can be called before any answer has been set.
 */
let restoreOwner = ignore;
/**
 * The former answer is withdrawn before the next is set, so restoreOwner undoes the one in force
 * and answers do not pile up.
 */
const owner = (answer: OwnerAnswer) => {
  restoreOwner();
  restoreOwner = answerForOwner(() => answer);
};

afterEach(async () => {
  restoreOwner();
  vi.restoreAllMocks();
  storage.clearAll();
  await deleteFromVault(DEFAULT_REF);
});

/**
 * Only the sealed text counts here; address and keys are fillers, so nothing may derive from them.
 */
const onlyWallet = (secretKeyEnc: Uint8Array): AppState => {
  const address = new Address(0, new Uint8Array(32));
  const rest = { publicKey: new Uint8Array(32), utilityKey: new Uint8Array(64), version: WalletVersions.v5R1 };
  return { addresses: [{ address, addressString: address.toString(), secretKeyEnc, ...rest }], selected: 0 };
};

/** A key that only the device knows, as earlier releases left it; answers the phrase that it seals. */
async function keyInVault(ref?: string): Promise<Uint8Array> {
  // The phrase is sealed with the raw key directly, with no passcode involved, so the vault's copy
  // is the only one there is.
  const key = randomBytes(32);
  await writeVault(ref ?? DEFAULT_REF, toBase64(key));
  if (ref) storage.set('ton-storage-ref', ref);
  return doEncrypt(key, secret);
}

// The kind is 'secure-store' from the start, though nothing lies in the vault yet. That is why
// opening without a code fails as a broken keystore until encryptAndStoreAppKeyWithBiometrics has
// put the key there.
test('a new key opens with its passcode alone, until the device guards it too', async () => {
  const sealed = await generateNewKeyAndEncryptWithPasscode(secret, '1234', ignore);
  expect([loadKeyStorageType(), loadPasscodeLength(), getPasscodeState()]).toEqual(['secure-store', 4, 'set']);
  await expect(getApplicationKey()).rejects.toThrow('Broken keystore');
  await expect(decryptData(sealed, '4321')).rejects.toThrow('Unable to decrypt data');
  await expect(decryptData(sealed, '')).rejects.toThrow('Unable to decrypt data');
  expect((await loadWalletKeys(sealed, '1234')).mnemonics.join(' ')).toBe(phrase);

  await encryptAndStoreAppKeyWithBiometrics('1234');
  const { keyPair } = await loadWalletKeys(sealed);
  // This is the public key that belongs to the phrase above, so the check covers the derivation as
  // well as the opening.
  expect(toHex(keyPair.publicKey)).toBe('f6c450a16bb1c514e22f1977e390a3025599aa1e7b00068a6aacf2119484c1bd');

  // A cancel has an error of its own, so that callers can tell it from a real failure; lockout and
  // invalidation share the other one.
  owner('cancelled');
  await expect(loadWalletKeys(sealed)).rejects.toThrow(SecureAuthenticationCancelledError);
  owner('lockedOut');
  await expect(loadWalletKeys(sealed)).rejects.toThrow(SecureFailedLoadKeysError);
  owner('invalidated');
  await expect(loadWalletKeys(sealed)).rejects.toThrow(SecureFailedLoadKeysError);
  // The owner confirms again, yet the item stays invalidated: that loss is final for the vault.
  // The copy under the passcode is not touched by it.
  owner('confirmed');
  await expect(getApplicationKey()).rejects.toMatchObject({ outcome: 'invalidated' });
  expect(await decryptData(sealed, '1234')).toEqual(secret);
});

// The first half has a readable account, and a second key would leave it sealed under one that is
// lost, so the call is refused. The old code must still open it afterwards.
test('a new key never shuts wallets that are there, and never overwrites what a damaged record needs', async () => {
  const sealed = await generateNewKeyAndEncryptWithPasscode(secret, '1234', ignore);
  setAppState(onlyWallet(sealed), false);
  await expect(generateNewKeyAndEncryptWithPasscode(secret, '5678', ignore)).rejects.toThrow(
    'Failed to generate new key and encrypt data',
  );
  expect(await decryptData(getAppState().addresses[0]!.secretKeyEnc, '1234')).toEqual(secret);

  // Read now, because the next key brings a ref, a salt and a wrapped copy of its own.
  const [ref, salt] = ['ton-storage-ref', 'ton-storage-passcode-nacl'].map((key) => storage.getString(key));
  const wrappedKey = storage.getString(`ton-storage-passcode-enc-key-${ref}`);
  // A damaged record shows no accounts, so the new key is allowed. Whatever could still open the
  // old wallets is first put aside in 'app_state_rescue', along with the record itself.
  storage.set('app_state', '{"version":3}');
  await generateNewKeyAndEncryptWithPasscode(secret, '5678', ignore);
  const rescued = JSON.parse(storage.getString('app_state_rescue')!);
  expect(rescued).toMatchObject({ record: '{"version":3}', ref, salt, wrappedKey, passcodeLength: 4 });
});

test('reads and moves keys that earlier releases left', async () => {
  const key = randomBytes(32);
  // A plain copy, behind the device's prompt.
  storage.set('ton-bypass-encryption', true);
  storage.set(DEFAULT_REF, toBase64(key));
  expect(await getApplicationKey()).toEqual(key);
  // The copy lies in plain storage, but the prompt still stands before it: a cancel gives no key.
  owner('cancelled');
  await expect(getApplicationKey()).rejects.toMatchObject({ outcome: 'cancelled' });
  owner('confirmed');
  // This kind looks under another name, 'ton-storage-key-' and the ref, so the copy stored above
  // is not found until it is written there.
  storage.set('ton-storage-kind', 'local-authentication');
  await expect(getApplicationKey()).rejects.toThrow('Broken keystore');
  storage.set(`ton-storage-key-${DEFAULT_REF}`, toBase64(key));
  // The move has to remove the plain copy once the vault holds the key, or the prompt would guard
  // nothing.
  await encryptAndStoreAppKeyWithBiometrics();
  expect(storage.getString(`ton-storage-key-${DEFAULT_REF}`)).toBeUndefined();
  expect([loadKeyStorageType(), await getApplicationKey()]).toEqual(['secure-store', key]);

  // The kind is compared exactly. A value that differs only in its capitals is refused and not
  // taken for a default.
  storage.set('ton-storage-kind', 'Secure-Store');
  await expect(getApplicationKey()).rejects.toThrow('Storage type invalid');
});

// The four deleted entries are notes that can be worked out again. The wrapped copy alone is
// enough for the state 'set', while the length stays undefined until a code has opened something:
// 123456 brings back 6.
test('a passcode opens the wallets though the notes beside its copy of the key are lost', async () => {
  const sealed = await generateNewKeyAndEncryptWithPasscode(secret, '123456', ignore);
  await encryptAndStoreAppKeyWithBiometrics('123456');
  for (const key of ['passcode-state', 'ton-storage-ref', 'ton-storage-kind', 'passcode-length']) storage.delete(key);
  expect([getPasscodeState(), loadPasscodeLength()]).toEqual(['set', undefined]);
  expect([await decryptData(sealed), await decryptData(sealed, '123456')]).toEqual([secret, secret]);
  expect(loadPasscodeLength()).toBe(6);
  // Changing the code must work from this repaired state too, not only from a fresh one.
  await updatePasscode('123456', '2222', ignore);
  expect(await decryptData(sealed, '2222')).toEqual(secret);
});

// The kind 'key-store' gives its key without a prompt. That is accepted while there is no
// passcode, but once one is set the key may no longer come out that way, or the code could simply
// be left out.
test('a store that asks nobody is no way past a passcode', async () => {
  const key = randomBytes(32);
  await fillLegacyVault(DEFAULT_REF, toBase64(key));
  storage.set('ton-storage-kind', 'key-store');
  const sealed = doEncrypt(key, secret);
  expect(await decryptData(sealed)).toEqual(secret);
  await encryptAndStoreAppKeyWithPasscode('1234', ignore);
  await expect(decryptData(sealed)).rejects.toThrow('Broken keystore');
  expect(await decryptData(sealed, '1234')).toEqual(secret);
});

// The second read joins the prompt that is already open. This lasts only as long as the prompt
// does: a later read asks again, which makes two calls in all.
test('two reads at a time share one prompt', async () => {
  const sealed = await keyInVault();
  const ask = vi.fn((): OwnerAnswer => 'confirmed');
  restoreOwner = answerForOwner(ask);
  expect(await Promise.all([decryptData(sealed), decryptData(sealed)])).toEqual([secret, secret]);
  expect(ask).toHaveBeenCalledTimes(1);
  await decryptData(sealed);
  expect(ask).toHaveBeenCalledTimes(2);
});

// Writing to the vault again needs the owner's consent. A refusal must come before the old item is
// lost, so the key that was there still opens the phrase.
test('a refused prompt leaves the item in the vault as it was', async () => {
  const sealed = await generateNewKeyAndEncryptWithPasscode(secret, '1234', ignore);
  await encryptAndStoreAppKeyWithBiometrics('1234');
  for (const answer of ['cancelled', 'lockedOut'] as const) {
    owner(answer);
    await expect(encryptAndStoreAppKeyWithBiometrics('1234')).rejects.toMatchObject({ outcome: answer });
  }
  owner('confirmed');
  expect(await decryptData(sealed)).toEqual(secret);
});

/** The process ends after some writes to the store: whatever comes later is lost. Answers whether the work got through. */
async function stopAfter(writes: number, work: () => Promise<unknown>): Promise<boolean> {
  // Sets and deletes draw on the same count. With 3, three of them get through and the fourth
  // throws, as does each one after it, even if the work catches the error and goes on.
  let left = writes;
  const limited =
    <Args extends unknown[]>(write: (...args: Args) => void) =>
    (...args: Args) => {
      if (left === 0) throw new Error('The process has ended');
      left--;
      write(...args);
    };
  // The real methods are taken before the spies replace them; otherwise limited would call itself.
  const { set, delete: remove } = storage;
  vi.spyOn(storage, 'set').mockImplementation(limited(set));
  vi.spyOn(storage, 'delete').mockImplementation(limited(remove));
  const isDone = await work().then(
    () => true,
    () => false,
  );
  // Lifted before the caller looks at the result, so that its own reads and repairs may write
  // again.
  vi.restoreAllMocks();
  return isDone;
}

/**
 * Any failure counts as "does not open", whatever its reason, so that the callers can simply count
 * the ways in.
 */
const opens = (sealed: Uint8Array, passcode?: string) =>
  decryptData(sealed, passcode).then(
    (plain) => toHex(plain) === toHex(secret),
    () => false,
  );

// The openers go from the old way in to the new one, with undefined for the device alone. Exactly
// one of them may work at any stop, and after a finished run it must be the last.
test.each([
  {
    writer: 'updatePasscode',
    before: () => generateNewKeyAndEncryptWithPasscode(secret, '111111', ignore),
    work: () => updatePasscode('111111', '2222', ignore),
    openers: ['111111', '2222'],
  },
  {
    writer: 'encryptAndStoreAppKeyWithPasscode',
    // The vault keeps its copy when a passcode is added, so the device alone opens throughout. The
    // code 2222 is not listed, because after a full run both would open and the count would be
    // two.
    before: () => keyInVault(),
    work: () => encryptAndStoreAppKeyWithPasscode('2222', ignore),
    openers: [undefined],
  },
  {
    writer: 'encryptAndStoreAppKeyWithPasscode, beside a plain copy,',
    // Here the plain copy must go once the passcode has its own, so the way in changes from
    // undefined to '2222'.
    before: async () => {
      const key = randomBytes(32);
      storage.set('ton-bypass-encryption', true);
      storage.set(DEFAULT_REF, toBase64(key));
      return doEncrypt(key, secret);
    },
    work: () => encryptAndStoreAppKeyWithPasscode('2222', ignore),
    openers: [undefined, '2222'],
  },
  {
    writer: 'encryptAndStoreAppKeyWithBiometrics',
    // The device gains a copy along the way, but what has to hold at each stop is that 1111 goes
    // on working.
    before: () => generateNewKeyAndEncryptWithPasscode(secret, '1111', ignore),
    work: () => encryptAndStoreAppKeyWithBiometrics('1111'),
    openers: ['1111'],
  },
  {
    writer: 'migrateAndroidKeyStore',
    // The key moves from one store to another and no code is involved, so there must be no moment
    // at which neither has it.
    before: async () => {
      const key = randomBytes(32);
      await fillLegacyVault(DEFAULT_REF, toBase64(key));
      storage.set('ton-storage-kind', 'key-store');
      return doEncrypt(key, secret);
    },
    work: () => migrateAndroidKeyStore(),
    openers: [undefined],
  },
])('wallets open wherever $writer was stopped', async ({ before, work, openers }) => {
  // The limit grows by one each round until the work gets through, so each place where it can stop
  // is tried without knowing how many there are.
  for (let writes = 0, isDone = false; !isDone; writes++) {
    const sealed = await before();
    isDone = await stopAfter(writes, work);

    const open = await Promise.all(openers.map((passcode) => opens(sealed, passcode)));
    expect(open.filter(Boolean)).toHaveLength(1);
    // The stored length has to match the code that really opens: 6 as long as it is 111111, 4 as
    // soon as it is 2222. A pad with the wrong length could not take the right code.
    const code = openers[open.indexOf(true)];
    if (code) expect(loadPasscodeLength()).toBe(code.length);
    if (isDone) expect(code).toBe(openers.at(-1));
    // Cleared within the loop, since afterEach comes only after the last round and each one needs
    // a fresh start.
    storage.clearAll();
    await deleteFromVault(DEFAULT_REF);
  }
});

// Unlike a stopped process, the app runs on here and goes on reading while each further write
// fails. What updatePasscode reported must then be the truth: if it rejected, 111111 opens and the
// length is 6; if it resolved, 2222 opens and the length is 4.
test('on a device that stays full, the passcode that opens is the one that the change reported', async () => {
  const outcomes = new Set<boolean>();
  // Before the journal, between the salt and the wrapped key, and before the journal goes.
  for (const writes of [0, 3, 6]) {
    const sealed = await generateNewKeyAndEncryptWithPasscode(secret, '111111', storePasscodeState);
    let [seen, wanted]: unknown[][] = [];
    // The checks are made inside the work, while the store is still full; afterwards the writes
    // would succeed and could repair what is being tested.
    const isRead = await stopAfter(writes, async () => {
      const isChanged = await updatePasscode('111111', '2222', storePasscodeState).then(
        () => true,
        () => false,
      );
      seen = [await opens(sealed, '111111'), await opens(sealed, '2222'), loadPasscodeLength(), getPasscodeState()];
      wanted = [!isChanged, isChanged, isChanged ? 4 : 6, 'set'];
      outcomes.add(isChanged);
    });
    // A true isRead says that none of the reads threw on the full store.
    expect([isRead, seen]).toEqual([true, wanted]);
    storage.clearAll();
  }
  // A Set keeps the order of insertion, so this shows both that the change failed at first and
  // that it held at a later stop.
  expect([...outcomes]).toEqual([false, true]);
});

// Nothing is cleared between the rounds, so each one also meets what the former left. As no
// account has been stored, a leftover key guards nothing and may be replaced.
test('a first wallet that was stopped half-way can be made again', async () => {
  for (let writes = 0, isDone = false; !isDone; writes++) {
    isDone = await stopAfter(writes, () => generateNewKeyAndEncryptWithPasscode(secret, '1111', ignore));
    const sealed = await generateNewKeyAndEncryptWithPasscode(secret, '2222', ignore);
    expect(await decryptData(sealed, '2222')).toEqual(secret);
  }
});

// Both start on an empty store, and each stores its account as soon as its key is ready. If both
// succeeded, the later key could shut the earlier wallet, so one has to fail and the survivor's
// code must open the stored account.
test('of two first wallets at a time, the one that is stored stays open', async () => {
  const store = async (passcode: string) => {
    setAppState(onlyWallet(await generateNewKeyAndEncryptWithPasscode(secret, passcode, ignore)), false);
    return passcode;
  };
  const made = await Promise.allSettled(['1111', '2222'].map(store));
  const passcodes = made.flatMap((one) => (one.status === 'fulfilled' ? one.value : []));
  expect(passcodes).toHaveLength(1);
  expect(await decryptData(getAppState().addresses[0]!.secretKeyEnc, passcodes[0])).toEqual(secret);
});

// On an empty store there is no key to guard and no salt to seal with. Each call names what it
// lacked, and none may leave an entry behind.
test('failures change nothing and say what failed', async () => {
  await expect(encryptAndStoreAppKeyWithBiometrics()).rejects.toThrow('Broken keystore');
  await expect(encryptAndStoreAppKeyWithPasscode('1234', ignore)).rejects.toThrow(
    'Failed to encrypt and store app key with passcode',
  );
  await expect(encryptData(secret, '1234')).rejects.toThrow('Salt EncPassKey not found');
  expect(storage.keys()).toEqual([]);

  const states: PasscodeState[] = [];
  const sealed = await generateNewKeyAndEncryptWithPasscode(secret, '1234', (state) => states.push(state));
  expect(states).toEqual([PasscodeState.Set]);
  const stored = () => storage.keys().map((key) => storage.getString(key));
  const before = stored();
  // A wrong old code is noticed before anything is written: the stored values are the same as
  // before, and 1234 still opens.
  await expect(updatePasscode('4321', '5678', ignore)).rejects.toThrow('Unable to migrate to new passcode');
  expect(stored()).toEqual(before);
  expect(await decryptData(sealed, '1234')).toEqual(secret);
  // A new key gets a ref of its own, 64 hex digits, and not the default one.
  expect(loadKeyStorageRef()).toMatch(/^[0-9a-f]{64}$/);
});
