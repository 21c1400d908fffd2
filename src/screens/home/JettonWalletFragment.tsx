/*
 * Shows one jetton of a wallet: balance, price, worth and history. The outer screen checks the
 * addresses in the route's parameters and goes back if one can't be parsed; only then is the inner
 * part mounted, under a Suspense boundary that shows a skeleton while data loads. There the jetton
 * is loaded, mapped to its master state and checked for being verified or a scam, and the results
 * are handed to AssetScreen.
 */
import { Image } from 'expo-image';
import { Suspense, useEffect } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useNetwork } from '@/core/network';
import { fragment, useParams } from '@/navigation/fragment';
import type { JettonWalletParams } from '@/navigation/params/products';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useIsLedgerRoute } from '@/navigation/useIsLedgerRoute';
import { useVerifyJetton } from '@/sync/jettons/known';
import { mapJettonToMasterState } from '@/sync/jettons/masterState';
import { useJetton } from '@/sync/jettons/useJetton';
import { usePrice } from '@/sync/prices/prices';
import { parseAddress } from '@/ton/address';
import { JettonIcon } from '@/ui/assets/JettonIcon';
import { jettonFiat } from '@/ui/assets/jettonFiat';
import { fiatValueText } from '@/ui/format/fiat';
import { coins } from '@/ui/logos/coins';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { JettonWalletTransactions } from '../history/list/components/JettonWalletTransactions';
import { AssetScreen } from './components/AssetScreen';
import { AssetSkeleton } from './components/AssetSkeleton';

/** Whether the texts that name a jetton in somebody's hands are addresses. */
export const validateWalletAddresses = (owner: string, master: string, wallet?: string): boolean =>
  [owner, master, wallet].every((text) => text === undefined || parseAddress(text));

/** What a wallet holds of one jetton. */
export const JettonWalletFragment = fragment(JettonWalletScreen);

function JettonWalletScreen() {
  const params = useParams<'JettonWallet'>();
  const { goBack } = useTypedNavigation();
  const isValid = validateWalletAddresses(params.owner, params.master, params.wallet);
  // Navigation is a side effect and must not happen while rendering, so the screen renders nothing
  // and leaves from here.
  useEffect(() => {
    if (!isValid) goBack();
  }, [isValid, goBack]);
  if (!isValid) return null;
  return (
    <Suspense fallback={<AssetSkeleton />}>
      <JettonAsset {...params} />
    </Suspense>
  );
}

function JettonAsset({ owner, master, wallet }: JettonWalletParams) {
  const theme = useTheme();
  const { isTestnet } = useNetwork();
  const isLedger = useIsLedgerRoute();
  const [, currency] = usePrice();
  const jetton = useJetton({ owner, master, wallet });
  const state = jetton && mapJettonToMasterState(jetton, isTestnet);
  // Hooks have to run in the same order on every render, so this one comes before the early return
  // and copes with a state that is still missing.
  const { verified, isSCAM } = useVerifyJetton({ ticker: state?.symbol, name: state?.name, master: state?.address });
  // The state exists only where the jetton does, so both can be relied on from here on.
  if (!state) return <AssetSkeleton />;

  const { balance, decimals, symbol } = jetton;
  // The two are treated differently below: a price of 0 hides its line, while a worth of 0 is
  // still shown and only null hides it. The price text also loses its first space that has no
  // digit after it, so "1 234.50 €" would become "1 234.50€" and keep its grouping.
  const { price, worth } = jettonFiat(jetton, currency, isSCAM);
  const secondary = { color: theme.textSecondary };
  return (
    <AssetScreen
      symbol={symbol}
      isVerified={verified}
      isScam={isSCAM}
      price={
        price ? (
          <Text style={[Typography.regular13_18, secondary]}>
            {fiatValueText(price, currency).replace(/ (?=\D)/, '')}
          </Text>
        ) : null
      }
      icon={
        <View>
          <JettonIcon size={72} jetton={state} theme={theme} isTestnet={isTestnet} hideVerified />
          {verified ? (
            <Image source={coins.reza} style={[styles.badge, { borderColor: theme.backgroundPrimary }]} alt="" />
          ) : null}
        </View>
      }
      balance={balance}
      decimals={decimals}
      worth={
        worth === null ? null : (
          <Text style={[Typography.regular17_24, secondary]}>{fiatValueText(worth, currency)}</Text>
        )
      }
      asset={{ type: 'jetton', jetton }}
      isLedger={isLedger}
      renderHistory={(header) => (
        <JettonWalletTransactions address={owner} jetton={jetton} ledger={isLedger} header={header} />
      )}
    />
  );
}

const styles = StyleSheet.create({
  badge: { position: 'absolute', right: -2, bottom: -2, width: 30, height: 30, borderRadius: 15, borderWidth: 2 },
});
