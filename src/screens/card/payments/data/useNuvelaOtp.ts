import { queryOptions, useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { type Network, useNetwork } from '@/core/network';
import { readAnswer, UnreadableAnswerError } from '@/core/service/schemas';
import { queries } from '@/sync/cache/queries';
import { queryClient } from '@/sync/cache/queryClient';
import { openNuvelaToken } from '@/sync/card/nuvelaToken';
import { useOwner } from '@/sync/card/polling';
import { postToCardService, statusOf } from '@/sync/card/postToCardService';
import { NuvelaUserState, useNuvelaAccountStatus } from '@/sync/card/useNuvelaAccountStatus';
import { labelSchema } from '@/sync/jettons/fields';
import type { Address } from '@/ton/address';

const text = z.string();

const merchantInfoCodec = z.object({ dirtyName: labelSchema, cleanName: labelSchema.nullish() });

/**
 * What shows of a request, and nothing of a one-time code. The service may add words for type and status: a request that
 * doesn't fit would leave the one before on home, with "Accept".
 */
const inappOtpCodec = z.object({
  txnId: text,
  type: text,
  status: text.nullish(),
  expiresAt: text.nullish(),
  merchant: merchantInfoCodec.nullish(),
  /** Like the currency, a text for the eye. Nothing is computed from them. */
  amount: text.nullish(),
  currency: text.nullish(),
});
export type InappOtp = z.infer<typeof inappOtpCodec>;

const inappOtpResultCodec = z.object({ ok: z.boolean(), data: inappOtpCodec.nullish() });

/** Null when there is none, and for a token that is refused. */
export async function fetchPaymentOtp(token: string, isTestnet: boolean, timeout?: number): Promise<InappOtp | null> {
  try {
    const { body } = await postToCardService('/v2/user/otp/requests', { token }, isTestnet, timeout);
    const { ok, data = null } = readAnswer(inappOtpResultCodec, body, 'Invalid card payment');
    // It may say so for as long as no payment waits, and tells of the next one by its socket.
    if (!ok) throw new UnreadableAnswerError('The card service names no payment');
    return data;
  } catch (error) {
    if (statusOf(error) === 401) return null;
    throw error;
  }
}

const nuvelaOtpQuery = (address: string, { isTestnet }: Network) =>
  queryOptions({
    queryKey: queries.nuvela(address).otp,
    queryFn: async () => {
      const token = openNuvelaToken(address);
      return token ? fetchPaymentOtp(token, isTestnet) : null;
    },
    staleTime: 5000,
    refetchOnMount: true,
  });

export const refreshOtp = (address: string): Promise<void> =>
  queryClient.invalidateQueries({ queryKey: queries.nuvela(address).otp });

/** The one request that the card service has for a wallet's holder. Null for none; undefined until that is known. */
export function useNuvelaOtp(address: Address | string): InappOtp | null | undefined {
  const owner = useOwner(address);
  const status = useNuvelaAccountStatus(owner);
  const enabled = status?.state === NuvelaUserState.Ok && !!status.token;
  return useQuery({ ...nuvelaOtpQuery(owner, useNetwork()), enabled }).data;
}
