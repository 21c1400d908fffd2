import type { StyleProp, ViewStyle } from 'react-native';
import type { AnimatedProps } from 'react-native-reanimated';
import type { WalletAccount } from '@/core/appState/appState';
import type { ThemeColor } from '@/ui/theme/palettes';
import type { Agreement } from '../lock/agreement';
import type { WalletKeys } from './walletKeys';

/** A request for keys that ends without them, and without a fault, rejects with one of these plain texts. */
export const AuthRejectReason = {
  /** The user closed the overlay, or what they had agreed to is over. */
  Canceled: 'canceled',
  /** A newer request of the same screen took its place. */
  InProgress: 'in-progress',
  PasscodeNotSet: 'passcode-not-set',
  NoPasscode: 'no-passcode',
} as const;
export type AuthRejectReason = (typeof AuthRejectReason)[keyof typeof AuthRejectReason];

export interface AuthParams {
  /** Whose secret is opened. The selection may have changed by the time the user answers. */
  selectedAccount: Pick<WalletAccount, 'secretKeyEnc'>;
  /** What the keys are for. Without it the user agrees by this call. */
  agreement?: Agreement;
  /** Shows a close button. */
  cancelable?: boolean;
  /** The primary background when absent. A name, since the palette may change while the overlay is open. */
  backgroundColor?: ThemeColor;
  /** Moves the close button down too. */
  paddingTop?: number;
  containerStyle?: StyleProp<ViewStyle>;
  /** From the bottom when absent. */
  enteringAnimation?: AnimatedProps<object>['entering'];
  /** Under the overlay's title. */
  description?: string;
  /** Offers to delete everything from the fifth wrong passcode on, unless this says no. */
  showResetOnMaxAttempts?: boolean;
}

export interface KeysWithPasscode {
  /** Null when the passcode is right, and this wallet's own words don't open. */
  keys: WalletKeys | null;
  passcode: string;
}

export interface KeysAuth {
  /** Biometrics first, then the passcode. */
  authenticate(params: AuthParams): Promise<WalletKeys>;
  /** Only the passcode, for callers that seal something with it. */
  authenticateWithPasscode(params: AuthParams): Promise<KeysWithPasscode>;
}
