import type { BlurEvent, HostInstance, TextInputInstance } from 'react-native';

/**
 * Keeps the cursor in front of the same characters when the app shows another text than the one just typed: regrouped
 * digits, for one. Left alone, the browser puts it at the end.
 */
export function keepCaret(field: TextInputInstance | null) {
  const input = field as unknown as HTMLInputElement | null;
  if (!input) return;
  const typed = input.value;
  const behind = typed.slice(input.selectionStart ?? typed.length).replaceAll(' ', '').length;

  queueMicrotask(() => {
    const shown = input.value;
    if (shown === typed) return;
    let at = shown.length;
    for (let left = behind; at > 0 && (left > 0 || shown[at - 1] === ' '); at--) if (shown[at - 1] !== ' ') left--;
    input.setSelectionRange(at, at);
  });
}

/** Whether the focus that leaves a text field goes to another control of the same field. */
export function focusStaysIn(field: HostInstance | null, blur: BlurEvent): boolean {
  const { relatedTarget } = blur.nativeEvent as unknown as FocusEvent;
  return relatedTarget instanceof Node && (field as unknown as Node).contains(relatedTarget);
}

/** For what may be clicked without taking the focus from the text. */
export const leavesFocusAlone = { onMouseDown: (event: { preventDefault(): void }) => event.preventDefault() };
