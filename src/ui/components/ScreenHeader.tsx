/*
 * Gives a screen its header in one of two ways. `ScreenHeader` switches the navigator's header off
 * and renders a `HeaderRow` within the screen; `useScreenHeader` renders nothing in the screen and
 * passes the navigator either a `HeaderRow` or the settings for the system's header. Both push
 * their options from an effect, so these reach the navigator after the render, and again when a
 * dependency changes identity.
 */
import { useNavigation } from '@react-navigation/native';
import type { NativeStackNavigationOptions } from '@react-navigation/native-stack';
import { memo, useEffect } from 'react';
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import type { Theme } from '../theme/palettes';
import { BackButton } from './BackButton';
import { CloseButton } from './CloseButton';
import { HeaderRow, type HeaderRowProps } from './HeaderRow';

interface WithOptions {
  setOptions(options: NativeStackNavigationOptions): void;
}

export interface ScreenHeaderProps extends HeaderRowProps {
  /** Further navigation options of the screen. */
  options?: NativeStackNavigationOptions;
}

/** The header that a screen draws by itself, in place of the navigator's. */
export const ScreenHeader = memo(function ScreenHeader({ options, ...row }: ScreenHeaderProps) {
  const navigation = useNavigation<WithOptions>();
  useEffect(() => {
    // `options` is spread last, so it can even turn `headerShown` back on.
    navigation.setOptions({ headerShown: false, ...options });
  }, [navigation, options]);
  return <HeaderRow {...row} />;
});

interface NavigatorHeaderOptions
  extends Pick<
      HeaderRowProps,
      'title' | 'textColor' | 'onBackPressed' | 'leftButton' | 'onClosePressed' | 'rightButton'
    >,
    Omit<NativeStackNavigationOptions, 'title'> {
  headerComponentStyle?: StyleProp<ViewStyle>;
}

/**
 * Has the navigator draw the header instead: the system's own when the screen wants its search field, else a
 * `HeaderRow`.
 */
export function useScreenHeader(navigation: WithOptions, theme: Theme, options: NavigatorHeaderOptions) {
  // `options` is compared by identity: an object literal built in the caller's render runs this
  // effect each time, and a memoised one saves the needless updates.
  useEffect(() => {
    const { title, textColor, onBackPressed, leftButton, onClosePressed, rightButton, ...native } = options;
    const { headerComponentStyle, ...rest } = native;
    // These two serve the system's header; `ownRow` passes the handlers on and leaves the buttons
    // to `HeaderRow`.
    const left = onBackPressed ? <BackButton onPress={onBackPressed} /> : null;
    const right = onClosePressed ? <CloseButton onPress={onClosePressed} /> : null;
    const ownRow = () => (
      <HeaderRow
        title={title}
        textColor={textColor}
        onBackPressed={onBackPressed}
        leftButton={leftButton}
        onClosePressed={onClosePressed}
        closeButtonStyle={styles.closeButton}
        rightButton={rightButton}
        style={[
          styles.navigatorHeader,
          { backgroundColor: theme.backgroundPrimary },
          native.headerStyle,
          headerComponentStyle,
        ]}
      />
    );
    const hasSearch = native.headerSearchBarOptions !== undefined;

    // `rest` comes first, so the keys below win: a caller's `headerStyle` reaches only `ownRow`,
    // and gives way to the elevation colour when there is a search field.
    navigation.setOptions({
      ...rest,
      headerSearchBarOptions: native.headerSearchBarOptions,
      contentStyle: native.contentStyle,
      // A `leftButton` wins over the button made from `onBackPressed`.
      headerLeft: () => leftButton ?? left,
      title,
      headerTitleStyle: { color: textColor ?? theme.textPrimary, fontWeight: '600', fontSize: 17 },
      headerStyle: hasSearch ? { backgroundColor: theme.elevation } : undefined,
      headerBackVisible: true,
      headerRight: () => rightButton ?? right,
      header: hasSearch ? undefined : ownRow,
    });
  }, [navigation, theme, options]);
}

const styles = StyleSheet.create({
  closeButton: { marginRight: 0 },
  navigatorHeader: { borderTopLeftRadius: 16, borderTopRightRadius: 16, paddingHorizontal: 16 },
});
