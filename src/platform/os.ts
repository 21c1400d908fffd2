export const isIos = process.env.EXPO_OS === 'ios';
export const isWeb = process.env.EXPO_OS === 'web';
/** True on the web too: the web target follows the Android rules. */
export const isAndroid = !isIos;
