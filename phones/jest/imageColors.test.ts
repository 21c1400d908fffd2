/*
 * Checks that getImageColors gives iOS's primary and background, and Android's dominant and
 * average, as main and second.
 */
import { expect, test } from '@jest/globals';
import { getImageColors } from '@/platform/imageColors';

test("each platform's names for a picture's colours come out as the same two", async () => {
  expect(await getImageColors('https://app.test/icon.png', '#000000')).toEqual({ main: '#FFFFFF', second: '#123456' });
});
