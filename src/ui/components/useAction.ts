import { useRef, useState } from 'react';

type Action = () => unknown;

/** Runs one action at a time, and tells while it runs. Its failure is its own affair. */
export function useAction() {
  const [isRunning, setRunning] = useState(false);
  // Two presses can come before the first has been drawn.
  const taken = useRef(false);

  const run = async (action: Action) => {
    if (taken.current) return;
    taken.current = true;
    setRunning(true);
    await settled(action, () => {
      taken.current = false;
      setRunning(false);
    });
  };
  return [isRunning, run] as const;
}

async function settled(action: Action, then: () => void) {
  try {
    await action();
  } finally {
    then();
  }
}
