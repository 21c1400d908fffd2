import { z } from 'zod';
import { parseUrl } from '@/core/links/urls';
import { captureError } from '@/core/log';
import { getFromService } from '@/core/service/serviceApi';

/** How long the catalogue may take, in milliseconds. It may have to visit the app first. */
export const CATALOGUE_TIMEOUT = 15_000;

const appDataSchema = z.looseObject({
  title: z.string(),
  url: z.string(),
  color: z.string().nullable(),
  description: z.string().nullable(),
  image: z.looseObject({ blurhash: z.string(), preview256: z.string() }).nullable(),
  originalImage: z.string().nullable(),
  /** The cell of an app link in Base64, if the app runs inside the wallet too. */
  extension: z.string().nullish(),
});
/** What the catalogue says of a web app. */
export type AppData = z.infer<typeof appDataSchema>;

/** An entry that says less reads as none. A page in its place, as of a service under repair, says nothing of the app. */
const answerSchema = z.union([appDataSchema, z.looseObject({}).transform(() => null)]).nullable();

const statsSchema = z.looseObject({
  url: z.string(),
  metadata: appDataSchema.extend({ extension: z.string().nullable() }).nullable(),
  verified: z.boolean().optional(),
  reportsSummary: z.looseObject({ spam: z.number(), scam: z.number(), bug: z.number(), offense: z.number() }),
  rating: z.number(),
  reviewsCount: z.number(),
});
export type ExtensionStats = z.infer<typeof statsSchema>;

/** Null for an app that the catalogue doesn't know. Raises when it can't be asked. */
export async function fetchAppData(link: string): Promise<AppData | null> {
  const url = parseUrl(link);
  if (!url) {
    captureError(new Error('Invalid URL'), 'fetchAppData', { link });
    return null;
  }
  const path = `/apps/metadata?url=${encodeURIComponent(url.href)}`;
  return getFromService(path, answerSchema, { timeout: CATALOGUE_TIMEOUT });
}

export async function fetchExtensionStats(url: string): Promise<ExtensionStats> {
  const { extension } = await getFromService(
    `/apps/catalog?url=${encodeURIComponent(url)}`,
    z.object({ extension: statsSchema }),
    { timeout: CATALOGUE_TIMEOUT, invalid: 'Error fetching extension' },
  );
  return extension;
}
