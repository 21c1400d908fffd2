/*
 * Lays out the twelve places of the pad in four rows and passes each press straight to the owner.
 * It holds no state: loading and the left icon come from outside and go down to the keys.
 */
import { memo, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { PasscodeKey } from '../passcodeEntry';
import { emptyKey, PasscodeKeyButton } from './PasscodeKeyButton';

interface PasscodeKeyboardProps {
  onKeyPress: (key: PasscodeKey) => void;
  /** Stands on the key at the lower left, which is there only with it. */
  leftIcon: ReactNode;
  isLoading: boolean;
}

/**
 * The middle key also names its row in the list, so it has to differ from row to row: '2', '5',
 * '8', '0'.
 */
const rows = [
  [PasscodeKey.One, PasscodeKey.Two, PasscodeKey.Three],
  [PasscodeKey.Four, PasscodeKey.Five, PasscodeKey.Six],
  [PasscodeKey.Seven, PasscodeKey.Eight, PasscodeKey.Nine],
  [PasscodeKey.LeftActionKey, PasscodeKey.Zero, PasscodeKey.Backspace],
];

export const PasscodeKeyboard = memo(function PasscodeKeyboard({
  onKeyPress,
  leftIcon,
  isLoading,
}: PasscodeKeyboardProps) {
  const draw = (key: PasscodeKey) => {
    const isLeft = key === PasscodeKey.LeftActionKey;
    // Without an icon the place is kept by an empty view, or zero would slide out of the middle
    // column.
    if (isLeft && !leftIcon) return <View key={key} style={emptyKey} />;
    return (
      <PasscodeKeyButton key={key} passcodeKey={key} onPress={onKeyPress} isLoading={isLoading}>
        {isLeft ? leftIcon : undefined}
      </PasscodeKeyButton>
    );
  };
  return (
    <View style={styles.rows}>
      {rows.map((row) => (
        <View key={row[1]} style={styles.row}>
          {row.map(draw)}
        </View>
      ))}
    </View>
  );
});

const styles = StyleSheet.create({
  rows: { gap: 12 },
  row: { flexDirection: 'row' },
});
