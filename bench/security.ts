/*
 * Counts the slow key derivations behind unlocking a wallet and changing its passcode, and
 * compares the time of one unlock with that of a single derivation. A wrapper around `deriveBits`
 * does the counting, and `count` sets it back to 0 before each action.
 */
import '../scripts/browserSide';
import { median } from './shared/report';

const { encryptAndStoreAppKeyWithBiometrics, generateNewKeyAndEncryptWithPasscode, updatePasscode } = await import(
  '@/security/keys/protectAppKey'
);
const { generateKeyFromPasscode } = await import('@/core/secrets/seal');
const { loadWalletKeys } = await import('@/security/keys/walletKeys');

let derivations = 0;
const { deriveBits } = crypto.subtle;
crypto.subtle.deriveBits = (algorithm, ...rest) => {
  // Only derivations with many iterations are slow enough to matter here.
  if (typeof algorithm === 'object' && 'iterations' in algorithm && Number(algorithm.iterations) >= 100_000) {
    derivations++;
  }
  return deriveBits.call(crypto.subtle, algorithm, ...rest);
};

const secret = new TextEncoder().encode(Array<string>(24).fill('ability').join(' '));
const sealed = await generateNewKeyAndEncryptWithPasscode(secret, '1234', () => {});
// The unlock without a passcode below depends on this.
await encryptAndStoreAppKeyWithBiometrics('1234');

async function count(action: string, goal: number, work: () => Promise<unknown>): Promise<void> {
  derivations = 0;
  await work();
  console.log(`${action.padEnd(28)}${derivations} slow derivations (goal ${goal})`);
}
await count('unlock with the passcode', 2, () => loadWalletKeys(sealed, '1234'));
await count('unlock with biometrics', 1, () => loadWalletKeys(sealed));
// The goal covers both steps, the unlock with the old passcode and the change itself.
await count('change the passcode', 4, async () => {
  await loadWalletKeys(sealed, '1234');
  await updatePasscode('1234', '5678', () => {});
});

async function time(work: () => Promise<unknown>): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}

const unlocks: number[] = [];
const ratios: number[] = [];
// The passcode is 5678 by now, since the last count changed it, yet `sealed` is still the value
// from the beginning.
for (let run = 0; run < 15; run++) {
  // Side by side, so that other work on the machine slows both.
  const unlock = await time(() => loadWalletKeys(sealed, '5678'));
  const derivation = await time(() => generateKeyFromPasscode('5678'));
  unlocks.push(unlock);
  ratios.push(unlock / derivation);
}
console.log(
  `opening a wallet takes ${median(unlocks).toFixed(0)} ms, ${median(ratios).toFixed(2)} times one derivation (goal 2)`,
);
