import type { HostInstance, TextInputInstance } from 'react-native';

/** Phones keep the cursor by themselves. */
export function keepCaret(_input: TextInputInstance | null) {}

/** Phones know no focus between the controls of a field. */
export const focusStaysIn = (_field: HostInstance | null, _blur: unknown): boolean => false;

export const leavesFocusAlone = {};
