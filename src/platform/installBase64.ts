import { toByteArray } from 'react-native-quick-base64';
import { setBase64Decoder } from '@/ton/bytes';

/** Has native code read Base64: on the phones' engine that takes longer than reading the cells that it holds. */
export const installBase64 = (): void => setBase64Decoder(toByteArray);
