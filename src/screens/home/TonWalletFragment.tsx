/*
 * Shows a wallet's native coin: balance, price, worth and history. The outer screen parses the
 * owner from the route and goes back if that fails, so the inner part always has a parsed address.
 * The inner part reads the balance and draws price and worth through one helper, which differs
 * only in amount and text style.
 */
import { Image } from 'expo-image';
import { Suspense, useEffect } from 'react';
import { fragment, useParams } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useIsLedgerRoute } from '@/navigation/useIsLedgerRoute';
import { useAccountLite } from '@/sync/chain/accountLite';
import { type Address, parseAddress } from '@/ton/address';
import { toNano } from '@/ton/coins';
import { NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import { PriceComponent } from '@/ui/format/PriceComponent';
import { coins } from '@/ui/logos/coins';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { WalletTransactions } from '../history/list/components/WalletTransactions';
import { AssetScreen } from './components/AssetScreen';
import { AssetSkeleton } from './components/AssetSkeleton';

/** A wallet's REZA. */
export const TonWalletFragment = fragment(TonWalletScreen);

function TonWalletScreen() {
  const { owner } = useParams<'TonWallet'>();
  const { goBack } = useTypedNavigation();
  const address = parseAddress(owner);
  // The effect depends on this boolean instead of the parsed address, so it runs again only when
  // the verdict changes and not whenever parsing gives a new value.
  const isWrong = !address;
  useEffect(() => {
    if (isWrong) goBack();
  }, [isWrong, goBack]);
  if (!address) return null;
  return (
    <Suspense fallback={<AssetSkeleton />}>
      <TonAsset owner={address} />
    </Suspense>
  );
}

/**
 * The price line is simply the worth of this amount, one whole coin in its smallest units.
 */
const oneCoin = toNano('1');

function TonAsset({ owner }: { owner: Address }) {
  const theme = useTheme();
  const isLedger = useIsLedgerRoute();
  // Undefined as long as the account isn't known, in which case no worth is shown. A balance of
  // zero is a known one and does get its worth, hence the comparison with undefined below.
  const balance = useAccountLite(owner)?.balance;
  const worth = (amount: bigint, textStyle: object) => (
    <PriceComponent
      amount={amount}
      theme={theme}
      style={{ height: 'auto', alignSelf: 'center', paddingHorizontal: 0, backgroundColor: 'transparent' }}
      textStyle={[textStyle, { color: theme.textSecondary }]}
    />
  );
  return (
    <AssetScreen
      symbol={NATIVE_DISPLAY_SYMBOL}
      price={worth(oneCoin, Typography.regular13_18)}
      icon={<Image source={coins.reza} style={{ width: 72, height: 72, borderRadius: 36 }} alt="" />}
      balance={balance}
      worth={balance === undefined ? null : worth(balance, Typography.regular17_24)}
      asset={{ type: 'ton' }}
      isLedger={isLedger}
      renderHistory={(header) => <WalletTransactions address={owner} ledger={isLedger} header={header} />}
    />
  );
}
