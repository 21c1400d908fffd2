import { z } from 'zod';
import type { ConnectItemReply } from './connectRecords';

export const CURRENT_PROTOCOL_VERSION = 2;
export const MIN_PROTOCOL_VERSION = 2;

export const CHAIN = { MAINNET: '-239', TESTNET: '-3' } as const;
export const chainOf = (isTestnet: boolean) => (isTestnet ? CHAIN.TESTNET : CHAIN.MAINNET);

/** A number means the same in every kind of answer. Those of the manifest belong to connect events alone. */
export const ErrorCodes = {
  UNKNOWN_ERROR: 0,
  BAD_REQUEST_ERROR: 1,
  MANIFEST_NOT_FOUND_ERROR: 2,
  MANIFEST_CONTENT_ERROR: 3,
  UNKNOWN_APP_ERROR: 100,
  USER_REJECTS_ERROR: 300,
  METHOD_NOT_SUPPORTED: 400,
} as const;
export type ErrorCode = (typeof ErrorCodes)[keyof typeof ErrorCodes];

export const isHexString = (text: string): boolean => /^[0-9a-f]+$/i.test(text) && text.length % 2 === 0;

/** What the wallet says of itself. */
export interface DeviceInfo {
  platform: string;
  appName: string;
  appVersion: string;
  maxProtocolVersion: number;
  features: unknown[];
}

export interface ConnectEvent {
  event: 'connect';
  payload: { items: ConnectItemReply[]; device: DeviceInfo };
  /** None over the bridge: an app drops a later event whose id isn't above it. */
  id?: number;
}

/** The event that refuses a connection. It is sent as it stands. */
export class ConnectEventError {
  readonly event = 'connect_error';
  readonly payload: { code: ErrorCode; message?: string };
  readonly id: number;

  constructor(code: ErrorCode = ErrorCodes.UNKNOWN_ERROR, message?: string, id = 0) {
    this.payload = { code, message };
    this.id = id;
  }
}

export const invalidNetwork = new ConnectEventError(ErrorCodes.BAD_REQUEST_ERROR, 'Invalid network');

export const disconnectEvent = (id: number) => ({ event: 'disconnect', id, payload: {} }) as const;

/** The error answer to a request of any method. */
export class SendTransactionError {
  readonly id: string;
  readonly error: { code: ErrorCode; message: string };

  constructor(id: string, code: ErrorCode, message: string) {
    this.id = id;
    this.error = { code, message };
  }
}

/** The `id` is the request's own, as text. */
export type RpcAnswer = { id: string; result: unknown } | SendTransactionError;

export const connectItemCodec = z.discriminatedUnion('name', [
  z.object({ name: z.literal('ton_addr'), network: z.unknown().optional() }),
  z.object({ name: z.literal('ton_proof'), payload: z.string() }),
]);

/** What a link or a code may ask for. */
export const connectRequestCodec = z.object({ manifestUrl: z.string(), items: z.array(connectItemCodec) });

/** Pages may ask for more kinds of item than links. */
export interface ConnectRequest {
  manifestUrl: string;
  items: { name: string; payload?: string; network?: unknown }[];
}

/** Most apps name no network, and take a wallet of either. */
export const asksOtherNetwork = ({ items }: ConnectRequest, isTestnet: boolean): boolean =>
  items.some((item) => !!item?.network && item.network !== chainOf(isTestnet));

export function checkProtocolVersionCapability(version: unknown): asserts version is number {
  if (typeof version === 'number' && version >= MIN_PROTOCOL_VERSION) return;
  throw new Error(`Protocol version ${version} is not supported by the wallet app`);
}

const filledRequest = z.object({ manifestUrl: z.string().min(1), items: z.array(z.unknown()).min(1) });

/** The items themselves are judged where they are answered. */
export function verifyConnectRequest(request: unknown): asserts request is ConnectRequest {
  if (!filledRequest.safeParse(request).success) throw new Error('Wrong request data');
}

export const requestIdCodec = z.union([z.number(), z.string()]).transform(String);

/** A request with a question for the user. Its one parameter is JSON. */
const questionCodec = z.object({
  method: z.enum(['sendTransaction', 'signData']),
  params: z.tuple([z.string()]),
  id: requestIdCodec,
});
export type Question = z.infer<typeof questionCodec>;

export const tonconnectRpcReqScheme = z.union([
  questionCodec,
  z.object({ method: z.literal('disconnect'), id: requestIdCodec }),
]);

/** `bytes` and `cell` are Base64. It goes back to the app as it came, with any further members. */
export type SignDataPayload =
  { type: 'text'; text: string } | { type: 'binary'; bytes: string } | { type: 'cell'; schema: string; cell: string };
