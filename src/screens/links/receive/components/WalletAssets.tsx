/*
 * Lists what a wallet can receive: the coin and a special token on TON, then the Solana rows if
 * there is a Solana address, then a button to the list of other tokens. Choices on TON go back
 * through `onChoose`, also from that list, which gets it as its callback. The Solana rows don't
 * use it, but navigate to their own screen.
 */
import { StyleSheet, View } from 'react-native';
import type { ScreenAccount } from '@/core/appState/useScreenAccount';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import type { ReceivedAsset } from '@/navigation/params/links';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isSolanaImitation } from '@/sync/solana/tokenDisplay';
import { useSolanaTokens } from '@/sync/solana/useSolanaTokens';
import { AssetRow } from '@/ui/assets/AssetRow';
import { AssetViewType } from '@/ui/assets/assetViewType';
import { Press } from '@/ui/components/Press';
import { Icon } from '@/ui/icons/Icon';
import { ListHeading } from '@/ui/sections/ListHeading';
import { useFew } from '@/ui/sections/useFew';
import type { Theme } from '@/ui/theme/palettes';
import { raisedTheme } from '@/ui/theme/raisedTheme';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { SolanaTokenProduct } from '../../../products/components/rows/SolanaTokenProduct';
import { SolanaWalletProduct } from '../../../products/components/rows/SolanaWalletProduct';
import { SpecialJettonProduct } from '../../../products/components/rows/SpecialJettonProduct';
import { TonProductComponent } from '../../../products/components/rows/TonProductComponent';
import { usePickableAssets } from '../../../products/data/pickableAssets';

interface WalletAssetsProps {
  account: ScreenAccount;
  /** Of the assets on TON. Null is the coin. */
  onChoose: (asset: ReceivedAsset | null) => void;
}

/** The chooser's sections in wallet mode. */
export function WalletAssets({ account, onChoose }: WalletAssetsProps) {
  const { address, solanaAddress, isLedger } = account;
  // The rows get this theme as a prop, so they are drawn with the raised colours and not those of
  // the provider.
  const theme = raisedTheme(useTheme());
  const { isTestnet: testOnly } = useNetwork();
  const { navigateReceiveAssetsJettons } = useTypedNavigation();
  // Serves only to decide whether the button to the other tokens appears. While the list is
  // undefined or empty, the button and its heading stay away.
  const others = usePickableAssets({ owner: address, solanaAddress: '', isLedger, jettonsOnly: true });
  // What both TON rows need alike.
  const ofWallet = { theme, address, testOnly, isLedger };

  // `onChoose` is passed on as it is, so a token picked there arrives in the same way as one
  // picked here.
  const openTokens = () =>
    navigateReceiveAssetsJettons({
      assetCallback: onChoose,
      viewType: AssetViewType.Receive,
      includeNuvela: false,
      isLedger,
      hideSelection: true,
    });

  return (
    <>
      <ListHeading title={t('products.savings')} />
      <TonProductComponent {...ofWallet} onSelect={() => onChoose(null)} />
      <SpecialJettonProduct
        {...ofWallet}
        assetCallback={({ address, content }) => onChoose({ address: address.toString({ testOnly }), content })}
      />
      {solanaAddress ? <SolanaRows addr={solanaAddress} theme={theme} /> : null}
      {others?.length ? (
        <>
          <ListHeading title={t('jetton.productButtonTitle')} />
          <Press role="button" onPress={openTokens} style={styles.card}>
            <AssetRow
              theme={theme}
              name={t('receive.otherCoins')}
              icon={
                <View style={[styles.disc, { backgroundColor: theme.accent }]}>
                  <Icon name="more" color={theme.iconUnchangeable} />
                </View>
              }
              end={<Icon name="chevronRight" size={16} color={theme.iconPrimary} />}
            />
          </Press>
        </>
      ) : null}
    </>
  );
}

/**
 * A component of its own, so that the token hook runs only when there is an address; a hook can't
 * be called conditionally within the parent.
 */
function SolanaRows({ addr, theme }: { addr: string; theme: Theme }) {
  const { navigateSolanaReceive } = useTypedNavigation();
  // Tokens taken for imitations are left out before the list is cut, so they don't use up places
  // among the first rows. The result is undefined as long as the hook has no tokens.
  const tokens = useSolanaTokens(addr)?.filter(
    ({ address, symbol, name }) => !isSolanaImitation(address, symbol, name),
  );
  // The hook must run in each render, so a missing list counts as empty. `more` is rendered after
  // the rows that `few` holds.
  const [few, more] = useFew(tokens ?? [], 10);
  return (
    <>
      <SolanaWalletProduct theme={theme} address={addr} onSelect={() => navigateSolanaReceive({ addr })} />
      {few.map((token) => {
        // The receiving screen gets the mint and what it needs to show the token. A token without
        // a logo passes null.
        const asset = { mint: token.address, content: { icon: token.logoURI ?? null, name: token.name } };
        const open = () => navigateSolanaReceive({ addr, asset });
        return <SolanaTokenProduct key={token.address} theme={theme} token={token} address={addr} onSelect={open} />;
      })}
      {more}
    </>
  );
}

const styles = StyleSheet.create({
  card: { borderRadius: 20, overflow: 'hidden' },
  disc: { width: 46, height: 46, borderRadius: 23, alignItems: 'center', justifyContent: 'center' },
});
