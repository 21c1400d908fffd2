import type { Ref } from 'react';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n/t';
import { useTheme } from '../theme/ThemeProvider';
import { ATextInput, type ATextInputRef } from './ATextInput';
import { useErasing } from './useErasing';

interface AmountInputProps {
  value: string;
  /** Gets the text as it was typed: shape it with `formatInputAmount`. */
  onValueChange: (text: string) => void;
  onFocus?: () => void;
  onBlur?: () => void;
  /** Then typing replaces what is in the field. */
  selectTextOnFocus?: boolean;
  /** What a screen reader calls it, where a screen has two. */
  name?: string;
  /** Follows the digits. */
  ticker?: string;
  /** At the right, such as what the amount is worth. */
  suffix?: string;
  isWrong?: boolean;
  editable?: boolean;
  ref?: Ref<ATextInputRef>;
}

/** The field for an amount. It stands on a card. */
export function AmountInput({ name, ticker, isWrong, onValueChange, ...field }: AmountInputProps) {
  const theme = useTheme();
  const { onKeyPress, onChangeText } = useErasing(field.value, onValueChange);
  return (
    <ATextInput
      {...field}
      onKeyPress={onKeyPress}
      onValueChange={onChangeText}
      name={name ?? t('common.amount')}
      placeholder="0"
      inputMode="decimal"
      autoComplete="off"
      inputSuffix={ticker && `\u00a0${ticker}`}
      hideClearButton
      cursorColor={theme.accent}
      style={[styles.box, { backgroundColor: theme.elevation }]}
      inputStyle={isWrong && { color: theme.accentRed }}
      suffixStyle={styles.suffix}
    />
  );
}

const styles = StyleSheet.create({
  box: { padding: 16, borderRadius: 16 },
  // Gives way to the digits.
  suffix: { flexBasis: 0 },
});
