/*
 * Offers the selected wallet things to add, a card and staking, on a sheet that closes itself
 * before the chosen one opens. The card depends on an invitation, while the staking banner is
 * there for every wallet. Both taps pass through closeAnd, which keeps the order of closing and
 * opening in one place.
 */
import { Image } from 'expo-image';
import { StyleSheet, Text, View } from 'react-native';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { fragment } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useIsNuvelaInvited } from '@/sync/card/useIsNuvelaInvited';
import { NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import staking from '../../../../assets/banners/staking.webp';
import { CardOffer } from '../../banners/components/CardOffer';
import { ProductBanner } from '../../banners/components/ProductBanner';
import { useOpenOffer } from '../../banners/data/useOpenOffer';
import { StakingSheet } from '../../staking/components/StakingSheet';
import { offerText } from '../../staking/data/apyText';
import { useLiquidApy } from '../../staking/data/yields';

/** What the selected wallet could add: a card, a stake. */
export const ProductsFragment = fragment(Products);

function Products() {
  const theme = useTheme();
  const { isTestnet } = useNetwork();
  const { goBack, navigateStakingPools } = useTypedNavigation();
  const address = useSelectedAccount()?.address;
  // Undefined until the answer is there, which counts as no invitation, so the card offer appears
  // late rather than vanishing.
  const isInvited = useIsNuvelaInvited(address, isTestnet)?.allowed;
  // Worked out on testnet too, because the hook inside can't be skipped, but the banner shows a
  // fixed text there instead.
  const offer = offerText(useLiquidApy(), NATIVE_DISPLAY_SYMBOL);
  const openOffer = useOpenOffer(address);

  // Returns a handler, so nothing runs while drawing. goBack has to come first: in the other order
  // it would close the screen just opened and leave this sheet standing.
  const closeAnd = (open: () => void) => () => {
    goBack();
    open();
  };
  const surface = { backgroundColor: theme.surfaceOnElevation };
  return (
    <StakingSheet hasBackButton>
      <View style={styles.offers}>
        <Text role="heading" style={[Typography.semiBold32_38, { color: theme.textPrimary }]}>
          {t('products.addNew')}
        </Text>
        {isInvited ? <CardOffer style={surface} onPress={closeAnd(() => openOffer({ type: 'create' }))} /> : null}
        <ProductBanner
          title={t('products.staking.title')}
          subtitle={isTestnet ? t('products.staking.subtitle.devPromo') : offer}
          illustration={<Image source={staking} alt="" contentFit="contain" style={StyleSheet.absoluteFill} />}
          reverse
          style={surface}
          onPress={closeAnd(navigateStakingPools)}
        />
      </View>
    </StakingSheet>
  );
}

const styles = StyleSheet.create({ offers: { gap: 16 } });
