import { Platform } from 'react-native';
import { isIos } from './os';

/** iOS 26 and later, which draw sheets anew. */
export const isLatestIos = isIos && Number.parseInt(String(Platform.Version), 10) >= 26;
