import { z } from 'zod';
import { errorText, warn } from '@/core/log';
import { queries } from '@/sync/cache/queries';
import { queryClient } from '@/sync/cache/queryClient';
import { postToCardService } from '@/sync/card/postToCardService';
import { type InappOtp, parseResponse, refreshOtp } from './useNuvelaOtp';

const resultSchema = z.discriminatedUnion('ok', [
  z.object({ ok: z.literal(true) }),
  z.object({
    ok: z.literal(false),
    error: z.enum([
      'not_confirmation_type',
      'expired',
      'already_rejected',
      'already_confirmed',
      'disabled_for_provider',
    ]),
  }),
]);

interface OtpAnswer {
  /** The request's `txnId`. */
  id: string;
  accept: boolean;
  token: string;
  isTestnet: boolean;
}

const statusAfter = (accept: boolean) => (accept ? 'CONFIRMED' : 'REJECTED');

export async function fetchOtpAnswer({ id, accept, token, isTestnet }: OtpAnswer) {
  const data = { id, status: statusAfter(accept) };
  const { status, body } = await postToCardService('/v2/user/otp/requests/confirm', { token, data }, isTestnet);
  if (status !== 200) throw new Error(`Request failed with status ${status}`);
  return parseResponse(resultSchema, body);
}

/** Sends one answer, and has the request read again whatever the service says. After a failure the user may try again. */
export async function onOtpAnswer({ address, ...answer }: OtpAnswer & { address: string }): Promise<void> {
  try {
    const { ok } = await fetchOtpAnswer(answer);
    // On a bad line the read can take long, and a settled payment would still offer "Decline".
    if (ok) {
      queryClient.setQueryData<InappOtp | null>(queries.nuvela(address).otp, (request) =>
        request?.txnId === answer.id ? { ...request, status: statusAfter(answer.accept) } : request,
      );
    }
    // Not waited for: a read is tried until it works.
    void refreshOtp(address);
  } catch (error) {
    warn(`Failed to answer a payment: ${errorText(error)}`);
  }
}
