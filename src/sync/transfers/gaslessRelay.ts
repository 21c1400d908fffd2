import { z } from 'zod';
import { networkName } from '@/core/network';
import { postToService } from '@/core/service/serviceApi';
import type { Address } from '@/ton/address';
import { HttpError } from '@/ton/client/http';

/** The refusals that the app has words for. An estimate knows the first two. */
export const GaslessSendError = { TryLater: 'try-later', NotEnough: 'not-enough', Cooldown: 'cooldown' } as const;

const relayMessageSchema = z.object({
  address: z.string(),
  /** Nanotons. */
  amount: z.string(),
  /** Bags of cells, in hex. */
  payload: z.string().nullish(),
  stateInit: z.string().nullish(),
});
export type GaslessRelayMessage = z.infer<typeof relayMessageSchema>;

const refusalSchema = z.object({ ok: z.literal(false), error: z.string() });

const estimateSchema = z.discriminatedUnion('ok', [
  z.object({
    ok: z.literal(true),
    relay_address: z.string(),
    /** Base units of the jetton. */
    commission: z.string(),
    from: z.string(),
    valid_until: z.number(),
    messages: z.array(relayMessageSchema),
  }),
  refusalSchema,
]);
export type GaslessEstimate = z.infer<typeof estimateSchema>;

const sendSchema = z.discriminatedUnion('ok', [z.object({ ok: z.literal(true) }), refusalSchema]);

export interface GaslessEstimateRequest {
  /** In raw form. */
  wallet_address: string;
  /** In hex, as is each `boc`. */
  wallet_public_key: string;
  messages: { boc: string }[];
}

/** What the relay wants for a jetton transfer, and the messages that it wants signed. Check them before that. */
export async function fetchGaslessEstimate(
  master: Address | string,
  isTestnet: boolean,
  data: GaslessEstimateRequest,
  signal?: AbortSignal,
): Promise<GaslessEstimate> {
  const path = `/gasless/${networkName({ isTestnet })}/estimate`;
  const request = { master: typeof master === 'string' ? master : master.toRawString(), data };
  const invalid = 'Invalid gasless estimate response';
  const estimate = await postToService(path, request, estimateSchema.nullish(), { signal, invalid });
  if (!estimate) throw new Error('Failed to fetch gasless estimate');
  return estimate;
}

/** Hands a signed request to the relay. For `openTransfers` alone. */
export async function fetchGaslessSend(
  body: { wallet_public_key: string; boc: string },
  isTestnet: boolean,
): Promise<z.infer<typeof sendSchema>> {
  const path = `/gasless/${networkName({ isTestnet })}/send`;
  const invalid = 'Invalid gasless send response';
  return postToService(path, body, sendSchema, { invalid, needsStatus200: true }).catch((error) => {
    const isOtherSuccess = error instanceof HttpError && error.status !== null && error.status < 300;
    throw isOtherSuccess ? new Error('Failed to fetch gasless send') : error;
  });
}
