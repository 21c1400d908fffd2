import type { ViewStyle } from 'react-native';

export const circle = (size: number) => ({ width: size, height: size, borderRadius: size / 2 });

/** Keeps its content in the middle, and cuts off what is larger. */
export const clipped: ViewStyle = { alignItems: 'center', justifyContent: 'center', overflow: 'hidden' };
