import { z } from 'zod';
import { fromBase64 } from '@/ton/bytes';

/** A text that `read` turns into a value; what it refuses fails the check. */
export const textOf = <Value>(read: (text: string) => Value) =>
  z.string().transform((text, context): Value => {
    try {
      return read(text);
    } catch (error) {
      context.issues.push({ code: 'custom', message: String(error), input: text });
      return z.NEVER;
    }
  });

export const base64Schema = textOf(fromBase64);

/** Something has come, and it can't be read. A newer server may never again send what this app knows. */
export class UnreadableAnswerError extends Error {}

/** What the schema makes of an answer. Raises an `UnreadableAnswerError` for one that it refuses. */
export function readAnswer<Schema extends z.ZodType>(schema: Schema, sent: unknown, invalid: string): z.output<Schema> {
  const answer = schema.safeParse(sent);
  if (!answer.success) throw new UnreadableAnswerError(invalid);
  return answer.data;
}

/** The entries that can be read: one that can't hides none of the others. What is no record is refused. */
export const readableRecord = <Schema extends z.ZodType>(entry: Schema) =>
  z.record(z.string(), z.unknown()).transform((sent): Record<string, z.output<Schema>> => {
    const entries = Object.entries(sent).map(([key, member]) => [key, entry.safeParse(member)] as const);
    return Object.fromEntries(entries.flatMap(([key, result]) => (result.success ? [[key, result.data]] : [])));
  });

/** The same for what the device has stored: what is no record reads as an empty one. */
export const tolerantRecord = <Schema extends z.ZodType>(entry: Schema) => readableRecord(entry).catch({});

/**
 * The items that can be read: one that can't hides none of the others. What is no list is refused, and so is a list without
 * an item that it needs, as `isNeeded` tells of what was sent.
 */
export const readableItems = <Schema extends z.ZodType>(item: Schema, isNeeded?: (sent: unknown) => boolean) =>
  z.array(z.unknown()).transform((sent, context): z.output<Schema>[] =>
    sent.flatMap((member) => {
      const { success, data, error } = item.safeParse(member);
      if (success) return [data];
      if (isNeeded?.(member)) context.issues.push({ code: 'custom', message: error.message, input: member });
      return [];
    }),
  );

/** The same for what the device has stored: what is no list reads as an empty one. */
export const tolerantList = <Schema extends z.ZodType>(item: Schema) => readableItems(item).catch([]);
