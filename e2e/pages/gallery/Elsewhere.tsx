/*
 * Provides one plain screen for the routes that rows and sections in the gallery open. It prints
 * the route's name and its parameters, so a press can be checked by what it passed on without the
 * real screen and its data.
 */
import { useNavigation, useRoute } from '@react-navigation/native';
import { StyleSheet, Text, View } from 'react-native';
import type { RouteName } from '@/navigation/routes';
import { Address } from '@/ton/address';
import { ScreenHeader } from '@/ui/components/ScreenHeader';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

/** Where rows and sections lead to. */
export const elsewhere = [
  'TonWallet',
  'PendingTransaction',
  'JettonWallet',
  'SimpleTransfer',
  'Receive',
  'ProductsList',
  'SolanaWallet',
  'SolanaTokenWallet',
] as const satisfies RouteName[];

/** Stands in for those screens and says with what each was opened. */
export function ElsewhereScreen() {
  const theme = useTheme();
  const navigation = useNavigation();
  const { name, params } = useRoute();
  // Writes addresses as strings and drops properties that are null, so { a: null, b: 0 } prints b
  // alone; zero, false and empty strings stay. The check for a truthy value keeps null and
  // undefined away from isAddress. For a route opened without parameters the result is undefined
  // and the text stays empty.
  const text = JSON.stringify(
    params,
    (_, value) => (value && Address.isAddress(value) ? value.toString() : (value ?? undefined)),
    2,
  );
  return (
    <View style={[styles.screen, { backgroundColor: theme.backgroundPrimary }]}>
      <ScreenHeader title={name} onBackPressed={() => navigation.goBack()} />
      <Text style={[Typography.regular15_20, { color: theme.textPrimary }]}>{text}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, paddingHorizontal: 16 },
});
