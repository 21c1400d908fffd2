import { useState } from 'react';
import { asWritten } from '@/ui/format/isolate';
import type { SetComment } from '../../data/sendState';

/**
 * The comment of a payment to this recipient as its field has it, the setter, and the comment as it is sent: a memo that was
 * pasted with a line break would name no account of an exchange. Whoever gave the initial text gets it back to the letter.
 */
export function useComment(
  initial: string | null | undefined,
  recipient: string,
): [comment: string, set: SetComment, sent: string] {
  const given = asWritten(initial ?? '');
  const [comment, setComment] = useState<{ text: string; target?: string }>({ text: given });
  const set: SetComment = (text, target) => setComment({ text: asWritten(text), target });
  const text = comment.target === undefined || comment.target === recipient ? comment.text : '';
  return [text, set, text === given ? text : text.trim()];
}
