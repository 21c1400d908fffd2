import type { PressableProps, ViewStyle } from 'react-native';
import type { TouchSlop } from './touchArea';

/** The page's style sheet lays the area behind the control's content, and needs no size for that. */
export const useTouchArea = (own: TouchSlop | undefined, onLayout: PressableProps['onLayout']) => ({
  dataSet: { press: '' },
  onLayout,
  touchStyle: own === undefined ? undefined : ({ '--touch-inset': insets(own) } as ViewStyle),
});

function insets(slop: TouchSlop): string {
  if (typeof slop === 'number') return `${-slop}px`;
  const { top, right, bottom, left } = slop;
  return [top, right, bottom, left]
    .map((side) => (side === undefined ? 'var(--finger-inset)' : `${-side}px`))
    .join(' ');
}
