/*
 * Keeps, in memory, what is known of web apps and what people say of them, and serves it over the
 * service's routes. Each route finds its app through `appAt`, which brings the address to one form
 * and adds an empty entry when there is none. Reviews are held one for each reviewer and reports
 * as a plain list of types; the catalogue route works out the rating and the counts from them on
 * each call.
 */
import { z } from 'zod';
import { beginCell } from '@/ton/cell/Builder';
import { appOrigin } from '../hosts';
import { keep, readAddress, readBody, readPart } from '../requests';
import { type Call, Reply, service } from '../service';
import { iconPath } from './drawings';

/**
 * Serves both as the check on a new report and as the keys of the summary, so a reason added here
 * appears in both.
 */
const reasons = ['spam', 'scam', 'bug', 'offense'] as const;
const comment = z.object({ text: z.string(), images: z.array(z.string()) });
const newReview = z.object({
  url: z.url(),
  input: z.object({ rating: z.int().min(1).max(5), address: z.string(), comment: comment.nullable() }),
});
/**
 * A report needs a comment with some text, whereas a review may have an empty comment or null.
 */
const newReport = z.object({
  url: z.url(),
  input: z.object({ type: z.enum(reasons), address: z.string(), comment: comment.extend({ text: z.string().min(1) }) }),
});
const entry = z.object({ url: z.url(), metadata: z.record(z.string(), z.unknown()).nullable() });

type Review = z.infer<typeof newReview>['input'] & { createdAt: number; updatedAt: number };

interface App {
  metadata: Record<string, unknown> | null;
  /** By the raw form of the reviewer's address. */
  reviews: Map<string, Review>;
  /**
   * The types alone, repeats included, as the summary needs no more. The full report is handed to
   * `keep`.
   */
  reports: (typeof reasons)[number][];
}

/** By the address as a parser writes it. */
type State = Map<string, App>;

export const sampleNotes = { name: 'Sample notes', url: `${appOrigin('extension')}/` };

function sampleNotesMetadata() {
  const { name, url } = sampleNotes;
  const picture = appOrigin('service') + iconPath('owl');
  return {
    title: name,
    url,
    color: null,
    description: 'Notes that only your wallet opens',
    image: { blurhash: '00Q0XX', preview256: picture },
    originalImage: picture,
    extension: beginCell().storeRef(beginCell().storeStringTail(url).endCell()).storeBit(false).endCell().toBase64(),
  };
}

function appAt(state: State, url: string | null): App {
  const { href } = readPart('url', () => new URL(url ?? ''));
  // Reading adds an entry as well, so callers get an app they can change in place.
  if (!state.has(href)) state.set(href, { metadata: null, reviews: new Map(), reports: [] });
  return state.get(href)!;
}

/**
 * The raw form is the same for the bounceable and non-bounceable spellings, so one wallet can't
 * count as two reviewers.
 */
const reviewerOf = (text: string | null) => readAddress(text ?? '').address.toRawString();

/** What the maker knows of web apps, and what people say of them. `received` gives each "report". */
export const catalogue = service({
  name: 'catalogue',
  host: 'service',
  state: (): State =>
    new Map([[sampleNotes.url, { metadata: sampleNotesMetadata(), reviews: new Map(), reports: [] }]]),
  routes: {
    'GET /apps/metadata': ({ state, query }) => appAt(state, query.get('url')).metadata ?? new Reply(204, ''),

    'GET /apps/catalog': ({ state, query }) => {
      const url = query.get('url');
      const { metadata, reviews, reports } = appAt(state, url);
      const stars = [...reviews.values()].reduce((sum, { rating }) => sum + rating, 0);
      const countOf = (reason: string) => reports.filter((type) => type === reason).length;
      // `url` goes back as it was asked for, not in the form used as the key. `extension` is null
      // unless the metadata brings its own. Without reviews the rating is 0, as `&&` stops before
      // dividing by zero; stars of 5 and 2 give 3.5.
      return {
        extension: {
          url,
          ...(metadata ? { metadata: { extension: null, ...metadata }, verified: true } : { metadata: null }),
          reportsSummary: Object.fromEntries(reasons.map((reason) => [reason, countOf(reason)])),
          rating: reviews.size && stars / reviews.size,
          reviewsCount: reviews.size,
        },
      };
    },

    'GET /apps/reviews': ({ state, query }) => ({
      review: appAt(state, query.get('url')).reviews.get(reviewerOf(query.get('address'))) ?? null,
    }),

    'POST /apps/reviews': (call) => {
      const { url, input } = readBody(newReview, call);
      const { reviews } = appAt(call.state, url);
      const reviewer = reviewerOf(input.address);
      const now = call.world.now();
      // A second review by the same address takes the place of the first, but keeps its first
      // `createdAt`.
      const review = { ...input, createdAt: reviews.get(reviewer)?.createdAt ?? now, updatedAt: now };
      reviews.set(reviewer, review);
      return { review };
    },

    'POST /apps/reports': (call) => {
      const { url, input } = readBody(newReport, call);
      readAddress(input.address);
      // `push` returns the new length, so an app's first report gets `_id` "1". Nothing is looked
      // up by address here: two reports from one wallet count twice.
      const number = appAt(call.state, url).reports.push(input.type);
      const report = { _id: `${number}`, url, ...input, createdAt: call.world.now() };
      keep(call.world, 'report', report);
      return { report };
    },
  },
  controls: {
    /** Says what the catalogue knows of an app from now on; with null, nothing. */
    catalogueApp: (call: Call<State, z.input<typeof entry>>) => {
      const { url, metadata } = readBody(entry, call);
      // Replaces the metadata alone; reviews and reports of the app stay.
      appAt(call.state, url).metadata = metadata;
      return {};
    },
  },
});
