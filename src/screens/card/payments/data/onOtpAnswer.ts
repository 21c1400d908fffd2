import { z } from 'zod';
import { errorText, warn } from '@/core/log';
import { readAnswer } from '@/core/service/schemas';
import { queries } from '@/sync/cache/queries';
import { queryClient } from '@/sync/cache/queryClient';
import { postToCardService } from '@/sync/card/postToCardService';
import { isUnanswered } from '@/ton/client/http';
import { fetchPaymentOtp, type InappOtp, refreshOtp } from './useNuvelaOtp';

const resultSchema = z.discriminatedUnion('ok', [
  z.object({ ok: z.literal(true) }),
  z.object({ ok: z.literal(false), error: z.string() }),
]);

/** The payment is held for minutes, and its holder can try again: the service takes one answer only. */
const LONGEST_MS = 10_000;
const LONGEST_CHECK_MS = 5000;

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
  const { status, body } = await postToCardService(
    '/v2/user/otp/requests/confirm',
    { token, data },
    isTestnet,
    LONGEST_MS,
  );
  if (status !== 200) throw new Error(`Request failed with status ${status}`);
  return readAnswer(resultSchema, body, 'Invalid answer to a card payment');
}

/** It may be the reply alone that was lost. */
async function hasCounted({ id, accept, token, isTestnet }: OtpAnswer): Promise<boolean> {
  const request = await fetchPaymentOtp(token, isTestnet, LONGEST_CHECK_MS).catch(() => null);
  return request?.txnId === id && request.status === statusAfter(accept);
}

type Outcome = 'taken' | 'refused' | 'unreachable';

/** Sends one answer, and says what the service has made of it. The request is read again in any case. */
export async function onOtpAnswer({ address, ...answer }: OtpAnswer & { address: string }): Promise<Outcome> {
  const outcome = await fetchOtpAnswer(answer).then(
    (result): Outcome => {
      const isKnown = !result.ok && result.error === (answer.accept ? 'already_confirmed' : 'already_rejected');
      return result.ok || isKnown ? 'taken' : 'refused';
    },
    async (error): Promise<Outcome> => {
      warn(`Failed to answer a payment: ${errorText(error)}`);
      if (await hasCounted(answer)) return 'taken';
      return isUnanswered(error) ? 'unreachable' : 'refused';
    },
  );
  // On a bad line the read can take long, and a settled payment would still offer "Decline".
  if (outcome === 'taken') {
    queryClient.setQueryData<InappOtp | null>(queries.nuvela(address).otp, (request) =>
      request?.txnId === answer.id ? { ...request, status: statusAfter(answer.accept) } : request,
    );
  }
  // Not waited for: a read is tried until it works.
  void refreshOtp(address);
  return outcome;
}
