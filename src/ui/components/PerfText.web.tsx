import { memo, useLayoutEffect, useRef } from 'react';
import { type HostInstance, StyleSheet, Text, type TextProps } from 'react-native';

/** In characters. */
const TAIL = 4;

/** Does what the browser toolkit leaves out for a single line: cutting it in its middle or at its head, and shrinking it to fit. */
export const PerfText = memo(function PerfText(props: TextProps) {
  const { adjustsFontSizeToFit, minimumFontScale, ellipsizeMode, numberOfLines, children, style, ...rest } = props;
  const isOneLine = numberOfLines === 1;
  if (isOneLine && adjustsFontSizeToFit) return <ShrinkingLine {...props} />;
  if (isOneLine && ellipsizeMode === 'head')
    return (
      <Text {...rest} style={[style, styles.halves, styles.end]}>
        <Text style={[styles.whole, keepsBlanks]}>{children}</Text>
      </Text>
    );
  // What is read out has a blank between the halves, so a short name stays whole.
  if (!isOneLine || ellipsizeMode !== 'middle' || typeof children !== 'string' || children.length <= TAIL)
    return <Text {...props} />;

  const middle = children.length - TAIL;
  const { textAlign } = StyleSheet.flatten(style) ?? {};
  return (
    // Without the label a control would be called by two words.
    <Text aria-label={children} {...rest} style={[style, styles.halves, textAlign === 'center' && styles.centred]}>
      <Text numberOfLines={1} style={[styles.head, keepsBlanks]}>
        {children.slice(0, middle)}
      </Text>
      <Text style={styles.tail}>{children.slice(middle)}</Text>
    </Text>
  );
});

function ShrinkingLine({ adjustsFontSizeToFit, minimumFontScale = 0.01, ...props }: TextProps) {
  const text = useRef<HostInstance>(null);

  useLayoutEffect(() => {
    const element = text.current as unknown as HTMLElement;
    const shrink = () => {
      element.style.zoom = '';
      const scale = Math.min(element.clientWidth / element.scrollWidth, overflows(element) ? 0.97 : 1);
      if (scale < 1) element.style.zoom = String(Math.max(minimumFontScale, Math.floor(scale * 100) / 100));
    };
    shrink();
    const observer = new ResizeObserver(shrink);
    observer.observe(element.parentElement ?? element);
    return () => observer.disconnect();
  });
  return <Text {...props} ref={text} />;
}

/** `scrollWidth` is in whole pixels, and a fraction of one is enough for an ellipsis. */
function overflows(element: HTMLElement): boolean {
  const letters = document.createRange();
  letters.selectNodeContents(element);
  const { paddingLeft, paddingRight } = getComputedStyle(element);
  const room = element.getBoundingClientRect().width - parseFloat(paddingLeft) - parseFloat(paddingRight);
  return letters.getBoundingClientRect().width > room + 0.01;
}

// A blank at the cut must not get lost. The toolkit's types know no such style.
const keepsBlanks = { whiteSpace: 'pre' } as object;

const styles = StyleSheet.create({
  halves: { display: 'flex', flexDirection: 'row', minWidth: 0, maxWidth: '100%' },
  centred: { justifyContent: 'center' },
  end: { justifyContent: 'flex-end', overflow: 'hidden' },
  // Where there is room it begins at the left all the same.
  whole: { flexShrink: 0, marginRight: 'auto' },
  head: { flexShrink: 1 },
  tail: { flexShrink: 0 },
});
