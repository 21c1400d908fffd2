/*
 * Checks what share hands to react-native-share for a bare link and for a picture with text.
 */
import { expect, jest, test } from '@jest/globals';
import Share from 'react-native-share';
import { isIos } from '@/platform/os';
import { share } from '@/ui/feedback/share';

const link = 'https://quillon.test/transfer/EQ1';
const file = 'data:image/png;base64,AAAA';

test('a link is shared by itself and with a picture', async () => {
  const opened: object[] = [];
  jest.spyOn(Share, 'open').mockImplementation(async ({ urls, message }) => {
    // Android reads the first of any list.
    if (!isIos && urls?.length === 0) throw new Error('Index 0 out of bounds for length 0');
    opened.push({ urls, message });
    return { success: true, message: '' };
  });
  expect([await share({ title: 'A', link }), await share({ title: 'A', message: link, file })]).toEqual([true, true]);
  // A bare link goes in urls on iOS and in message on Android. There urls must be absent, not
  // empty, or the mock throws as above.
  expect(opened).toEqual([isIos ? { urls: [link] } : { message: link }, { urls: [file], message: link }]);
});
