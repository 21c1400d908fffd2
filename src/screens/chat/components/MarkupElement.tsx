/*
 * Draws one parsed element of an assistant's answer, choosing the component by `element.type`.
 * Stickers, loaders and transactions are for show or handle their own presses, while buttons open
 * a url, nav rows go to a route and chips report back through `onChipPress`. The elements carry
 * their attributes as strings, so flags and parameters are interpreted here, at the moment they
 * are needed.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { openWithInApp } from '@/navigation/links/openWithInApp';
import { openOutsideRoute } from '@/navigation/outsideRoutes';
import { type TypedNavigation, useTypedNavigation } from '@/navigation/typedNavigation';
import { SupportedStickers } from '@/ui/animations/stickers/SupportedStickers';
import { LottieAnimView } from '@/ui/components/LottieAnimView';
import { Press } from '@/ui/components/Press';
import { Icon } from '@/ui/icons/Icon';
import type { IconName } from '@/ui/icons/paths';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import type { AIChatElement, ButtonElement, ChipsElement, NavElement, StickerElement } from '../data/elements';
import { pressed } from './bubble';
import { MessageLoader } from './dots';
import { MessageTx } from './MessageTx';

/**
 * Both arguments are strings, so the compiler won't notice if they are swapped: the value comes
 * first, then the title that the chip shows.
 */
export type OnChipPress = (value: string, title: string) => void;

interface MarkupElementProps {
  element: AIChatElement;
  isTab: boolean;
  onChipPress: OnChipPress;
}

/** Each chunk of an answer brings its earlier elements anew, so they are compared by what they say. */
export const MarkupElement = memo(
  function MarkupElement({ element, isTab, onChipPress }: MarkupElementProps) {
    // A re-render is skipped while the element's JSON stays the same, but `onChipPress` is
    // compared by identity. A caller that makes a new function on each render would draw every
    // element again with each chunk.
    switch (element.type) {
      case 'sticker':
        return <MessageSticker element={element} />;
      case 'nav':
        return <MessageNav element={element} />;
      case 'tx':
        return <MessageTx element={element} isTab={isTab} />;
      case 'loader':
        return <MessageLoader />;
      case 'button':
        return <MessageButton element={element} />;
      case 'chips':
        return <MessageChips element={element} onChipPress={onChipPress} />;
    }
  },
  (a, b) =>
    a.isTab === b.isTab && a.onChipPress === b.onChipPress && JSON.stringify(a.element) === JSON.stringify(b.element),
);

/**
 * A flag that is left out counts as on, through the default. Of the given values just the exact
 * 'true' does: 'false', '1' and an empty string all turn it off.
 */
const isOn = (value = 'true') => value === 'true';

function MessageSticker({ element }: { element: StickerElement }) {
  const { name, loop, autoplay } = element.attributes;
  // The name comes from the answer, so it may match no sticker. Then nothing is drawn, and no gap
  // of 120 points is left either.
  const source = SupportedStickers.get(name);
  if (!source) return null;
  return <LottieAnimView source={source} loop={isOn(loop)} autoPlay={isOn(autoplay)} style={styles.sticker} />;
}

/**
 * The `undefined` key serves a button without an icon attribute, which gets the arrow. An unknown
 * name, such as 'star', finds no entry, and the button is drawn with its title alone.
 */
const buttonIcons = new Map<string | undefined, IconName>([
  [undefined, 'arrowUpRight'],
  ['external', 'external'],
  ['download', 'link'],
  ['link', 'link'],
]);

function MessageButton({ element }: { element: ButtonElement }) {
  const theme = useTheme();
  const { url, title, icon } = element.attributes;
  const drawing = buttonIcons.get(icon);
  return (
    <Press
      role="link"
      onPress={() => openWithInApp(url)}
      style={[styles.button, { backgroundColor: theme.surfaceOnElevation }]}
      pressedStyle={pressed}
    >
      <Text style={[Typography.semiBold15_20, styles.shrinks, { color: theme.accent }]}>{title}</Text>
      {drawing ? <Icon name={drawing} size={16} color={theme.accent} style={styles.icon} /> : null}
    </Press>
  );
}

/**
 * `params` is JSON text and is parsed on the press, not while drawing. Text that doesn't parse
 * throws before the route is opened; the catch then leaves the press without effect instead of
 * letting the error out of the handler.
 */
function follow(navigation: TypedNavigation, { route, params }: NavElement['attributes']): void {
  try {
    openOutsideRoute(navigation, route, params ? JSON.parse(params) : undefined);
  } catch {}
}

function MessageNav({ element }: { element: NavElement }) {
  const theme = useTheme();
  const navigation = useTypedNavigation();
  return (
    <Press
      role="button"
      onPress={() => follow(navigation, element.attributes)}
      style={[styles.nav, { backgroundColor: theme.elevation }]}
      pressedStyle={pressed}
    >
      <Text style={[Typography.semiBold15_20, styles.shrinks, { color: theme.textPrimary }]}>
        {element.attributes.title}
      </Text>
      <Icon name="forward" size={20} color={theme.iconPrimary} style={styles.icon} />
    </Press>
  );
}

/**
 * The chip shows its title but hands over its value too, so what is reported may differ from what
 * is read.
 */
function MessageChips({ element, onChipPress }: { element: ChipsElement; onChipPress: OnChipPress }) {
  const theme = useTheme();
  return (
    <View style={styles.chips}>
      {element.children.map(({ attributes: { value, title } }, index) => (
        <Press
          // biome-ignore lint/suspicious/noArrayIndexKey: two chips may be alike, and none ever moves
          key={index}
          role="button"
          onPress={() => onChipPress(value, title)}
          style={[styles.chip, { backgroundColor: theme.surfaceOnElevation }]}
          pressedStyle={pressed}
        >
          <Text style={[Typography.medium17_24, { color: theme.textThird }]}>{title}</Text>
        </Press>
      ))}
    </View>
  );
}

/**
 * `shrinks` and `icon` belong together: a long title gives way and wraps inside its row, while the
 * icon beside it keeps its size.
 */
const styles = StyleSheet.create({
  sticker: { width: 120, height: 120, alignSelf: 'center', marginVertical: 8 },
  shrinks: { flexShrink: 1, minWidth: 0 },
  icon: { flexShrink: 0 },
  button: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'flex-start',
    maxWidth: '100%',
    gap: 6,
    paddingHorizontal: 16,
    paddingVertical: 10,
    borderRadius: 30,
  },
  nav: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 8,
    padding: 12,
    borderRadius: 12,
  },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  chip: { maxWidth: '100%', paddingHorizontal: 16, paddingVertical: 8, borderRadius: 20 },
});
