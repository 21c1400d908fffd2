/*
 * Shows a strip that opens the rewards link from the app's configuration outside the app. Closing
 * it adds an id made from the owner to the hidden banners, and the next render finds that id and
 * draws nothing.
 */
import { Image } from 'expo-image';
import { StyleSheet } from 'react-native';
import Animated, { FadeInUp, FadeOutDown } from 'react-native-reanimated';
import { openOutside } from '@/core/links/openOutside';
import { useHiddenBanners, useMarkBannerHidden } from '@/core/preferences/hiddenBanners';
import { t } from '@/i18n/t';
import { useAppConfig } from '@/sync/config/appConfig';
import points from '../../../../../assets/banners/points.webp';
import { StripBanner } from '../../../banners/components/StripBanner';
import { isWebLink } from '../../data/pages';

/** Leads to the issuer's rewards, until it is closed for this owner. */
export function EthenaPointsBanner({ owner }: { owner: string }) {
  const link = useAppConfig().resources?.ethena;
  // The owner is part of the id, so closing the strip for one account leaves it in place for
  // another.
  const id = `ethena-points-banner-${owner}`;
  const isHidden = useHiddenBanners().includes(id);
  const markHidden = useMarkBannerHidden();
  // Stands after the hooks, which React needs in the same order on each render. A missing link
  // hides the strip as well, so a press has something to open.
  if (isHidden || !isWebLink(link)) return null;
  return (
    <Animated.View entering={FadeInUp} exiting={FadeOutDown}>
      <StripBanner
        title={t('products.staking.pools.ethenaPoints')}
        description={t('products.staking.pools.ethenaPointsDescription')}
        colours={['#372DC8', '#478CF3']}
        picture={<Image source={points} alt="" style={styles.picture} />}
        onPress={() => openOutside(link)}
        onClose={() => markHidden(id)}
      />
    </Animated.View>
  );
}

const styles = StyleSheet.create({ picture: { width: 106, height: 106 } });
