import { useRef } from 'react';
import type { TextInputKeyPressEvent } from 'react-native';

/**
 * For a field that groups its digits. Erasing a blank between groups would change nothing: the digit in front of it goes
 * instead. Only the key tells that from the same amount pasted without blanks.
 */
export function useErasing(value: string, onChangeText: ((text: string) => void) | undefined) {
  const isErasing = useRef(false);
  return {
    onKeyPress: ({ nativeEvent: { key } }: TextInputKeyPressEvent) => {
      isErasing.current = key === 'Backspace' || key === 'Delete';
    },
    onChangeText: (text: string) => {
      const lost = [...value].findIndex((sign, at) => sign !== text[at]);
      const isBlank = value[lost] === ' ' && text === value.slice(0, lost) + value.slice(lost + 1);
      onChangeText?.(isErasing.current && isBlank ? text.slice(0, lost - 1) + text.slice(lost) : text);
      isErasing.current = false;
    },
  };
}
