import nacl from 'tweetnacl';
import { vi } from 'vitest';
import { renewRootStore } from '@/core/stores/rootStore';
import { storage, storagePersistence } from '@/core/stores/storage';
import { loadDeviceKey } from '@/platform/deviceKey';
import { saveAppConnection } from '@/sync/tonconnect/connectedApps';
import { Address } from '@/ton/address';
import { concatBytes, fromBase64, toBase64, toHex, utf8 } from '@/ton/bytes';
import type { ConnectItemReply, RemoteConnection } from '@/tonconnect/connectRecords';
import { rememberedWallets } from './rememberedWallets';

// For tests in Node: a device with two wallets, and web apps whose boxes are tweetnacl's.

const addressOf = (byte: number) => new Address(0, new Uint8Array(32).fill(byte));
export const [mine, other, stranger] = [addressOf(1), addressOf(2), addressOf(3)];

export const replyItems: ConnectItemReply[] = [
  { name: 'ton_addr', address: mine.toRawString(), network: '-239', walletStateInit: '', publicKey: '' },
];

/** What has been posted to the bridge, still sealed. */
let posts: { from: string; to: string; message: string }[] = [];

/** Call it before each test. Requests other than posts to the bridge go to `elsewhere`. */
export async function freshDevice(elsewhere: (url: string) => Response = () => Response.error()): Promise<void> {
  await loadDeviceKey();
  for (const store of [storage, storagePersistence]) store.clearAll();
  for (const [key, value] of Object.entries(rememberedWallets([`${mine}`, `${other}`]))) storage.set(key, value);
  renewRootStore();
  posts = [];
  vi.stubGlobal('fetch', async (url: string, { body }: RequestInit) => {
    const { pathname, searchParams } = new URL(url);
    if (pathname !== '/tonconnect/message') return elsewhere(url);
    posts.push({ from: searchParams.get('client_id')!, to: searchParams.get('to')!, message: body as string });
    return Response.json({});
  });
}

/** Connects an app over the bridge, as the approval does. */
export function connectApp({ url = 'https://shop.example', wallet = mine, keys = nacl.box.keyPair() } = {}) {
  const ofWallet = nacl.box.keyPair();
  const id = toHex(keys.publicKey);
  const sessionKeyPair = { publicKey: toHex(ofWallet.publicKey), secretKey: toHex(ofWallet.secretKey) };
  const session: RemoteConnection = { type: 'remote', sessionKeyPair, clientSessionId: id, replyItems };
  const undo = saveAppConnection({
    address: `${wallet}`,
    app: { url, name: 'Shop', iconUrl: '', autoConnectDisabled: false, manifestUrl: `${url}/manifest.json` },
    connections: [session, { type: 'injected', replyItems }],
  });
  return {
    id,
    keys,
    session,
    undo,
    seal(request: unknown): string {
      const nonce = nacl.randomBytes(24);
      const text = Uint8Array.from(utf8.encode(JSON.stringify(request)));
      return toBase64(concatBytes(nonce, nacl.box(text, nonce, ofWallet.publicKey, keys.secretKey)));
    },
    /** All that the wallet has told it since the last call. Raises for what another key has sealed. */
    async takeHeard(): Promise<unknown[]> {
      await vi.waitFor(() => {});
      const own = posts.filter(({ to }) => to === id);
      posts = posts.filter(({ to }) => to !== id);
      return own.map(({ from, message }) => {
        const bytes = fromBase64(message);
        const opened = nacl.box.open(bytes.subarray(24), bytes.subarray(0, 24), ofWallet.publicKey, keys.secretKey);
        if (!opened || from !== sessionKeyPair.publicKey) throw new Error('Not from the session');
        return JSON.parse(utf8.decode(opened));
      });
    },
  };
}

export type ConnectedWebApp = ReturnType<typeof connectApp>;
