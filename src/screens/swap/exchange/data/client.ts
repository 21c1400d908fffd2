/*
 * Talks to the exchange's relay: it lists currencies, asks for estimates, and creates, reads,
 * lists and closes orders. Each call names a schema for its answer. Most run through `orFail`,
 * which logs a failure and rethrows it in a common form; the estimate does so itself, because a
 * refusal with limits has to become a `ChangellyLimitError`. An answer can also be a refusal with
 * `ok: false`, so the calls that use the envelope check `ok` before they go on. `failureText`
 * finally puts an error into words for the user.
 */
import { z } from 'zod';
import { trackMaestraSwapped } from '@/core/analytics/marketing';
import { captureError, errorText } from '@/core/log';
import { readableItems, UnreadableAnswerError } from '@/core/service/schemas';
import { getFromService, postToService } from '@/core/service/serviceApi';
import { t } from '@/i18n/t';
import {
  type ChangellyCreatedTransaction,
  type ChangellyCurrency,
  type ChangellyEstimate,
  type ChangellyTransaction,
  changellyCreateTransactionCodec,
  changellyCurrencyCodec,
  changellyEstimateCodec,
  changellyTransactionCodec,
} from '@/sync/exchange/orderRecords';
import { HttpError } from '@/ton/client/http';

/** The amount lies outside of what the exchange takes. */
export class ChangellyLimitError extends Error {
  /**
   * `limits` is kept unparsed. `nudgedLimit` checks its shape on reading, so an odd one costs the
   * suggested amount but not the error.
   */
  constructor(
    message: string,
    /** As it came. */
    readonly limits: unknown,
    readonly limitType: 'min' | 'max',
    readonly errorCode = 'changelly_api_error',
  ) {
    super(message);
    this.name = 'ChangellyLimitError';
  }
}

export interface CreateRequest {
  fromCurrency: string;
  toCurrency: string;
  /** The chain of the currency that is paid in. */
  network: string;
  amount: string;
  /** The same key gives the same order. */
  idempotencyKey: string;
  /** Gets the payout. */
  wallet: string;
  quillonID?: string;
  isTestnet: boolean;
}

export interface ListFilter {
  limit?: number;
  offset?: number;
  status?: string;
}

/**
 * The literal `ok` tells a refusal from an answer, and TypeScript gives access to `data` only
 * after a check of it.
 */
const failure = z.object({ ok: z.literal(false), error: z.string(), message: z.string() });
const envelope = <Shape extends z.ZodRawShape>(shape: Shape) =>
  z.discriminatedUnion('ok', [z.object({ ok: z.literal(true), ...shape }), failure]);

/**
 * The estimate has a frame of its own, without `ok`. Its quotes are a list, of which the first is
 * used, and an empty list gives undefined.
 */
const estimateAnswer = z.object({ id: z.string(), jsonrpc: z.string(), result: z.array(changellyEstimateCodec) });
const detailsAnswer = envelope({ data: changellyTransactionCodec });
const resolveAnswer = envelope({});

const options = { timeout: 15_000, needsStatus200: true, invalid: 'Invalid response format' };

export const fetchChangellyCurrencies = (currencyTo: string): Promise<ChangellyCurrency[]> =>
  orFail('fetchChangellyCurrencies', { currencyTo }, () =>
    getFromService(
      `/changelly/currencies?currencyTo=${encodeURIComponent(currencyTo)}`,
      // An exchange that takes nothing is out of order, and its list would load for good.
      readableItems(changellyCurrencyCodec).refine((currencies) => currencies.length > 0),
      options,
    ),
  );

/** Undefined when the exchange answers without a quote. */
export async function fetchChangellyEstimate(
  toCurrency: string,
  fromCurrency: string,
  amount: string,
): Promise<ChangellyEstimate | undefined> {
  const request = { toCurrency, fromCurrency, amount };
  try {
    return (await postToService('/changelly/estimate', request, estimateAnswer, options)).result[0];
  } catch (error) {
    log(error, 'fetchChangellyEstimate', request);
    // Without a readable body this is an empty object, so `ok` is undefined and the error goes on
    // as a common failure.
    const { ok, limits, message = '', error: code } = refusalIn(error);
    if (ok !== false || !limits) throw commonFailure(error);
    // Which limit was hit is told only by the words: "Minimum amount is 25" gives 'min', and a
    // text without either word, even an absent one, gives 'max'. The result later picks the entry
    // of `limits`, so the two have to agree. An undefined `code` lets the constructor's default
    // apply.
    const limitType = /minimal|minimum/i.test(message) ? 'min' : 'max';
    throw new ChangellyLimitError(message || 'Amount exceeds limits', limits, limitType, code);
  }
}

