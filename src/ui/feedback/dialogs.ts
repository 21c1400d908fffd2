import type { ReactElement } from 'react';
import { after } from '@/core/calls/after';
import { observable } from './observable';
import { once } from './once';

/** How long a dialog takes to come or go, in milliseconds. */
export const dialogFade = 180;

export interface DialogProps {
  /** What a screen reader calls it. */
  label: string;
  view: ReactElement;
  /** For a tap outside and the back key. Without it only the dialog's own buttons close it. */
  onDismiss?: () => void;
  /** Whether the rest of the screen is dimmed; it is unless this says no. */
  dims?: boolean;
  /** For dialogs of the lock screen itself: they are shown while the app is locked. */
  overLock?: boolean;
}

export interface Dialog extends DialogProps {
  key: number;
  isClosing: boolean;
}

/** Everything that lies above the screens, the newest last. */
export const dialogs = observable<readonly Dialog[]>([]);

let count = 0;

export interface DialogHandle {
  /** Gives it other content in place. Answers whether it was still open. */
  update(props: DialogProps): boolean;
  /** Answers whether it was still open: what a press on a closing dialog asks for must not happen twice. */
  close(): boolean;
  /** Takes it away without a fade. */
  remove(): void;
  /** Fulfilled when it has gone. */
  gone: Promise<void>;
}

export function openDialog(props: DialogProps): DialogHandle {
  const key = ++count;
  let isOpen = true;
  let tellGone = () => {};
  const gone = new Promise<void>((resolve) => {
    tellGone = resolve;
  });
  const change = (values: Partial<Dialog>) =>
    dialogs.set(dialogs.get().map((dialog) => (dialog.key === key ? { ...dialog, ...values } : dialog)));
  const remove = () => {
    isOpen = false;
    dialogs.set(dialogs.get().filter((dialog) => dialog.key !== key));
    tellGone();
  };

  dialogs.set([...dialogs.get(), { ...props, key, isClosing: false }]);
  return {
    update(next) {
      if (isOpen) change(next);
      return isOpen;
    },
    close() {
      if (!isOpen) return false;
      isOpen = false;
      change({ isClosing: true });
      after(dialogFade, remove);
      return true;
    },
    remove,
    gone,
  };
}

/** Takes all of them away, unanswered. They outlive a reboot, and are meant for the one who uses the phone now. */
export const dropDialogs = (): void => dialogs.set([]);

/** How many hold the dialogs back. */
export const covers = observable(0);

/**
 * Hides every dialog, also those that open later, until the answered function is called. Then they are back as they
 * were. For whatever must be alone on the screen, such as the app lock; its own dialogs say `overLock`.
 */
export function coverDialogs(): () => void {
  covers.set(covers.get() + 1);
  return once(() => covers.set(covers.get() - 1));
}
