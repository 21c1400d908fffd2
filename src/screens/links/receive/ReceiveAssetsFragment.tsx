/*
 * Lets the user pick what to receive and passes the choice on. In wallet mode the list is
 * WalletAssets, which reports through choose; otherwise CardAccounts is shown. Until there is an
 * account, only the header and the banner appear.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { MaestraEvent } from '@/core/analytics/marketing';
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { useNetwork } from '@/core/network';
import { useOwnBounceable } from '@/core/preferences/addressFormats';
import { useAppMode } from '@/core/preferences/appMode';
import { fragment, useParams } from '@/navigation/fragment';
import type { ReceivedAsset } from '@/navigation/params/links';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useHandBack } from '@/navigation/useHandBack';
import { useTrackPageView } from '@/navigation/useTrackPageView';
import { isIos } from '@/platform/os';
import { SheetHeader } from '@/ui/components/SheetHeader';
import { ChangellyBanner } from '../../banners/components/ChangellyBanner';
import { CardAccounts } from './components/CardAccounts';
import { WalletAssets } from './components/WalletAssets';

/** Lists what the wallet can receive. */
export const ReceiveAssetsFragment = fragment(ReceiveAssetsScreen);

function ReceiveAssetsScreen() {
  const { title, assetCallback } = useParams<'ReceiveAssets'>();
  const { bottom } = useSafeAreaInsets();
  const navigation = useTypedNavigation();
  const handBack = useHandBack();
  const { isTestnet: testOnly } = useNetwork();
  const account = useScreenAccount();
  // The hooks run on every render, also without an account, so they are given undefined then
  // instead of being skipped.
  const bounceable = useOwnBounceable(account?.isLedger);
  const [isWallet] = useAppMode(account?.address);
  useTrackPageView(MaestraEvent.ViewReceivePage);

  // A null asset stays null for the callback but becomes undefined for the receive screen.
  const choose = (asset: ReceivedAsset | null) => {
    // When a screen has asked for the choice, the asset goes back to it through handBack, and the
    // return keeps the receive screen from opening too.
    if (assetCallback) return handBack(() => assetCallback(asset));
    const isLedger = account?.isLedger;
    // The same account gives different text depending on testOnly and bounceable, so both must
    // match the network and the preference in use.
    const addr = account?.address.toString({ testOnly, bounceable });
    navigation.navigateReceive({ addr, asset: asset ?? undefined }, isLedger);
  };

  // The list keeps clear of the bottom inset itself except on iOS: an inset of 24 gives a padding
  // of 40, on iOS it is 0.
  return (
    <View style={styles.fill}>
      <SheetHeader title={title} onClosePressed={navigation.goBack} />
      <ScrollView contentContainerStyle={[styles.list, { paddingBottom: isIos ? 0 : bottom + 16 }]}>
        <ChangellyBanner onPress={navigation.navigateSwap} />
        {account && isWallet ? <WalletAssets account={account} onChoose={choose} /> : null}
        {account && !isWallet ? <CardAccounts owner={account.address} isLedger={account.isLedger} /> : null}
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  list: { gap: 16, paddingTop: 16, paddingHorizontal: 16 },
});
