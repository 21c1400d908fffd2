/*
 * Renders a multiline field for pasted armor. It keeps no text of its own: value comes from the
 * parent, and edits go back through onValueChange. Capitalizing and correcting are off, because
 * one changed letter would spoil the armor.
 */
import { StyleSheet } from 'react-native';
import { ATextInput } from '@/ui/components/ATextInput';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { armorFont } from './armorFont';

interface ArmorInputProps {
  value: string;
  onValueChange: (text: string) => void;
  /** What stands in the armor's first and last line. */
  kind: 'PGP PUBLIC KEY BLOCK' | 'PGP MESSAGE';
}

/** Takes a pasted OpenPGP text. */
export function ArmorInput({ value, onValueChange, kind }: ArmorInputProps) {
  const theme = useTheme();
  return (
    <ATextInput
      multiline
      autoCapitalize="none"
      autoCorrect={false}
      value={value}
      onValueChange={onValueChange}
      placeholder={`-----BEGIN ${kind}-----\n...\n-----END ${kind}-----`}
      hideClearButton
      style={[styles.box, { backgroundColor: theme.surfaceOnBg }]}
      inputStyle={[armorFont, styles.input]}
    />
  );
}

/**
 * Beyond 192 the height stays as it is, however long the pasted text.
 */
const styles = StyleSheet.create({
  box: { borderRadius: 20, padding: 16 },
  input: { minHeight: 96, maxHeight: 192 },
});
