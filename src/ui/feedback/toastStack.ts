import { type After, after as byTimer } from '@/core/calls/after';
import { observable } from './observable';

/** How long a toast stays, in milliseconds. */
export const ToastDuration = { SHORT: 2000, DEFAULT: 3500, LONG: 6000 } as const;

export type ToastType = 'warning' | 'default' | 'error' | 'success';

export interface ToastProps {
  message: string;
  type: ToastType;
  /** In milliseconds; `ToastDuration.DEFAULT` when absent. */
  duration?: number;
  /** From the bottom edge of the screen; just above the safe area when absent. Moves the whole stack. */
  marginBottom?: number;
  /** Runs once, whatever takes the toast away. */
  onDestroy?: () => void;
}

export interface Toaster {
  /** In place of all others. */
  show(toast: ToastProps): void;
  /** Above the others. */
  push(toast: ToastProps): void;
  /** Takes the newest away. */
  pop(): void;
  clear(): void;
}

interface Entry {
  key: number;
  toast: ToastProps;
  callOff: () => void;
}

interface Stack {
  /** Oldest first. */
  entries: readonly Entry[];
  marginBottom?: number;
}

/** The oldest makes way. A web page can push them by the thousand. */
const MOST_TOASTS = 5;

export function createToastStack(after: After = byTimer) {
  const stack = observable<Stack>({ entries: [] });
  let count = 0;

  const replace = (next: Stack) => {
    const gone = stack.get().entries.filter((entry) => !next.entries.includes(entry));
    for (const entry of gone) entry.callOff();
    stack.set(next);
    // Last, since one may show the next toast.
    for (const { toast } of gone) toast.onDestroy?.();
  };
  const keep = (entries: readonly Entry[]) => replace({ ...stack.get(), entries });

  const add = (toast: ToastProps, below: readonly Entry[]) => {
    const key = ++count;
    const expire = () => keep(stack.get().entries.filter((entry) => entry.key !== key));
    const callOff = after(toast.duration || ToastDuration.DEFAULT, expire);
    replace({ entries: [...below, { key, toast, callOff }].slice(-MOST_TOASTS), marginBottom: toast.marginBottom });
  };

  const toaster: Toaster = {
    show: (toast) => add(toast, []),
    push: (toast) => add(toast, stack.get().entries),
    pop: () => keep(stack.get().entries.slice(0, -1)),
    clear: () => keep([]),
  };
  return { stack, toaster };
}
