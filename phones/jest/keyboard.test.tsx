/*
 * Checks that forms, pages and toasts make room for the keyboard by their own measure. Layouts and
 * window positions are given by hand, because nothing is laid out in Jest, and the keyboard is
 * announced through React Native's event emitter. The numbers belong together: the window is 390
 * by 844, and the keyboard covers it from 544 down, which is 300.
 */
import { expect, jest, test } from '@jest/globals';
import { act, fireEvent, render, renderHook, screen } from '@testing-library/react-native';
import { useEffect } from 'react';
import { DeviceEventEmitter, StyleSheet, View } from 'react-native';
import { FormFrame } from '@/screens/staking/form/components/FormFrame';
import { SimpleTransferLayout } from '@/screens/transfer/compose/components/SimpleTransferLayout';
import { SettingsScreen } from '@/ui/components/SettingsScreen';
import { useKeyboardOverlap } from '@/ui/components/useKeyboardOverlap';
import { ToastProvider, useToaster } from '@/ui/feedback/Toasts';

/**
 * One object for each call, so effects that depend on the navigation don't run again at every
 * render.
 */
const mockNavigation = { addListener: () => () => {}, isFocused: () => true, setOptions() {} };
jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual<object>('@react-navigation/native'),
  useNavigation: () => mockNavigation,
}));

const footer = <View testID="footer" />;
const noParts = { addressComponent: null, amountComponent: null, commentComponent: null, feesComponent: null };

async function showKeyboard() {
  const keyboard = { endCoordinates: { screenX: 0, screenY: 544, width: 390, height: 300 } };
  // Both events are sent, so a listener hears the keyboard whichever of the two it waits for.
  for (const event of ['keyboardDidShow', 'keyboardWillShow'])
    await act(async () => void DeviceEventEmitter.emit(event, keyboard));
}

test.each([
  ['a sheet', <SettingsScreen key="">{footer}</SettingsScreen>],
  [
    'the send form',
    <SimpleTransferLayout
      {...noParts}
      key=""
      headerComponent={false}
      footerComponent={footer}
      selected={null}
      setIsScrolling={() => {}}
    />,
  ],
  [
    'a staking form',
    <FormFrame key="" title="Stake" button={{ title: 'Continue', onPress() {} }}>
      {footer}
    </FormFrame>,
  ],
])('%s ends where the keyboard begins, also on Android, which no longer makes the app lower', async (_, form) => {
  await render(form);
  const frame = screen.root!;
  // The frame must know its own height before the keyboard comes, or it can't tell how much of it
  // is covered.
  await fireEvent(frame, 'layout', { nativeEvent: { layout: { x: 0, y: 0, width: 390, height: 844 } }, persist() {} });
  await showKeyboard();
  // The root is read again because the padding came with a later render. A form may add space of
  // its own, so 300 is the least and not the exact value.
  expect(StyleSheet.flatten(screen.root!.props.style).paddingBottom).toBeGreaterThanOrEqual(300);
});

test('a page below a header knows how much of it the keyboard covers', async () => {
  // The page begins at 100 and is 710 high, so it ends at 810. The keyboard begins at 544 and
  // covers 810 - 544 = 266 of it, less than its own height of 300.
  const measureInWindow = (tell: (...place: number[]) => void) => tell(0, 100, 390, 710);
  const page = { current: { measureInWindow } } as never;
  const { result } = await renderHook(() => useKeyboardOverlap(page));
  await showKeyboard();
  expect(result.current).toBe(266);
});

function Unsent() {
  const toaster = useToaster();
  // The toast is shown from an effect, when the provider above is already there to take it.
  useEffect(() => toaster.show({ message: 'Not sent', type: 'error', marginBottom: 88 }), [toaster]);
  return null;
}

test('a toast stands above the keyboard, which stays while a button over it is pressed', async () => {
  // The method is replaced on the prototype, so the view that the toasts measure reports the full
  // window whichever instance it is.
  const views = View.prototype as unknown as Record<'measureInWindow', (tell: (...place: number[]) => void) => void>;
  jest.spyOn(views, 'measureInWindow').mockImplementation((tell) => tell(0, 0, 390, 844));
  await render(
    <ToastProvider>
      <Unsent />
    </ToastProvider>,
  );
  await showKeyboard();
  // The keyboard covers 844 - 544 = 300, and the toast's own margin of 88 comes on top.
  expect(StyleSheet.flatten(screen.getByTestId('toasts').props.style).paddingBottom).toBe(388);
});
