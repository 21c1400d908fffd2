/*
 * Offers the assets an exchange can pay out, after the user has consented. The screen switches
 * between the consent view and the list on a single flag, so giving consent changes the view in
 * place, without navigation. The list gathers addresses and network from the current account and
 * passes them to the rows. A press on a row opens the next step with that row's currency as
 * `currencyTo`.
 */
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { MaestraEvent } from '@/core/analytics/marketing';
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { Currency } from '@/core/money/assets';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { fragment } from '@/navigation/fragment';
import type { ReceiveCurrency } from '@/navigation/params/swap';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useTrackPageView } from '@/navigation/useTrackPageView';
import { usdcMint } from '@/sync/jettons/solanaTokens';
import { useSolanaToken } from '@/sync/solana/useSolanaTokens';
import { SheetHeader } from '@/ui/components/SheetHeader';
import { raisedTheme } from '@/ui/theme/raisedTheme';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { SolanaTokenProduct } from '../../products/components/rows/SolanaTokenProduct';
import { SolanaWalletProduct } from '../../products/components/rows/SolanaWalletProduct';
import { SpecialJettonProduct } from '../../products/components/rows/SpecialJettonProduct';
import { TonProductComponent } from '../../products/components/rows/TonProductComponent';
import { ChangellyConsent } from '../components/ChangellyConsent';
import { useConsent } from '../data/useConsent';

/** The first step of an exchange: what the user wants to get. */
export const SwapFragment = fragment(SwapScreen);

function SwapScreen() {
  const { goBack } = useTypedNavigation();
  const [hasConsent, giveConsent] = useConsent('skip_legal_changelly');
  // Called above the switch, so the page view belongs to the screen as a whole, whichever of the
  // two views it shows.
  useTrackPageView(MaestraEvent.ViewSwapPage);
  return (
    <View style={styles.fill}>
      <SheetHeader title={t('wallet.actions.swap')} onClosePressed={goBack} />
      {hasConsent ? <Assets /> : <ChangellyConsent onConfirmed={giveConsent} />}
    </View>
  );
}

/**
 * A component of its own, so that its hooks, the token lookup among them, run only after consent.
 */
function Assets() {
  const theme = raisedTheme(useTheme());
  const { bottom } = useSafeAreaInsets();
  const network = useNetwork();
  const { navigateChangellyList } = useTypedNavigation();
  const account = useScreenAccount();
  const solanaAddress = account?.solanaAddress;
  // A hook can't be called conditionally, so the lookup also runs for an account without a Solana
  // address. The row below tests the address as well as the token, so nothing from such a lookup
  // is drawn.
  const usdc = useSolanaToken(solanaAddress ?? '', usdcMint(network));
  // Has to stay below the hooks: returning earlier would change their number once an account
  // appears, which React doesn't allow.
  if (!account) return null;

  // `choose(currency)` runs while rendering and returns the handler; the navigation happens only
  // when that handler is called.
  const choose = (currencyTo: ReceiveCurrency) => () => navigateChangellyList({ currencyTo });
  const onTon = { theme, address: account.address, testOnly: network.isTestnet, isLedger: account.isLedger };
  // An account without a Solana address gets the two TON rows alone. With one, the SOL row shows
  // at once and the USDC row joins when its token is there.
  return (
    <ScrollView contentContainerStyle={[styles.list, { paddingBottom: bottom + 16 }]}>
      <Text role="heading" aria-level={2} style={[Typography.regular17_24, { color: theme.textSecondary }]}>
        {t('order.chooseAsset')}
      </Text>
      <TonProductComponent {...onTon} onSelect={choose(Currency.Ton)} />
      <SpecialJettonProduct {...onTon} assetCallback={choose(Currency.UsdTon)} />
      {solanaAddress ? (
        <SolanaWalletProduct theme={theme} address={solanaAddress} onSelect={choose(Currency.Sol)} />
      ) : null}
      {solanaAddress && usdc ? (
        <SolanaTokenProduct theme={theme} token={usdc} address={solanaAddress} onSelect={choose(Currency.UsdcSol)} />
      ) : null}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  list: { gap: 16, padding: 16 },
});
