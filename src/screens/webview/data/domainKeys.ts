import { randomBytes } from '@noble/hashes/utils.js';
import { atom, useAtomValue } from 'jotai';
import { z } from 'zod';
import type { WalletAccount } from '@/core/appState/appState';
import { warn } from '@/core/log';
import { sealedEntry } from '@/core/secrets/sealedEntry';
import { base64Schema, tolerantRecord } from '@/core/service/schemas';
import { rootStore } from '@/core/stores/rootStore';
import { storagePersistence } from '@/core/stores/storage';
import type { WalletKeys } from '@/security/keys/walletKeys';
import { getTimeSec } from '@/sync/blocks/chainClock';
import type { Address } from '@/ton/address';
import { fromBase64, toBase64, utf8 } from '@/ton/bytes';
import { beginCell } from '@/ton/cell/Builder';
import { keyPairFromSeed, safeSign } from '@/ton/keys/sign';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';

const bytesAsText = (length: number) =>
  z.string().refine((text) => base64Schema.safeParse(text).data?.length === length);

const domainKeyCodec = z.object({
  /** Of its making, in unix seconds. */
  time: z.uint32(),
  /** The wallet's own, over the key's certificate. Base64. */
  signature: bytesAsText(64),
  /** The seed of the key. Base64. */
  secret: bytesAsText(32),
});

/** Speaks for one wallet to the pages of one host, without the user being asked. */
export type DomainKey = z.infer<typeof domainKeyCodec>;
type DomainKeys = Readonly<Record<string, DomainKey>>;

type Signer = Pick<WalletAccount, 'publicKey' | 'version'>;

const nameOf = (address: Address) => `${address.toString()}/domainKeys`;
const entryOf = (address: Address) => sealedEntry(storagePersistence, nameOf(address), tolerantRecord(domainKeyCodec));

/** By host, in lower case. */
export const getDomainKeysState = (address: Address): DomainKeys => entryOf(address).read() ?? {};

const keyIn = (keys: DomainKeys | undefined, host: string) =>
  keys && Object.hasOwn(keys, host) ? keys[host] : undefined;

export const getDomainKey = (host: string, address: Address): DomainKey | undefined =>
  keyIn(getDomainKeysState(address), host);

/** Replaced at each change, so that screens read again. */
const readerAtom = atom({ getDomainKey });
const tellScreens = () => rootStore().set(readerAtom, { getDomainKey });

export function useDomainKey(host: string, address: Address | undefined): DomainKey | undefined {
  const reader = useAtomValue(readerAtom);
  return address && reader.getDomainKey(host, address);
}

/** Raises, with nothing changed, while the device key can't be read. */
function updateDomainKeys(address: Address, change: (keys: DomainKeys) => DomainKeys): void {
  entryOf(address).update((keys) => change(keys ?? {}));
  tellScreens();
}

export function clearDomainKeysState(address: Address): void {
  storagePersistence.delete(nameOf(address));
  tellScreens();
}

const addressOf = ({ publicKey, version }: Signer, isTestnet: boolean) =>
  contractFromPublicKey(publicKey, version, isTestnet).address;
const cellOf = (host: string) => beginCell().storeBytes(utf8.encode(host)).endCell();

interface KeyRequest {
  host: string;
  account: Signer;
  isTestnet: boolean;
  /** Asked only when the host has no key yet. */
  openKeys(): WalletKeys | Promise<WalletKeys>;
}

/**
 * The host's stored key, or a new one. False when the wallet's keys don't open. Raises for a host that is empty or doesn't
 * fit a cell, and when the key can't be stored.
 */
export async function createDomainKeyIfNeeded(request: KeyRequest): Promise<DomainKey | false> {
  const host = request.host.toLowerCase();
  if (!host) throw new Error('Domain must be non-empty');
  const address = addressOf(request.account, request.isTestnet);
  const stored = keyIn(entryOf(address).open(), host);
  if (stored) return stored;

  let keys: WalletKeys;
  try {
    keys = await request.openKeys();
  } catch {
    warn('Failed to load wallet keys');
    return false;
  }
  const time = getTimeSec();
  const secret = randomBytes(32);
  const certificate = beginCell()
    .storeCoins(1)
    .storeBytes(keyPairFromSeed(secret).publicKey)
    .storeUint(time, 32)
    .storeAddress(address)
    .storeRef(cellOf(host))
    .endCell();
  const key = { time, signature: toBase64(safeSign(certificate, keys.keyPair.secretKey)), secret: toBase64(secret) };
  updateDomainKeys(address, (all) => ({ ...all, [host]: key }));
  return key;
}

/** A fresh proof for a page, with the certificate by which it can be traced to the wallet. Bytes are in Base64. */
export function createDomainSignature(host: string, key: DomainKey | undefined, account: Signer, isTestnet: boolean) {
  if (!key) throw new Error('Domain key not found');
  const { publicKey, secretKey } = keyPairFromSeed(fromBase64(key.secret));
  const time = getTimeSec();
  const cell = beginCell()
    .storeCoins(1)
    .storeAddress(addressOf(account, isTestnet))
    .storeUint(time, 32)
    .storeRef(cellOf(host))
    .endCell();
  return {
    signature: toBase64(safeSign(cell, secretKey)),
    time,
    subkey: { domain: host, publicKey: toBase64(publicKey), time: key.time, signature: key.signature },
  };
}
