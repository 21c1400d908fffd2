import { z } from 'zod';

export const TonConnectBridgeType = {
  /** A session over the HTTP bridge. */
  Remote: 'remote',
  /** A page in one of the app's own web views. */
  Injected: 'injected',
} as const;

export const CONNECT_ITEM_ERROR_CODES = { UNKNOWN_ERROR: 0, METHOD_NOT_SUPPORTED: 400 } as const;

const proof = z.object({
  /** Unix seconds. */
  timestamp: z.number(),
  domain: z.object({ lengthBytes: z.number(), value: z.string() }),
  signature: z.string(),
  payload: z.string(),
});

const connectItemReplyCodec = z.union([
  z.object({
    name: z.literal('ton_addr'),
    /** In raw form. */
    address: z.string(),
    network: z.enum(['-239', '-3']),
    walletStateInit: z.string(),
    publicKey: z.string(),
  }),
  z.object({ name: z.literal('ton_proof'), proof }),
  z.object({
    name: z.literal('ton_proof'),
    error: z.object({ code: z.enum(CONNECT_ITEM_ERROR_CODES), message: z.string().optional() }),
  }),
  z.object({ name: z.literal('solana_proof'), proof }),
]);
export type ConnectItemReply = z.infer<typeof connectItemReplyCodec>;

const replyItems = z.array(connectItemReplyCodec);
const key = z.string().regex(/^[0-9a-f]{64}$/);

export const appConnectionCodec = z.discriminatedUnion('type', [
  z.object({
    type: z.literal(TonConnectBridgeType.Remote),
    /** The wallet's side of the session. */
    sessionKeyPair: z.object({ publicKey: key, secretKey: key }),
    /** The app's public key in hex, and its name at the bridge. */
    clientSessionId: z.string(),
    /** The app has lost its access, and may not know it yet. */
    isEnded: z.boolean().optional(),
    replyItems,
  }),
  z.object({
    type: z.literal(TonConnectBridgeType.Injected),
    /** Of the page that made it, which may lie elsewhere than the app. */
    origin: z.string().optional(),
    replyItems,
  }),
]);
export type AppConnection = z.infer<typeof appConnectionCodec>;
export type RemoteConnection = Extract<AppConnection, { type: 'remote' }>;

export const isRemote = (connection: AppConnection): connection is RemoteConnection =>
  connection.type === TonConnectBridgeType.Remote;

export const connectedAppCodec = z.object({
  /** Of the last save, in milliseconds. */
  date: z.number(),
  name: z.string(),
  url: z.string(),
  iconUrl: z.string(),
  /** Its pages don't get their connection back by themselves. */
  autoConnectDisabled: z.boolean(),
  manifestUrl: z.string(),
});
export type ConnectedApp = z.infer<typeof connectedAppCodec>;

/** A request from the bridge that waits for the user. */
export const pendingRequestCodec = z.object({
  method: z.enum(['sendTransaction', 'signData']),
  /** JSON, as it arrived. */
  params: z.tuple([z.string()]),
  id: z.string(),
  /** The client id of the session that sent it. */
  from: z.string(),
});
export type PendingConnectRequest = z.infer<typeof pendingRequestCodec>;
