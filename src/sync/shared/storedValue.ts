import { sha256 } from '@noble/hashes/sha2.js';
import { z } from 'zod';
import type { Network } from '@/core/network';
import { doDecrypt, doEncrypt } from '@/core/secrets/seal';
import { openUtilityKey } from '@/core/secrets/utilityKey';
import { postToService } from '@/core/service/serviceApi';
import { afterNextFrame } from '@/platform/afterNextFrame';
import { fromBase64, toBase64 } from '@/ton/bytes';
import { type Builder, beginCell } from '@/ton/cell/Builder';
import { deriveKeyPath } from '@/ton/keys/deriveKeyPath';
import { type KeyPair, keyPairFromSeed, safeSign } from '@/ton/keys/sign';
import { getTimeSec } from '../blocks/chainClock';

/** A value of one wallet. Its devices share the utility key; no one else can read, write or even recognise the value. */
export interface ValueOwner {
  utilityKey: Uint8Array;
  network: Network;
  name: string;
}

/** What the service holds, opened. Null when there is nothing, or nothing that these keys open. */
export interface StoredValue {
  /** Grows with each write. */
  seq: number;
  value: Uint8Array | null;
}

interface ContentKeys {
  /** Its public key is what the service files the value under. */
  signing: KeyPair;
  sealing: Uint8Array;
}

const CALL = { timeout: 10_000, invalid: 'Invalid data' };
/** In seconds. */
const VALID_FOR = 60;

const storedSchema = z.object({ seq: z.number(), value: z.string().nullable() });
const readSchema = z.object({ ok: z.literal(true), value: storedSchema });
const writeSchema = z.object({ updated: z.boolean(), current: storedSchema });

export async function readValue(owner: ValueOwner): Promise<StoredValue> {
  // The first signing key of a process takes a phone a quarter of a second, and screens ask while they appear.
  await afterNextFrame();
  const keys = contentKeys(owner);
  const answer = await postToService('/storage/read', signedRequest(keys.signing), readSchema, CALL);
  return open(keys, answer.value);
}

/** Writes only if nobody has since `seq` was read. Either way it gives what the service holds afterwards. */
export async function writeValue(
  owner: ValueOwner,
  value: Uint8Array,
  seq: number,
): Promise<{ updated: boolean; current: StoredValue }> {
  const keys = contentKeys(owner);
  const sealed = doEncrypt(keys.sealing, value);
  const signed = signedRequest(keys.signing, (builder) => builder.storeBytes(sha256(sealed)).storeUint(seq, 32));
  const body = { ...signed, seq, value: toBase64(sealed) };
  const answer = await postToService('/storage/write', body, writeSchema, CALL);
  return { updated: answer.updated, current: open(keys, answer.current) };
}

export function contentKeys({ utilityKey: stored, network, name }: ValueOwner): ContentKeys {
  const utilityKey = openUtilityKey(stored);
  const path = [network.isTestnet ? 'sandbox' : 'mainnet', 'content', name];
  return {
    signing: keyPairFromSeed(deriveKeyPath(utilityKey, [...path, 'sign'])),
    sealing: deriveKeyPath(utilityKey, [...path, 'encrypt']),
  };
}

function signedRequest({ publicKey, secretKey }: KeyPair, store: (builder: Builder) => void = () => {}) {
  const time = getTimeSec() + VALID_FOR;
  const message = beginCell().storeBytes(publicKey).storeWritable(store).storeUint(time, 32).endCell();
  return { key: toBase64(publicKey), signature: toBase64(safeSign(message, secretKey)), time };
}

function open({ sealing }: ContentKeys, { seq, value }: z.infer<typeof storedSchema>): StoredValue {
  try {
    return { seq, value: value ? doDecrypt(sealing, fromBase64(value)) : null };
  } catch {
    return { seq, value: null };
  }
}
