/*
 * Draws the search field and, right below it, the panel of suggestions. One hook holds the text,
 * both lists and the address being opened; the field feeds it typed text and submits, the panel
 * feeds it the chosen rows. Whether there are suggestions decides the shape of the box, and an
 * address being opened locks both parts.
 */
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, withTiming } from 'react-native-reanimated';
import { t } from '@/i18n/t';
import { useToastMargin } from '@/navigation/tabBar';
import { ATextInput } from '@/ui/components/ATextInput';
import { LoadingIndicator } from '@/ui/components/LoadingIndicator';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { useBrowserSearch } from '../data/useBrowserSearch';
import { CORNER, SearchSuggestions, unfolding } from './SearchSuggestions';

/** The search box. Its panel drops down from it, and both read as one. */
export function BrowserSearch() {
  const theme = useTheme();
  const { text, setText, engine, dapps, web, opening, pick, submit } = useBrowserSearch(useToastMargin());
  const isLocked = opening !== undefined;

  const isUnfolded = dapps.length + web.length > 0;
  // The lower corners go from 20 to 0 as the panel unfolds, with the timing that the panel uses
  // for its height, so the two edges stay joined throughout.
  const lowerCorner = isUnfolded ? 0 : CORNER;
  // The upper corners are left to the fixed styles. The target has to be listed as a dependency,
  // or the animated style could keep an old value.
  const corners = useAnimatedStyle(
    () => ({
      borderBottomLeftRadius: withTiming(lowerCorner, unfolding),
      borderBottomRightRadius: withTiming(lowerCorner, unfolding),
    }),
    [lowerCorner],
  );

  return (
    <>
      <Animated.View style={[styles.box, { backgroundColor: theme.surfaceOnBg }, corners]}>
        <ATextInput
          value={text}
          onValueChange={setText}
          onSubmit={submit}
          editable={!isLocked}
          placeholder={t('browser.search.placeholder')}
          keyboardType="web-search"
          returnKeyType="go"
          textContentType="URL"
          autoCapitalize="none"
          autoCorrect={false}
          autoComplete="off"
          cursorColor={theme.accent}
          actionButtonRight={isLocked ? { component: <LoadingIndicator simple /> } : undefined}
          style={[styles.field, isUnfolded && styles.unringed]}
        />
        <View style={styles.icon}>
          <Icon name="search" size={20} color={theme.iconNav} />
        </View>
      </Animated.View>
      <SearchSuggestions dapps={dapps} web={web} engine={engine} opening={opening} onSelect={pick} />
    </>
  );
}

/**
 * The panel is drawn after the box, so `zIndex` keeps its shadow from falling on the box. The icon
 * ends at 16 + 20 = 36 and the text starts at 44. The icon lets touches through, so a tap on it
 * reaches the field.
 */
const styles = StyleSheet.create({
  box: { borderTopLeftRadius: CORNER, borderTopRightRadius: CORNER, zIndex: 1 },
  field: { height: 48, paddingLeft: 44, paddingRight: 12, borderRadius: CORNER, outlineOffset: -2 },
  // A browser's focus ring would part the box from its panel.
  unringed: { outlineWidth: 0 },
  icon: { position: 'absolute', top: 14, left: 16, pointerEvents: 'none' },
});
