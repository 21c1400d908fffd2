import type { TextStyle } from 'react-native';
import { isWeb } from '@/platform/os';

/**
 * For one line in the middle of a pill. Which font a browser has isn't known, and many carry their letters too high: there
 * the line is made as high as its capitals.
 */
export const centredLine = (isWeb ? { textBox: 'trim-both cap alphabetic' } : {}) as TextStyle;
