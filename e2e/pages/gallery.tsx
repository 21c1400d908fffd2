/*
 * Runs a browsable gallery of interface parts as a small navigation stack of its own. The first
 * screen lists the names of the section table; picking one pushes a screen that looks the
 * component up by that name and renders it. Around each section stand the loader, the toasts and a
 * set of screen actions that open an alert here or write a note, so that a part's requests to
 * navigate have a visible result. Prices are constants, which keeps the amounts shown from
 * changing between runs.
 */
import { NavigationContainer, type RouteProp, useNavigation, useRoute } from '@react-navigation/native';
import { createNativeStackNavigator, type NativeStackNavigationProp } from '@react-navigation/native-stack';
import { registerRootComponent } from 'expo';
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { App } from '@/app/App';
import { PriceContext, type PriceTuple } from '@/sync/prices/prices';
import { ItemButton } from '@/ui/components/ItemButton';
import { ItemGroup } from '@/ui/components/ItemGroup';
import { RoundButton } from '@/ui/components/RoundButton';
import { ScreenHeader } from '@/ui/components/ScreenHeader';
import { GlobalLoaderProvider } from '@/ui/feedback/GlobalLoader';
import { ToastProvider } from '@/ui/feedback/Toasts';
import { type AlertParams, type ScreenActions, ScreenActionsContext } from '@/ui/screenActions';
import { useNavigationTheme, useTheme } from '@/ui/theme/ThemeProvider';
import { ThemeStyle, useThemeStyle } from '@/ui/theme/themeStyle';
import { Typography } from '@/ui/theme/typography';
import { Chip } from './gallery/Chip';
import { ElsewhereScreen, elsewhere } from './gallery/Elsewhere';
import { NavigatorHeaderScreen } from './gallery/Headers';
import { sections } from './gallery/sections';

/**
 * The parameters each route takes, with undefined for none. The names in elsewhere are joined in
 * as routes without parameters, so adding one to that list extends both this type and the screens
 * registered below.
 */
type Routes = {
  Sections: undefined;
  Section: { name: string };
  Alert: AlertParams;
  NavigatorHeader: { search: boolean };
} & Record<(typeof elsewhere)[number], undefined>;

const Stack = createNativeStackNavigator<Routes>();

/**
 * Units of each currency per dollar, so a price of 3.2 dollars is 2.88 euros.
 */
const rates = { USD: 1, EUR: 0.9 };
const dollars = (usd: number) => ({ price: { usd, rates } });
/**
 * The tuple is read by position: a price, the chosen currency, then three more prices. Swapping
 * two of the prices would still type-check.
 */
const prices: PriceTuple = [dollars(3.2), 'USD', dollars(150), dollars(1), dollars(2_600)];

/**
 * The keys are the chip labels and the values are what gets stored; a chip is marked when its
 * value equals the current style.
 */
const styleNames = { Light: ThemeStyle.Light, Dark: ThemeStyle.Dark, System: ThemeStyle.System };

/**
 * The style chips write through useThemeStyle and hold no state of their own, so the choice
 * applies to the sections opened afterwards too.
 */
function SectionsScreen() {
  const theme = useTheme();
  const navigation = useNavigation<NativeStackNavigationProp<Routes>>();
  const [style, setStyle] = useThemeStyle();
  return (
    <View style={[styles.screen, { backgroundColor: theme.backgroundPrimary }]}>
      <ScreenHeader title="Gallery" />
      <ScrollView contentContainerStyle={styles.content}>
        <View role="tablist" style={styles.chips}>
          {Object.entries(styleNames).map(([name, value]) => (
            <Chip key={name} text={name} selected={style === value} onPress={() => setStyle(value)} />
          ))}
        </View>
        <ItemGroup style={{ paddingHorizontal: 0, paddingVertical: 0 }}>
          {Object.keys(sections).map((name) => (
            <ItemButton key={name} title={name} onPress={() => navigation.navigate('Section', { name })} />
          ))}
        </ItemGroup>
      </ScrollView>
    </View>
  );
}

/**
 * Hosts one section. The note belongs to this screen, so it is gone once the screen is popped and
 * a newly opened section starts without one.
 */
