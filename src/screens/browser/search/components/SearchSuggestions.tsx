/*
 * Shows the suggestions in a panel whose height is worked out from the number of rows and
 * animated, not measured. With no rows it folds to nothing. The height is limited by the window
 * and, while the keyboard is up, by about half of it; longer lists scroll. A tapped row hands its
 * address up, and the address being opened comes back down to disable the rows and mark the chosen
 * one.
 */
import { useSyncExternalStore } from 'react';
import { Keyboard, ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import Animated, { Easing, useAnimatedStyle, withTiming } from 'react-native-reanimated';
import { t } from '@/i18n/t';
import { domainOfApp } from '@/sync/tonconnect/appManifest';
import { DomainText } from '@/ui/components/DomainText';
import { LoadingIndicator } from '@/ui/components/LoadingIndicator';
import { Press } from '@/ui/components/Press';
import { WImage } from '@/ui/components/WImage';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import type { BrowserSuggestion } from '../data/webSuggestions';

export const CORNER = 20;
/**
 * Shared with the search box, whose corners must move in step with the panel.
 */
export const unfolding = { duration: 300, easing: Easing.bezier(0.25, 0.1, 0.25, 1) };
const ICON_SIZE = 38;

interface Choosing {
  /** The address that is being opened. No row can be chosen meanwhile. */
  opening?: string;
  onSelect: (url: string) => void;
}

interface SearchSuggestionsProps extends Choosing {
  dapps: readonly BrowserSuggestion[];
  web: readonly BrowserSuggestion[];
  engine: string;
}

/**
 * Stays outside the component so that it is the same function on each render. Otherwise React
 * would subscribe anew every time.
 */
function followKeyboard(listener: () => void) {
  const subscriptions = [
    Keyboard.addListener('keyboardDidShow', listener),
    Keyboard.addListener('keyboardDidHide', listener),
  ];
  return () => {
    for (const subscription of subscriptions) subscription.remove();
  };
}

/** The panel below the search box: web apps first, then the engine's suggestions. */
export function SearchSuggestions({ dapps, web, engine, ...choosing }: SearchSuggestionsProps) {
  const theme = useTheme();
  const window = useWindowDimensions();
  // The state is read from the keyboard itself, so it is right even if the keyboard was already up
  // before the panel was mounted.
  const hasKeyboard = useSyncExternalStore(followKeyboard, () => Keyboard.isVisible());

  const count = dapps.length + web.length;
  // In a window 800 high this leaves 336 with the keyboard and 544 without.
  const room = hasKeyboard ? window.height / 2 - 64 : window.height - 256;
  // A row takes 48 and a divider 17, so 66 for each row is slightly generous. One row without a
  // heading fits exactly: 48 + 2 × 29 = 106 = 66 + 40. A change to the paddings, the row height or
  // the divider has to be carried over to these numbers.
  const height = count === 0 ? 0 : Math.min(count * 66 + 40, room);
  const unfolded = useAnimatedStyle(() => ({ height: withTiming(height, unfolding) }), [height]);

  // The address alone is no key: for "1+2" the typed text and the result "= 3" both lead to the
  // same search.
  const rowsOf = (items: readonly BrowserSuggestion[]) =>
    items.map((item, index) => (
      <View key={`${item.url} ${item.title}`}>
        {index > 0 ? <Divider /> : null}
        <SearchSuggestionItem item={item} {...choosing} />
      </View>
    ));
  // An engine other than Google is named as DuckDuckGo, which is also where its suggestions come
  // from.
  const engineName = t(`browser.search.suggestions.${engine === 'google' ? 'google' : 'ddg'}`);

  // The shadow goes when there are no rows, since a panel of height 0 would still cast one. Taps
  // persist so that the first touch on a row chooses it and isn't spent on closing the keyboard.
  return (
    <Animated.View style={[styles.panel, count > 0 && styles.lifted, { backgroundColor: theme.surfaceOnBg }, unfolded]}>
      <ScrollView
        keyboardShouldPersistTaps="always"
        contentContainerStyle={[styles.content, web.length === 0 && styles.withoutHeading]}
      >
        {rowsOf(dapps)}
        {dapps.length > 0 && web.length > 0 ? <Divider /> : null}
        {web.length > 0 ? (
          <Text
            role="heading"
            aria-level={2}
            style={[Typography.medium13_18, styles.heading, { color: theme.textSecondary }]}
          >
            {t('browser.search.suggestions.web', { engine: engineName })}
          </Text>
        ) : null}
        {rowsOf(web)}
      </ScrollView>
    </Animated.View>
  );
}

const Divider = () => <View style={[styles.divider, { backgroundColor: useTheme().divider }]} />;

function SearchSuggestionItem({ item, opening, onSelect }: Choosing & { item: BrowserSuggestion }) {
  const theme = useTheme();
  // False for a web suggestion. Its title then gets the second line that an app uses for its
  // domain.
  const domain = item.source === 'dapp' && domainOfApp(item.url);
  // While one address is being opened all rows are disabled, but the spinner appears just where
  // the address matches.
  return (
    <Press role="link" disabled={opening !== undefined} onPress={() => onSelect(item.url)} style={styles.row}>
      {item.source === 'dapp' ? (
        <WImage src={item.icon} width={ICON_SIZE} height={ICON_SIZE} borderRadius={ICON_SIZE / 2} />
      ) : (
        <View style={[styles.plate, { backgroundColor: theme.white }]}>
          <Icon name="language" size={22} color={theme.accent} />
        </View>
      )}
      <View style={styles.title}>
        <Text numberOfLines={domain ? 1 : 2} style={[Typography.regular17_24, { color: theme.textPrimary }]}>
          {item.title}
        </Text>
        {domain ? <DomainText domain={domain} /> : null}
      </View>
      {opening === item.url ? <LoadingIndicator simple /> : null}
    </Press>
  );
}

/**
 * The panel clips its content, so rows stay hidden while the height is still growing.
 */
const styles = StyleSheet.create({
  panel: { borderBottomLeftRadius: CORNER, borderBottomRightRadius: CORNER, overflow: 'hidden' },
  lifted: { boxShadow: '0 16px 24px rgba(0, 0, 0, 0.18)' },
  content: { paddingHorizontal: 16, paddingVertical: 12 },
  // The panel's height allows for a heading either way.
  withoutHeading: { paddingVertical: 29 },
  heading: { marginVertical: 6 },
  divider: { height: 1, marginVertical: 8 },
  row: { height: 48, flexDirection: 'row', alignItems: 'center', gap: 12, borderRadius: 8 },
  plate: {
    width: ICON_SIZE,
    height: ICON_SIZE,
    borderRadius: ICON_SIZE / 2,
    alignItems: 'center',
    justifyContent: 'center',
  },
  title: { flex: 1 },
});
