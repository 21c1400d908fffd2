/*
 * Checks how Press widens its touch area after layout, how often that draws it again, and where an
 * error thrown by its handler ends up.
 */
import { expect, jest, test } from '@jest/globals';
import { fireEvent, render, screen, userEvent } from '@testing-library/react-native';
import { Profiler } from 'react';
import { getErrorLogs } from '@/core/log';
import { Press, type PressProps } from '@/ui/components/Press';

// The expected areas fill each side up to 44: a word of 30 by 20 gets (44 - 30) / 2 = 7 and (44 -
// 20) / 2 = 12. Sides that the caller names stay as they are, and a large row gets nothing.
test.each<[string, PressProps['hitSlop'], number[], PressProps['hitSlop'], number]>([
  ['a row', undefined, [358, 60], undefined, 0],
  ['a word', undefined, [30, 20], { top: 12, left: 7, bottom: 12, right: 7 }, 1],
  ['an icon beside another', { left: 4, right: 4 }, [24, 24], { top: 10, left: 4, bottom: 10, right: 4 }, 1],
  ['an icon that names its area', 16, [24, 24], 16, 0],
])(
  "%s takes touches on its own size or a finger's, and is drawn again for that alone",
  async (_, own, size, area, times) => {
    const onDrawn = jest.fn();
    await render(
      <Profiler id="press" onRender={onDrawn}>
        <Press role="button" hitSlop={own} />
      </Profiler>,
    );
    // Forgets the first drawing, so that times counts only what the layouts cause. The second,
    // equal layout must add none.
    onDrawn.mockClear();
    const [width, height] = size;
    const layOut = () =>
      fireEvent(screen.getByRole('button'), 'layout', { nativeEvent: { layout: { width, height } } });
    await layOut();
    await layOut();
    expect(screen.getByRole('button').props.hitSlop).toEqual(area);
    expect(onDrawn).toHaveBeenCalledTimes(times);
  },
);

test('what a press raises is logged, and ends nothing', async () => {
  const onPress = () => {
    throw new Error('The device is full');
  };
  await render(<Press role="button" onPress={onPress} />);
  await userEvent.press(screen.getByRole('button'));
  expect(getErrorLogs()).toMatchObject([{ message: 'The device is full' }]);
});
