/*
 * Gives armor a monospaced font that the platform has.
 */
import type { TextStyle } from 'react-native';
import { isIos } from '@/platform/os';

export const armorFont: TextStyle = { fontFamily: isIos ? 'Menlo' : 'monospace', fontSize: 13, lineHeight: 18 };
