import type { Ref } from 'react';
import type { HostInstance } from 'react-native';
import type { PasscodeKey } from './passcodeEntry';

/** Takes digits from a keyboard while the referenced view is the one in front. Phones have the pad alone. */
export const useTypedKeys = (_onKeyPress: (key: PasscodeKey) => void): Ref<HostInstance> | undefined => undefined;
