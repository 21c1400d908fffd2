/*
 * Draws LottieAnimView over a substitute for the Lottie library that notes its props, its drawings
 * and the calls to play. The tests check from these notes when an animation starts, at which
 * point, and how often its end is reported. Time is faked, so delays are checked to the
 * millisecond.
 */
import { beforeEach, expect, jest, test } from '@jest/globals';
import { act, render, screen } from '@testing-library/react-native';
import type { LottieViewProps } from 'lottie-react-native';
import { isIos } from '@/platform/os';
import { hello } from '@/ui/animations/stickers/hello';
import { LottieAnimView } from '@/ui/components/LottieAnimView';

/**
 * Jest moves jest.mock above the imports and lets its factory use outer variables only if their
 * names begin with "mock".
 */
const mockLibrary = { props: {} as LottieViewProps, drawings: 0, play: jest.fn() };
jest.mock('lottie-react-native', () => {
  const { PureComponent } = require('react');
  // A PureComponent draws again only when a prop has changed, so `drawings` also shows whether the
  // view passes on new props needlessly.
  return class extends PureComponent {
    play = mockLibrary.play;
    render() {
      mockLibrary.props = this.props;
      mockLibrary.drawings++;
      return null;
    }
  };
});

beforeEach(() => {
  jest.useFakeTimers();
  mockLibrary.play.mockClear();
  mockLibrary.drawings = 0;
});

/**
 * No real layout happens in these tests, so the handler is called by hand.
 */
const layOut = () => act(() => screen.root?.props.onLayout?.());
const wait = (time: number) => act(() => jest.advanceTimersByTime(time));

test('a run begins at its start frame, counted as the document counts, and does not repeat', async () => {
  await render(<LottieAnimView source={hello} autoPlay startFrame={35} />);
  // The library takes a share of the whole run and not a frame, so frame 35 has to arrive as 0.2.
  expect(mockLibrary.props).toMatchObject({ progress: 0.2, autoPlay: false, loop: false });
  expect(mockLibrary.play).toHaveBeenCalledTimes(1);
});

test.each([
  [true, 300],
  [500, 500],
])('autoPlayIos %s starts it %i ms after the layout, on iOS alone', async (autoPlayIos, delay) => {
  await render(<LottieAnimView source={hello} autoPlay loop autoPlayIos={autoPlayIos} />);
  expect(mockLibrary.props).toMatchObject({ progress: 0, autoPlay: true, loop: true });
  // Longer than either delay, which shows that the time counts from the layout and not from the
  // first drawing.
  await wait(1000);
  await layOut();
  // For 300 this stops at 299 ms, when nothing may have started; the next millisecond starts it.
  await wait(delay - 1);
  expect(mockLibrary.play).not.toHaveBeenCalled();
  await wait(1);
  expect(mockLibrary.play).toHaveBeenCalledTimes(isIos ? 1 : 0);
  expect(mockLibrary.drawings).toBe(1);
});

test('a cancelled run is no end, and an end is reported once', async () => {
  const onFinish = jest.fn();
  // Each call makes a new onFinish, yet drawing the view again must neither reach the library nor
  // report the end anew.
  const view = () => <LottieAnimView source={hello} autoPlay onFinish={() => onFinish()} />;
  await render(view());
  // The library passes true when a run was cancelled, and false when it came to its end.
  await act(() => mockLibrary.props.onAnimationFinish?.(true));
  expect(onFinish).not.toHaveBeenCalled();

  await act(() => mockLibrary.props.onAnimationFinish?.(false));
  await act(() => mockLibrary.props.onAnimationFinish?.(false));
  await screen.rerender(view());
  expect(onFinish).toHaveBeenCalledTimes(1);
  expect(mockLibrary.drawings).toBe(1);
});
