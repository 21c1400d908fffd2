/*
 * Reducer for setting a new passcode: first entry, second entry, loading, success. It moves to
 * whatever step the action names without checking the order or comparing the entries; that is left
 * to the caller.
 */
import type { PasscodeLength } from '../keys/keyPlace';

export interface PasscodeSetupState {
  step: 'input' | 're-enter' | 'loading' | 'success';
  /** The first entry, which the second has to match. */
  input: string;
  passcodeLength: PasscodeLength;
}

export type PasscodeSetupAction =
  | { type: 'input' | 'loading' | 'success' }
  | { type: 're-enter'; input: string }
  | { type: 'passcode-length'; passcodeLength: PasscodeLength };

export const firstSetupStep: PasscodeSetupState = { step: 'input', input: '', passcodeLength: 4 };

export function passcodeSetupSteps(state: PasscodeSetupState, action: PasscodeSetupAction): PasscodeSetupState {
  switch (action.type) {
    case 'input':
      // Going back to the first entry drops the old one but keeps the chosen length.
      return { ...state, step: 'input', input: '' };
    case 're-enter':
      return { ...state, step: 're-enter', input: action.input };
    case 'loading':
    case 'success':
      // The first entry stays in the state through both steps.
      return { ...state, step: action.type };
    case 'passcode-length':
      return { ...state, passcodeLength: action.passcodeLength };
    default:
      return state;
  }
}
