import type { TextStyle } from 'react-native';
import { isWeb } from '@/platform/os';

/** For a text of several lines. A browser would leave a single word on the last. */
export const centredText = { textAlign: 'center', ...(isWeb && { textWrap: 'balance' }) } as TextStyle;
