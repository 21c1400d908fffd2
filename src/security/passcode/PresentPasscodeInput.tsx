import { useState } from 'react';
import { loadPasscodeLength } from '../keys/keyPlace';
import { PasscodeInput, type PasscodeInputProps } from './PasscodeInput';

/** Takes the PIN code that is set. Where the device doesn't know its length, the user does. */
export function PresentPasscodeInput(props: Omit<PasscodeInputProps, 'passcodeLength' | 'onPasscodeLengthChange'>) {
  const [known] = useState(loadPasscodeLength);
  const [length, setLength] = useState(known ?? 6);
  return <PasscodeInput {...props} passcodeLength={length} onPasscodeLengthChange={known ? undefined : setLength} />;
}
