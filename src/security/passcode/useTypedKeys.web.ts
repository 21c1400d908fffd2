import { type Ref, useEffectEvent, useLayoutEffect, useRef } from 'react';
import type { HostInstance } from 'react-native';
import { PasscodeKey } from './passcodeEntry';

const keys = new Map<string, PasscodeKey>([
  ...Object.values(PasscodeKey)
    .filter((key) => key.length === 1)
    .map((digit) => [digit, digit] as const),
  ['Backspace', PasscodeKey.Backspace],
]);

export function useTypedKeys(onKeyPress: (key: PasscodeKey) => void): Ref<HostInstance> {
  const pad = useRef<HostInstance>(null);
  const typed = useEffectEvent((event: KeyboardEvent) => {
    const key = keys.get(event.key);
    if (!key || event.ctrlKey || event.metaKey || event.altKey) return;
    if (isInFront(pad.current as unknown as Element | null)) onKeyPress(key);
  });
  // As soon as the pad can be seen, or the first key of someone quick is lost.
  useLayoutEffect(() => {
    const listener = (event: KeyboardEvent) => typed(event);
    window.addEventListener('keydown', listener);
    // A web page under the pad keeps the focus, inert or not, and would get the digits.
    const leaveFrame = () => {
      const focused = document.activeElement;
      if (!(focused instanceof HTMLIFrameElement) || !isInFront(pad.current as unknown as Element | null)) return;
      focused.blur();
      window.focus();
    };
    const leaveFrameSoon = () => setTimeout(leaveFrame);
    leaveFrame();
    window.addEventListener('blur', leaveFrameSoon);
    return () => {
      window.removeEventListener('keydown', listener);
      window.removeEventListener('blur', leaveFrameSoon);
    };
  }, []);
  return pad;
}

/** Screens below have pads too, and so does what an overlay or a dialog covers. */
const isInFront = (pad: Element | null): boolean =>
  pad !== null && !pad.closest('[aria-hidden="true"], [inert]') && !document.querySelector('dialog:modal');
