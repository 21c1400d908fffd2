/*
 * Reads and posts what a wallet says of an app, and checks each answer against a schema before it
 * is handed on. The types come from the same schemas, so the two can't drift apart. Loose objects
 * let fields through that the service adds, while a missing or mistyped one makes the call fail.
 */
import { z } from 'zod';
import { getFromService, postToService } from '@/core/service/serviceApi';
import { CATALOGUE_TIMEOUT } from '@/sync/apps/catalogue';
import { queryClient } from '@/sync/cache/queryClient';
import { extensionStatsQuery } from '../../data/useExtensionStats';

// An `address` is the wallet's friendly text for the current network.

export const reportReasons = ['spam', 'scam', 'bug', 'offense'] as const;
/**
 * Follows from the list, which also feeds the schema of a report and the menu of reasons.
 */
export type ReportReason = (typeof reportReasons)[number];

const commentCodec = z.looseObject({ text: z.string(), images: z.array(z.string()) });
type Comment = z.infer<typeof commentCodec>;

const reviewCodec = z.looseObject({
  address: z.string(),
  rating: z.number(),
  createdAt: z.number(),
  updatedAt: z.number(),
  comment: commentCodec.nullable(),
});
export type ExtensionReview = z.infer<typeof reviewCodec>;
/**
 * The field has to be there. Null in it says that there is no review, which isn't an error.
 */
const reviewAnswer = z.object({ review: reviewCodec.nullable() });

const reportCodec = z.looseObject({
  _id: z.string(),
  url: z.string(),
  address: z.string(),
  type: z.enum(reportReasons),
  createdAt: z.number(),
  comment: commentCodec.nullable(),
});
export type ExtensionReport = z.infer<typeof reportCodec>;

/** What a wallet has said of an app before, if anything. */
export async function fetchExtensionReview(address: string, url: string): Promise<ExtensionReview | null> {
  // The app's address is encoded, as a "&" in it would otherwise start a new parameter. The
  // wallet's goes in as it is, so it has to be in the URL-safe form.
  const path = `/apps/reviews?url=${encodeURIComponent(url)}&address=${address}`;
  return (await getFromService(path, reviewAnswer, { invalid: 'Error fetching a review' })).review;
}

/** Takes the place of the wallet's earlier review. The app's rating is read again. */
export async function postExtensionReview(
  url: string,
  input: { rating: number; address: string; comment: Comment | null },
): Promise<ExtensionReview | null> {
  const options = { timeout: CATALOGUE_TIMEOUT, invalid: 'Error posting a review' };
  const { review } = await postToService('/apps/reviews', { url, input }, reviewAnswer, options);
  // Only after the service has accepted the review. It isn't awaited, so the caller doesn't wait
  // for the new rating.
  queryClient.invalidateQueries({ queryKey: extensionStatsQuery(url).queryKey });
  return review;
}

/**
 * An answer without a report fails, whereas one to a review may hold null.
 */
export async function postExtensionReport(
  url: string,
  input: { type: ReportReason; address: string; comment: Comment },
): Promise<ExtensionReport> {
  const options = { timeout: CATALOGUE_TIMEOUT, invalid: 'Error posting a report' };
  return (await postToService('/apps/reports', { url, input }, z.object({ report: reportCodec }), options)).report;
}
