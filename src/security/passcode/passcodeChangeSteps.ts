import type { PasscodeLength } from '../keys/keyPlace';

export interface PasscodeChangeState {
  step: 'auth' | 'input' | 're-enter' | 'success';
  /** The new code's first entry, which the second has to match. */
  input: string;
  /** The present code, once it has opened the wallet. */
  prev?: string;
  /** Of the new code. */
  passcodeLength: PasscodeLength;
}

export type PasscodeChangeAction =
  | { type: 'input'; prev: string }
  | { type: 're-enter'; input: string; prev: string }
  | { type: 'success' }
  | { type: 'passcode-length'; passcodeLength: PasscodeLength };

export function passcodeChangeSteps(state: PasscodeChangeState, action: PasscodeChangeAction): PasscodeChangeState {
  switch (action.type) {
    case 'input':
      return { ...state, step: 'input', input: '', prev: action.prev };
    case 're-enter':
      return { ...state, step: 're-enter', input: action.input, prev: action.prev };
    case 'success':
      return { step: 'success', input: '', passcodeLength: state.passcodeLength };
    case 'passcode-length':
      return { ...state, passcodeLength: action.passcodeLength };
    default:
      return state;
  }
}