function SectionScreen() {
  const theme = useTheme();
  const navigation = useNavigation();
  const { name } = useRoute<RouteProp<Routes, 'Section'>>().params;
  const [note, setNote] = useState('');
  // The same navigation object as above, typed with the routes so that push and its parameters are
  // checked.
  const stack = useNavigation<NativeStackNavigationProp<Routes>>();
  // Alerts and the way home use the real stack. The other three actions have no screen to open
  // here, so they leave a line above the section, for instance "List: " followed by the type. Push
  // is used for alerts so that a second one opens on top of the first, where navigate could reuse
  // it.
  const actions: ScreenActions = {
    openAlert: (params) => stack.push('Alert', params),
    openProductsList: ({ type }) => setNote(`List: ${type}`),
    openHome: () => stack.popToTop(),
    openContact: (address) => setNote(`Contact: ${address}`),
    markAsSpam: (address) => setNote(`Spam: ${address}`),
  };
  // The list screen takes its names from the keys of this same table, which is what makes the
  // assertion hold. A name from elsewhere would give undefined, and rendering it would throw.
  const Section = sections[name]!;
  return (
    <ScreenActionsContext value={actions}>
      <GlobalLoaderProvider>
        <ToastProvider>
          <View style={[styles.screen, { backgroundColor: theme.backgroundPrimary }]}>
            <ScreenHeader title={name} onBackPressed={() => navigation.goBack()} style={styles.header} />
            <ScrollView contentContainerStyle={styles.content} keyboardShouldPersistTaps="handled">
              {note ? <Text style={{ color: theme.textSecondary }}>{note}</Text> : null}
              <Section />
            </ScrollView>
          </View>
        </ToastProvider>
      </GlobalLoaderProvider>
    </ScreenActionsContext>
  );
}

/**
 * Draws the alert from its route parameters. The button text falls back to "OK" when the caller
 * leaves it out, and pressing it returns to the section underneath, which has stayed mounted with
 * its state.
 */
function AlertScreen() {
  const theme = useTheme();
  const navigation = useNavigation();
  const { title, message, buttonTitle = 'OK' } = useRoute<RouteProp<Routes, 'Alert'>>().params;
  return (
    <View style={[styles.alert, { backgroundColor: theme.elevation }]}>
      <Text role="heading" style={[Typography.semiBold32_38, { color: theme.textPrimary }]}>
        {title}
      </Text>
      <Text style={[Typography.regular17_24, { color: theme.textSecondary }]}>{message}</Text>
      <RoundButton title={buttonTitle} onPress={() => navigation.goBack()} />
    </View>
  );
}

/**
 * The stack's own headers are off because the list and section screens draw theirs. Document
 * titles are off too, so navigation does not rename the browser page. One component serves all the
 * routes in elsewhere, and it has to tell them apart by the route name.
 */
function Navigator() {
  return (
    <NavigationContainer theme={useNavigationTheme()} documentTitle={{ enabled: false }}>
      <Stack.Navigator screenOptions={{ headerShown: false }}>
        <Stack.Screen name="Sections" component={SectionsScreen} />
        <Stack.Screen name="Section" component={SectionScreen} />
        <Stack.Screen name="Alert" component={AlertScreen} options={{ presentation: 'modal' }} />
        <Stack.Screen name="NavigatorHeader" component={NavigatorHeaderScreen} />
        {elsewhere.map((name) => (
          <Stack.Screen key={name} name={name} component={ElsewhereScreen} />
        ))}
      </Stack.Navigator>
    </NavigationContainer>
  );
}

/**
 * The header's side padding equals the content's, 16, so the title and the section start at the
 * same edge.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  header: { paddingHorizontal: 16 },
  content: { padding: 16, gap: 24 },
  chips: { flexDirection: 'row', gap: 8 },
  alert: { flex: 1, padding: 24, gap: 16, justifyContent: 'center' },
});

// The price provider sits inside App, so for everything in the navigator it wins over any price
// context further out.
registerRootComponent(() => (
  <App>
    <PriceContext value={prices}>
      <Navigator />
    </PriceContext>
  </App>
));
