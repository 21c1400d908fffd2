import { z } from 'zod';

/** What a web app says of itself. */
export const appManifestCodec = z.object({
  name: z.string(),
  /** The app's own address, to which proofs are bound. */
  url: z.string(),
  iconUrl: z.string(),
  termsOfUseUrl: z.string().optional(),
  privacyPolicyUrl: z.string().optional(),
});
export type AppManifest = z.infer<typeof appManifestCodec>;

/** Refuses a bare machine name: the first dot must stand inside the text. */
export function isValidDappDomain(domain: string): boolean {
  const dot = domain.indexOf('.');
  return dot > 0 && dot < domain.length - 1;
}
