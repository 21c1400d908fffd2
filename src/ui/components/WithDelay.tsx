import { type ReactNode, useEffect, useState } from 'react';

interface WithDelayProps {
  /** In milliseconds. */
  delay: number;
  children: ReactNode;
}

/** Mounts its children after a while, so that the parts of a heavy screen come in one after another. */
export function WithDelay({ delay, children }: WithDelayProps) {
  const [isDue, setDue] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setDue(true), delay);
    return () => clearTimeout(timer);
  }, [delay]);
  return isDue ? children : null;
}
