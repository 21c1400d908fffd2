import { useState } from 'react';
import { asWritten } from '@/ui/format/isolate';
import type { SetComment } from '../../data/sendState';

/** The comment of a payment to this recipient, and its setter. */
export function useComment(initial: string | null | undefined, recipient: string): [comment: string, set: SetComment] {
  const [comment, setComment] = useState<{ text: string; target?: string }>({ text: asWritten(initial ?? '') });
  const set: SetComment = (text, target) => setComment({ text: asWritten(text), target });
  return [comment.target === undefined || comment.target === recipient ? comment.text : '', set];
}
