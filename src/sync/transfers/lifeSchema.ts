import { z } from 'zod';
import { type Life, nextLife } from './transferLife';

/** A stored life is read after a restart, when nobody waits for the transfer any more. */
export const lifeSchema = <Word extends z.ZodType>(word: Word) => {
  const fields = z.object({
    stage: z.enum(['sending', 'taken', 'unknown', 'givenUp', 'landed', 'failed']),
    isWrittenOff: z.boolean().optional(),
    isForPage: z.boolean().optional(),
    unread: word.optional(),
    awaitsEntry: z.boolean().optional(),
  });
  return z.codec(fields, z.custom<Life<z.output<Word>>>(), {
    decode: (life) => nextLife(life as Life<z.output<Word>>, { type: 'restarted' }),
    encode: (life) => life as z.output<typeof fields>,
  });
};

/** The first change of a stored transfer's form after a release raises this, and brings older records up to date below. */
const VERSION = 1 as const;

/** What both chains store of their transfers, with the version of its form. */
export const versioned = <Schema extends z.ZodType>(schema: Schema) =>
  z.codec(z.object({ version: z.literal(VERSION), record: z.custom<z.input<Schema>>() }), schema, {
    decode: ({ record }) => record,
    encode: (record) => ({ version: VERSION, record }) as const,
  });
