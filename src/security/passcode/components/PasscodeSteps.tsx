/*
 * Draws the code's progress as a row of dots and tells screen readers the same as a progress bar.
 * The dots get the count and the error flag, and each works out from its index whether it is
 * filled. Digits themselves don't come here, just how many there are.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { PasscodeStep } from './PasscodeStep';

interface PasscodeStepsProps {
  title?: string;
  passcodeLength: number;
  /** `passLen` digits have been entered. */
  state: { passLen: number; error: boolean };
  isLoading: boolean;
}

/**
 * A dot popped to 1.4 measures 14, the height of the row.
 */
const dotSize = 10;

/** A dot for each digit of the code. */
export const PasscodeSteps = memo(function PasscodeSteps({
  title,
  passcodeLength,
  state,
  isLoading,
}: PasscodeStepsProps) {
  // When the code's length changes, the dots that stay keep their keys and so their animations;
  // others join or leave at the end.
  return (
    <View
      role="progressbar"
      aria-label={title}
      aria-busy={isLoading}
      aria-valuemin={0}
      aria-valuemax={passcodeLength}
      aria-valuenow={state.passLen}
      style={styles.row}
    >
      {Array.from({ length: passcodeLength }, (_, index) => (
        <PasscodeStep
          // biome-ignore lint/suspicious/noArrayIndexKey: a dot is its place.
          key={index}
          dotSize={dotSize}
          error={state.error}
          index={index}
          passLen={state.passLen}
          isLoading={isLoading}
          totalSteps={passcodeLength}
        />
      ))}
    </View>
  );
});

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    height: 14,
    marginTop: 24,
    marginBottom: 16,
  },
});
