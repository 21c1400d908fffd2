import type { TextInputInstance } from 'react-native';

export const focusInPlace = (input: TextInputInstance | null) => input?.focus();

/** Phones paste line breaks as they are, or as blanks. */
export const pasteOnOneLine = (_input: TextInputInstance) => () => {};
