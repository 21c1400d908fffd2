import { createHmac, pbkdf2Sync } from 'node:crypto';
import { concatBytes } from '@/ton/bytes';
import { keyPairFromSeed } from '@/ton/keys/sign';
import { WalletContractV4 } from '@/ton/wallets/classic';
import type { Person } from '../people';
import { bitsOf, bytesOf } from './cells';
import { Failure, Status } from './status';

const HARDENED = 0x80000000;

const hmac = (key: string | Uint8Array, data: Uint8Array) => createHmac('sha512', key).update(data).digest();

/** The key of a BIP-39 phrase at a path whose elements are as they come on the wire, and its wallet. */
export function accountAt(phrase: string, path: readonly number[]): Person {
  if (path.length < 3 || path[0] !== HARDENED + 44 || path[1] !== HARDENED + 607) throw new Failure(Status.wrongPath);
  if (path.some((element) => element < HARDENED)) throw new Failure(Status.outOfTurn);

  let node = hmac('ed25519 seed', pbkdf2Sync(phrase, 'mnemonic', 2048, 64, 'sha512'));
  for (const element of path) {
    node = hmac(node.subarray(32), concatBytes(Uint8Array.of(0), node.subarray(0, 32), bytesOf(bitsOf(element, 32))));
  }
  const keys = keyPairFromSeed(Uint8Array.from(node.subarray(0, 32)));
  return { keys, wallet: WalletContractV4.create({ workchain: 0, publicKey: keys.publicKey }) };
}

/** The account that the app lists under this number. */
export const numberedAccount = (phrase: string, number: number, isTestnet = false): Person =>
  accountAt(
    phrase,
    [44, 607, isTestnet ? 2 : 0, 0, number, 0].map((element) => HARDENED + element),
  );
