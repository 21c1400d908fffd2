/*
 * Draws the provider of the app's cover around a child that hands out its setBlur, then turns the
 * cover on and off. After each step it records whether the overlay is drawn and whether the window
 * is secure. The three records together show that iOS hides the app by the overlay, the other
 * platform by preventing screen capture, and that both undo it.
 */
import { expect, jest, test } from '@jest/globals';
import { act, render, screen } from '@testing-library/react-native';
import { isIos } from '@/platform/os';
import { AppBlurContextProvider, useAppBlur } from '@/security/lock/AppBlur';

const mockWindow = { isSecure: false };
jest.mock('expo-screen-capture', () => ({
  async preventScreenCaptureAsync() {
    mockWindow.isSecure = true;
  },
  async allowScreenCaptureAsync() {
    mockWindow.isSecure = false;
  },
}));

let setBlur: (on: boolean) => void;
function Watcher() {
  ({ setBlur } = useAppBlur());
  return null;
}

/** Beside such an overlay the screen reader of an iPhone reads nothing, and later screens come over it. */
const hasOverlay = () => JSON.stringify(screen.toJSON() ?? '').includes('RNSFullWindowOverlay');

test('the task switcher sees nothing of the app, and nothing of the cover is left when it is back', async () => {
  await render(
    <AppBlurContextProvider>
      <Watcher />
    </AppBlurContextProvider>,
  );
  // The spread copies the window's state, since the fake changes that one object in place and each
  // record would else show the last state.
  const seen = [{ hasOverlay: hasOverlay(), ...mockWindow }];
  for (const isAway of [true, false]) {
    await act(() => setBlur(isAway));
    seen.push({ hasOverlay: hasOverlay(), ...mockWindow });
  }
  const open = { hasOverlay: false, isSecure: false };
  expect(seen).toEqual([open, { hasOverlay: isIos, isSecure: !isIos }, open]);
});
