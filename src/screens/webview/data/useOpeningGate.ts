import { useState } from 'react';
import { AppState } from 'react-native';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useIsPasscodeAsked } from '@/security/keys/KeysAuthProvider';

/** How long a page that was turned away has to keep quiet. */
const QUIET_MS = 2000;

/**
 * A page runs on while it is covered, and needs no tap to follow a link. It opens one thing at a time, and only while it
 * is in sight. One that asks in a loop stays shut out, or the user would never get back to the close button.
 */
export function createOpeningGate() {
  let isOpening = false;
  let refusedAt = Number.NEGATIVE_INFINITY;
  return async (isInSight: boolean, open: () => unknown): Promise<void> => {
    const now = performance.now();
    if (!isInSight || isOpening || now - refusedAt < QUIET_MS) {
      refusedAt = now;
      return;
    }
    isOpening = true;
    try {
      await open();
    } finally {
      isOpening = false;
    }
  };
}

/** Gives what runs, or drops, a page's wish to open a screen, a sheet or another app. */
export function useOpeningGate(): (open: () => unknown) => void {
  const { base } = useTypedNavigation();
  const isPasscodeAsked = useIsPasscodeAsked();
  const [gate] = useState(createOpeningGate);
  return (open) => gate(base.isFocused() && !isPasscodeAsked && AppState.currentState !== 'background', open);
}
