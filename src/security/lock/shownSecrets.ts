import { atom, useSetAtom } from 'jotai';
import { useEffect } from 'react';

/** How many parts of the open screens show secret words. */
export const shownSecretsAtom = atom(0);

/** Has the app covered whenever it is away, also without the lock: the task switcher keeps a picture of what it saw last. */
export function useShownSecrets(hasSecrets = true): void {
  const setCount = useSetAtom(shownSecretsAtom);
  useEffect(() => {
    if (!hasSecrets) return;
    setCount((count) => count + 1);
    return () => setCount((count) => count - 1);
  }, [hasSecrets, setCount]);
}
