/*
 * Shows a banner that can be closed, for one family of pools. The type picks the texts, the action
 * on a press and the atom that holds whether it is hidden. As that state lives in an atom and not
 * in the component, it outlasts the banner's unmounting, and another banner reading the same atom
 * hides with it.
 */
import { Image } from 'expo-image';
import { useAtom } from 'jotai';
import { StyleSheet } from 'react-native';
import Animated, { FadeIn, FadeOut } from 'react-native-reanimated';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import club from '../../../../../assets/banners/club.webp';
import { StripBanner } from '../../../banners/components/StripBanner';
import { joinActions, poolBannerHiddenAtoms, type RestrictedFamily } from '../data/joining';

/** Invites to a family of pools, until it is closed. */
export function RestrictedPoolBanner({ type }: { type: RestrictedFamily }) {
  const { isTestnet } = useNetwork();
  const navigation = useTypedNavigation();
  const [isHidden, setHidden] = useAtom(poolBannerHiddenAtoms[type]);
  // Comes after the hooks, which have to run in the same order on each render. Returning null
  // unmounts the animated view, and that is what starts its FadeOut.
  if (isHidden) return null;
  return (
    <Animated.View entering={FadeIn} exiting={FadeOut}>
      <StripBanner
        title={t(`products.staking.pools.${type}Banner`)}
        description={t(`products.staking.pools.${type}BannerDescription`)}
        colours={['#2F6BE0', '#5AA9F5']}
        picture={<Image source={club} alt="" style={styles.picture} />}
        onPress={() => joinActions[type](navigation, isTestnet)}
        onClose={() => setHidden(true)}
      />
    </Animated.View>
  );
}

const styles = StyleSheet.create({ picture: { width: 121, height: 96 } });