export async function createChangellyTransaction(request: CreateRequest): Promise<ChangellyCreatedTransaction> {
  const { fromCurrency, toCurrency } = request;
  // The log's extra data names just the two currencies. The payout address, the amount and the key
  // stay out of it.
  const created = await orFail('createChangellyTransaction', { fromCurrency, toCurrency }, () =>
    postToService('/changelly/transaction/create', request, changellyCreateTransactionCodec, options),
  );
  // Reached only when the order exists, as a failed call has thrown by now. Orders on testnet are
  // not counted.
  if (!request.isTestnet) {
    trackMaestraSwapped({
      amountFrom: request.amount,
      currencyFrom: fromCurrency,
      amountTo: created.amountTo,
      currencyTo: toCurrency,
      walletID: request.wallet,
      quillonID: request.quillonID,
      transactionID: created.id,
    });
  }
  return created;
}

export const fetchChangellyTransactionDetails = (request: { transactionId: string }): Promise<ChangellyTransaction> =>
  orFail('fetchChangellyTransactionDetails', request, async () => {
    const answer = await postToService('/changelly/transaction/details', request, detailsAnswer, options);
    // The relay says it with status 200.
    if (!answer.ok) throw new HttpError(answer.error, 404, answer);
    // Another order would bring another deposit address and amount, so a wrong id counts as an
    // unreadable answer.
    if (answer.data.id !== request.transactionId) throw new UnreadableAnswerError('The exchange names another order');
    return answer.data;
  });

/** Closes an order. `wallet` is the one that it pays out to. */
export const resolveChangellyTransaction = (request: { wallet: string; transactionId: string }): Promise<void> =>
  orFail('resolveChangellyTransaction', { transactionId: request.transactionId }, async () => {
    const answer = await postToService('/changelly/transaction/resolve', request, resolveAnswer, options);
    // The thrown error takes the answer along as its body, where `refusalIn` finds the relay's
    // text again.
    if (!answer.ok) throw new HttpError(answer.error, 409, answer);
  });

interface ListRequest extends ListFilter {
  wallet: { ton: string; solana?: string };
  /** Raises if one of the orders can't be read, which otherwise hides that one alone. */
  needsAll?: boolean;
}

/** The orders that pay out to either address. */
export const fetchChangellyUserTransactions = ({
  wallet,
  needsAll = false,
  ...filter
}: ListRequest): Promise<ChangellyTransaction[]> =>
  orFail('fetchChangellyUserTransactions', filter, async () => {
    // Built anew for each call, because `needsAll` decides whether an unreadable order raises or
    // is left out.
    const listAnswer = envelope({ data: readableItems(changellyTransactionCodec, () => needsAll) });
    const answer = await postToService('/changelly/transactions', { wallet, ...filter }, listAnswer, options);
    if (!answer.ok) throw new Error(answer.message || answer.error);
    return answer.data;
  });

/**
 * Runs a call and passes its result through. The log gets the error as it was thrown, before
 * `commonFailure` replaces it; `place` names the caller there.
 */
async function orFail<Result>(place: string, extra: object, call: () => Promise<Result>): Promise<Result> {
  try {
    return await call();
  } catch (error) {
    log(error, place, extra);
    throw commonFailure(error);
  }
}

const statusOf = (error: unknown) => (error instanceof HttpError ? (error.status ?? undefined) : undefined);
/**
 * An error can carry a success status: 204 / 100 is cut to 2. One without a status counts as 0 and
 * is no success.
 */
const isOtherSuccess = (error: unknown) => Math.floor((statusOf(error) ?? 0) / 100) === 2;

const log = (error: unknown, place: string, extra: object) =>
  captureError(error, place, { ...extra, statusCode: statusOf(error) });

/**
 * A field of the wrong type becomes undefined by itself, so a number in `error` doesn't cost the
 * `limits` next to it.
 */
const maybeText = z.string().optional().catch(undefined);
const refusal = z.object({ ok: z.unknown(), error: maybeText, message: maybeText, limits: z.unknown() }).partial();
/**
 * For an error that is no `HttpError` this parses `false`, which fails and gives the empty object.
 */
const refusalIn = (error: unknown) => refusal.safeParse(error instanceof HttpError && error.body).data ?? {};

/** Its text is the relay's own, if that has sent one. */
function commonFailure(error: unknown) {
  if (error instanceof UnreadableAnswerError) return error;
  // The status and the body are carried over, so that `failureText` can still read the relay's
  // words from the new error.
  return new HttpError(
    isOtherSuccess(error) ? 'Request failed' : refusalIn(error).error || errorText(error) || 'Unknown error occurred',
    statusOf(error),
    error instanceof HttpError ? error.body : undefined,
  );
}

/** A failure in words for the user: what the relay itself has said, or else that it can't be reached. */
export function failureText(error: unknown): string {
  // A `ChangellyLimitError` is neither of these, so it goes to `errorText` and not to the advice
  // about the connection.
  const isOfCall = error instanceof HttpError || error instanceof UnreadableAnswerError;
  return refusalIn(error).error || (isOfCall ? t('common.checkInternetConnection') : errorText(error));
}
