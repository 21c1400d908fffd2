import type * as ImageColorsLibrary from 'react-native-image-colors';

/** Each as "#RRGGBB". */
export interface ImageColors {
  /** The one that stands out. */
  main: string;
  /** For when that is the colour of paper: Android's average, the background on iOS. */
  second: string;
}

/** Raises when the picture can't be read. */
export async function getImageColors(url: string, fallback: string): Promise<ImageColors> {
  const { getColors }: typeof ImageColorsLibrary = require('react-native-image-colors');
  const colors = await getColors(url, { fallback });
  if (colors.platform === 'ios') return { main: colors.primary, second: colors.background };
  return { main: colors.dominant, second: colors.platform === 'android' ? colors.average : fallback };
}
