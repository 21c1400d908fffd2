import { Platform } from 'react-native';

/** Before Android 11, which is API level 30. */
export const isOldAndroid = Platform.OS === 'android' && Platform.Version < 30;
