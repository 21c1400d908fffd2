/*
 * Checks the scanner's ways to a code and its permissions: reading a picture from the gallery,
 * asking for Bluetooth on Android, and fitting the camera into the window. The native modules are
 * mocked, and each test sets the API level or the answers before it calls the code. Failures show
 * as labels in the shared dialogs store, which is emptied before each test.
 */
import { beforeEach, expect, jest, test } from '@jest/globals';
import { Platform } from 'react-native';
import { checkMultiple, requestMultiple } from 'react-native-permissions';
import { isIos } from '@/platform/os';
import { readFromGallery } from '@/screens/links/scan/data/readFromGallery';
import { fitCamera } from '@/screens/links/scan/data/useCameraAspectRatio';
import { dialogs } from '@/ui/feedback/dialogs';
import { checkAndRequestAndroidBluetoothPermissions } from '@/ui/feedback/permissions';

const mockScan = jest.fn(async () => [{ data: 'first' }, { data: 'second' }]);
jest.mock('expo-camera', () => ({ scanFromURLAsync: () => mockScan() }));
jest.mock('expo-image-picker', () => ({
  // Reads mockMayRead at the time of the call, so a test can change it after the mock is set up.
  requestMediaLibraryPermissionsAsync: async () => ({ granted: mockMayRead }),
  launchImageLibraryAsync: async () => ({ assets: [{ uri: 'file:///code.png' }] }),
}));
let mockMayRead = false;

const alerts = () => dialogs.get().map(({ label }) => label);
/**
 * Without configurable, a second call could not define the property again.
 */
const setLevel = (value: number) => Object.defineProperty(Platform, 'Version', { value, configurable: true });
beforeEach(() => dialogs.set([]));

test.each([32, 33])(
  'a refused gallery stays shut, except from Android 13 on, which asks nothing (%i)',
  async (level) => {
    setLevel(level);
    mockMayRead = false;
    const expected = isIos || level < 33 ? [undefined, ['Permission Required']] : ['first', []];
    expect([await readFromGallery(), alerts()]).toEqual(expected);
  },
);

test('a picture without a code is no failure, one that cannot be read is', async () => {
  mockMayRead = true;
  // Each answer serves one call, in this order: the first read finds no code, the second fails.
  mockScan.mockResolvedValueOnce([]).mockRejectedValueOnce(new Error('No picture'));
  expect([await readFromGallery(), alerts()]).toEqual([undefined, []]);
  expect([await readFromGallery(), alerts()]).toEqual([undefined, ['Point camera at QR code']]);
});

// Below 31 even a refusal leaves Bluetooth allowed. At 31 a refused location ends it after one
// question, while a refused BLUETOOTH_CONNECT comes with the second.
test.each([
  { level: 22, refused: /./, isAllowed: true, questions: 0 },
  { level: 30, refused: /BLUETOOTH/, isAllowed: true, questions: 1 },
  { level: 31, refused: /CAMERA/, isAllowed: true, questions: 2 },
  { level: 31, refused: /FINE_LOCATION/, isAllowed: false, questions: 1 },
  { level: 31, refused: /BLUETOOTH_CONNECT/, isAllowed: false, questions: 2 },
])('Bluetooth at API $level, with $refused refused', async ({ level, refused, isAllowed, questions }) => {
  setLevel(level);
  const answering = (pattern: RegExp) => async (names: string[]) =>
    Object.fromEntries(names.map((name) => [name, pattern.test(name) ? 'denied' : 'granted'])) as never;
  // Nothing is granted beforehand, so whatever the code needs it has to request.
  jest.mocked(checkMultiple).mockImplementation(answering(/./));
  jest.mocked(requestMultiple).mockReset().mockImplementation(answering(refused));

  expect(await checkAndRequestAndroidBluetoothPermissions()).toBe(isIos || isAllowed);
  expect(requestMultiple).toHaveBeenCalledTimes(isIos ? 0 : questions);
  expect(alerts()).toEqual(isIos || isAllowed ? [] : ['Please, allow access to bluetooth and location']);
});

// At a width of 390, 16:9 is 693 high and 4:3 is 520. In 844 the taller one leaves (844 - 693) / 2
// = 75 above and below; in 640 it does not fit, so 4:3 leaves 60. Without any ratios 4:3 is
// assumed.
test.each([
  [['4:3', '16:9'], 844, '16:9', 75],
  [['4:3', '16:9'], 640, '4:3', 60],
  [[], 844, '4:3', 162],
])('of %j a window 390 by %i gets %s', (ratios, height, ratio, imagePadding) => {
  expect(fitCamera(ratios, { width: 390, height })).toEqual({ ratio, imagePadding });
});
