import type { TextInputInstance } from 'react-native';

/** Without the browser's own scrolling, which puts the field somewhere else than the list does. */
export const focusInPlace = (input: TextInputInstance | null) =>
  (input as unknown as HTMLInputElement | null)?.focus({ preventScroll: true });

/** A field of one line would drop the line breaks of what is pasted, and glue the words together. */
export function pasteOnOneLine(field: TextInputInstance): () => void {
  const input = field as unknown as HTMLInputElement;
  const paste = (event: ClipboardEvent) => {
    const text = event.clipboardData?.getData('text') ?? '';
    if (!/[\r\n]/.test(text)) return;
    event.preventDefault();
    const { selectionStart, selectionEnd, value } = input;
    input.setRangeText(
      text.replace(/\r\n|\r|\n/g, ' '),
      selectionStart ?? value.length,
      selectionEnd ?? value.length,
      'end',
    );
    input.dispatchEvent(new Event('input', { bubbles: true }));
  };
  input.addEventListener('paste', paste);
  return () => input.removeEventListener('paste', paste);
}
