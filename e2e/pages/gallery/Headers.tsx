/*
 * Draws the header variants inside the page and, for the header that belongs to the navigator,
 * opens a route of its own. In-page headers get handlers that do nothing, so pressing them leaves
 * the page as it is. The "Own row" button navigates with a search flag, and NavigatorHeaderScreen
 * reads such a flag from its route params to configure its header.
 */
import { useNavigation, useRoute } from '@react-navigation/native';
import { StyleSheet, Text, View } from 'react-native';
import { turningKey } from '@/ui/animations/turningKey';
import { AndroidToolbar } from '@/ui/components/AndroidToolbar';
import { BackButton } from '@/ui/components/BackButton';
import { CloseButton } from '@/ui/components/CloseButton';
import { FragmentMediaContent } from '@/ui/components/FragmentMediaContent';
import { HeaderRow } from '@/ui/components/HeaderRow';
import { RoundButton } from '@/ui/components/RoundButton';
import { useScreenHeader } from '@/ui/components/ScreenHeader';
import { TabHeader } from '@/ui/components/TabHeader';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { Sample } from './Sample';
import { samplePicture } from './samplePicture';

/**
 * One handler for the in-page buttons: the components receive a callback, yet a press changes
 * nothing.
 */
const nothing = () => {};

export function Headers() {
  const theme = useTheme();
  // The type argument declares just the one method used here, so the route name is a plain string
  // that the compiler does not check. A misspelt name shows up only when the button is pressed.
  const { navigate } = useNavigation<{ navigate(route: string, params: object): void }>();
  return (
    <>
      <Sample name="Header rows" style={styles.rows}>
        <HeaderRow title="Back" onBackPressed={nothing} />
        <HeaderRow title="Close" onClosePressed={nothing} />
        <HeaderRow
          title="A title too long for its row is cut"
          onBackPressed={nothing}
          onClosePressed={nothing}
          closeButtonStyle={styles.flush}
        />
        <HeaderRow
          title="Not drawn"
          titleComponent={<Text style={[Typography.regular15_20, { color: theme.accent }]}>A component</Text>}
          rightButton={<Text style={[Typography.medium15_20, { color: theme.accent }]}>Right</Text>}
        />
      </Sample>
      <Sample name="Over a dark banner" style={styles.banner}>
        <HeaderRow
          title="Staking"
          textColor={theme.white}
          leftButton={
            <BackButton
              onPress={nothing}
              iconTintColor={theme.iconUnchangeable}
              style={{ backgroundColor: theme.surfaceOnDark }}
            />
          }
          rightButton={<CloseButton onPress={nothing} />}
        />
      </Sample>
      <Sample name="Tab header, toolbar">
        <TabHeader title="History" rightAction={<CloseButton onPress={nothing} />} />
        <AndroidToolbar pageTitle="Upgrade" onBack={nothing} style={styles.toolbar} />
      </Sample>
      <Sample name="Drawn by the navigator">
        <RoundButton
          title="Own row"
          display="secondary"
          onPress={() => navigate('NavigatorHeader', { search: false })}
        />
      </Sample>
      <Sample name="Media block">
        <FragmentMediaContent animation={turningKey} title="One moment" text="Your wallet is being made ready.">
          <Text style={[Typography.regular15_20, styles.child, { color: theme.textSecondary }]}>
            This takes a few seconds.
          </Text>
        </FragmentMediaContent>
        <FragmentMediaContent image={samplePicture} text="With a picture" />
      </Sample>
    </>
  );
}

/**
 * The body is an empty view in the background colour; what there is to see is the header set
 * through useScreenHeader.
 */
export function NavigatorHeaderScreen() {
  const theme = useTheme();
  const navigation = useNavigation();
  // The route has to be opened with params: destructuring search from undefined would throw. The
  // cast only informs the compiler and checks nothing at run time.
  const { search } = useRoute().params as { search: boolean };
  useScreenHeader(navigation, theme, {
    title: 'Drawn by the navigator',
    // Unlike the in-page samples, this close handler works, and takes the user back to the page
    // that opened the screen.
    onClosePressed: () => navigation.goBack(),
    headerShown: true,
    headerSearchBarOptions: search ? { placeholder: 'Search' } : undefined,
  });
  return <View style={{ flex: 1, backgroundColor: theme.backgroundPrimary }} />;
}

/**
 * The banner colour is fixed rather than taken from the theme, so it stays dark whichever theme is
 * on, as its white title needs. The zero values override spacing: between the header rows, right
 * of the close button and at the sides of the toolbar.
 */
const styles = StyleSheet.create({
  rows: { gap: 0 },
  flush: { marginRight: 0 },
  banner: { backgroundColor: '#181524', borderRadius: 20, paddingHorizontal: 16, paddingBottom: 14 },
  toolbar: { paddingHorizontal: 0 },
  child: { marginTop: 8 },
});
