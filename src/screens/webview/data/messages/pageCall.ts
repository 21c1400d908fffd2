import { processColor } from 'react-native';
import { z } from 'zod';

const pageCallSchema = z.object({
  id: z.number().optional().catch(undefined),
  data: z.looseObject({ name: z.string(), args: z.unknown().optional() }),
});

/** What the interfaces post. It has an id where the page waits for an answer. */
export type PageCall = z.infer<typeof pageCallSchema>;

/** Null for any other text. */
export function readPageCall(text: string): PageCall | null {
  try {
    return pageCallSchema.safeParse(JSON.parse(text)).data ?? null;
  } catch {
    return null;
  }
}

/** "show" of "main-button.show". */
export const actionOf = ({ data }: PageCall) => data.name.split('.')[1];

/** Any other text would raise where it is drawn. */
export const colorSchema = z.string().refine((text) => typeof processColor(text) === 'number');
