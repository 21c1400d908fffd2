import { type ReactNode, useEffect, useState } from 'react';
import { after } from '@/core/calls/after';

interface WithDelayProps {
  /** In milliseconds. */
  delay: number;
  children: ReactNode;
}

/** Mounts its children after a while, so that the parts of a heavy screen come in one after another. */
export function WithDelay({ delay, children }: WithDelayProps) {
  const [isDue, setDue] = useState(false);
  useEffect(() => after(delay, () => setDue(true)), [delay]);
  return isDue ? children : null;
}
