import { type After, after as byTimer } from '@/core/calls/after';
import { observable } from '@/ui/feedback/observable';

export const PasscodeKey = {
  One: '1',
  Two: '2',
  Three: '3',
  Four: '4',
  Five: '5',
  Six: '6',
  Seven: '7',
  Eight: '8',
  Nine: '9',
  Zero: '0',
  Backspace: 'backspace',
  LeftActionKey: 'leftActionKey',
} as const;
export type PasscodeKey = (typeof PasscodeKey)[keyof typeof PasscodeKey];

export interface PasscodeEntry {
  digits: string;
  hasError: boolean;
  isLoading: boolean;
}

interface Owner {
  passcodeLength: number;
  /** Raises an error for a wrong code. */
  onEntered: (passcode: string) => Promise<void>;
  withLoader?: boolean;
}

/** From an answer to the empty pad. */
const clearsAfter = 1500;

/** What has been typed on one pad. Complete codes go to the owner, one at a time. */
export function createPasscodeEntry(after: After = byTimer) {
  const entry = observable<PasscodeEntry>({ digits: '', hasError: false, isLoading: false });
  const change = (part: Partial<PasscodeEntry>) => entry.set({ ...entry.get(), ...part });
  let isWithOwner = false;
  let callOffClearing = () => {};

  const clear = () => {
    callOffClearing();
    change({ digits: '', hasError: false });
  };

  const submit = async (passcode: string, { onEntered, withLoader = false }: Owner) => {
    // Opening a key takes a while. A second answer would come for a code that is no longer on the pad.
    if (isWithOwner) return;
    isWithOwner = true;
    change({ isLoading: withLoader });
    const isWrong = await onEntered(passcode).then(
      () => false,
      () => true,
    );
    isWithOwner = false;
    change({ hasError: isWrong, isLoading: false });
    callOffClearing();
    callOffClearing = after(clearsAfter, clear);
  };

  const press = (key: Exclude<PasscodeKey, 'leftActionKey'>, owner: Owner) => {
    const { digits, hasError, isLoading } = entry.get();
    if (isLoading) return;
    callOffClearing();
    if (key === PasscodeKey.Backspace) return change({ digits: digits.slice(0, -1), hasError: false });

    const passcode = ((hasError ? '' : digits) + key).slice(0, owner.passcodeLength);
    change({ digits: passcode, hasError: false });
    // Lets the last dot show first: the owner's work may keep the screen from being drawn.
    if (passcode.length === owner.passcodeLength) after(0, () => submit(passcode, owner));
  };

  return { entry, press, clear };
}
