/*
 * Shows one of two invitations, for TON or for USDe, with the same layout and the same
 * destination. The type picks the title, the picture and the yield that goes into the offer line.
 * The whole card is the button; the chip inside it is given no handler of its own.
 */
import { Image } from 'expo-image';
import { StyleSheet, Text, View } from 'react-native';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useUSDeStakingApy } from '@/sync/prices/usde';
import { Press } from '@/ui/components/Press';
import { NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import staking from '../../../../../assets/banners/staking.webp';
import stakingUsde from '../../../../../assets/banners/stakingUsde.webp';
import { ActionChip } from '../../../banners/components/ActionChip';
import { offerText } from '../../data/apyText';
import { useLiquidApy } from '../../data/yields';

/** Invites an account without a stake to the list of pools. */
export function StakingProductBanner({ type = 'ton', isLedger }: { type?: 'ton' | 'usde'; isLedger?: boolean }) {
  const theme = useTheme();
  const { navigateStakingPools } = useTypedNavigation();
  // Both yields are read whatever the type, since hooks must run in the same order on every
  // render. The one that doesn't apply is simply not used.
  const liquidApy = useLiquidApy();
  const usdeApy = useUSDeStakingApy()?.apy;
  const isTon = type === 'ton';
  // Each yield is paired with the symbol of its own coin. When no text comes back, the offer line
  // is left out and the title and button stay.
  const offer = isTon ? offerText(liquidApy, NATIVE_DISPLAY_SYMBOL) : offerText(usdeApy, 'USDe');
  return (
    <Press
      role="button"
      onPress={() => navigateStakingPools(isLedger)}
      style={[styles.card, { backgroundColor: theme.surfaceOnBg }]}
    >
      <View style={styles.texts}>
        <Text numberOfLines={2} style={[Typography.semiBold17_24, { color: theme.textPrimary }]}>
          {t(isTon ? 'products.staking.title' : 'products.staking.usdeTitle')}
        </Text>
        {offer ? <Text style={[Typography.regular15_20, { color: theme.textSecondary }]}>{offer}</Text> : null}
        <View style={styles.action}>
          <ActionChip
            text={t('products.staking.join.buttonTitle')}
            color={theme.textUnchangeable}
            backgroundColor={theme.accent}
            hasChevron
          />
        </View>
      </View>
      <Image source={isTon ? staking : stakingUsde} alt="" contentFit="contain" style={styles.picture} />
    </Press>
  );
}

/**
 * The picture takes a third of the width up to 140 and gets its height from the square ratio. The
 * texts fill what is left, and the minimum height keeps the card from collapsing when there is no
 * offer.
 */
const styles = StyleSheet.create({
  card: { flexDirection: 'row', alignItems: 'center', minHeight: 106, paddingRight: 10, borderRadius: 20 },
  texts: { flex: 1, gap: 2, paddingLeft: 20, paddingRight: 4, paddingVertical: 16 },
  action: { marginTop: 10 },
  picture: { width: '33%', maxWidth: 140, aspectRatio: 1 },
});
