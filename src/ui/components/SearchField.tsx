/*
 * Draws a controlled text field with a search icon over its left edge; the caller holds the text
 * and hears of edits through `onValueChange`.
 */
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { t } from '@/i18n/t';
import { Icon } from '../icons/Icon';
import { useTheme } from '../theme/ThemeProvider';
import { ATextInput } from './ATextInput';

interface SearchFieldProps {
  value: string;
  onValueChange: (text: string) => void;
  /** "Search" when absent. */
  placeholder?: string;
  /**
   * Applied to the wrapper that the icon is placed against; padding here would shift the field but
   * not the icon.
   */
  style?: StyleProp<ViewStyle>;
}

export function SearchField({ value, onValueChange, placeholder, style }: SearchFieldProps) {
  const theme = useTheme();
  return (
    <View style={style}>
      <ATextInput
        value={value}
        onValueChange={onValueChange}
        placeholder={placeholder ?? t('browser.search.placeholder')}
        autoCapitalize="none"
        autoCorrect={false}
        autoComplete="off"
        returnKeyType="next"
        cursorColor={theme.accent}
        style={[styles.field, { backgroundColor: theme.surfaceOnElevation }]}
      />
      <View style={styles.icon}>
        <Icon name="search" size={20} color={theme.iconNav} />
      </View>
    </View>
  );
}

/**
 * The icon ends at 16 + 20 = 36, so a left padding of 44 leaves 8 before the text, and 14 + 20 +
 * 14 = 48 centres it in the field's height. Taps on it pass through to the field.
 */
const styles = StyleSheet.create({
  field: { height: 48, paddingLeft: 44, paddingRight: 12, borderRadius: 16 },
  icon: { position: 'absolute', top: 14, left: 16, pointerEvents: 'none' },
});
