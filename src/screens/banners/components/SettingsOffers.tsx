/*
 * Turns the offer facts of one address into banners: the server's banners first, in the order
 * given, then at most one card offer. Only the card offer is animated in and out and gets its tap
 * handler from here. A server banner receives just its data, the address and the screen's name.
 */
import Animated, { FadeInUp, FadeOutDown } from 'react-native-reanimated';
import type { Address } from '@/ton/address';
import { useAccountsAction } from '../../card/data/useAccountsAction';
import { settingsOffers } from '../data/offers';
import { useOfferFacts } from '../data/useOfferFacts';
import { NuvelaBanner } from './NuvelaBanner';
import { NuvelaDataDrivenBanner } from './NuvelaDataDrivenBanner';

/** The card service's banners at the top of a software wallet's settings. */
export function SettingsOffers({ address }: { address: Address }) {
  const { serverBanners, cardOffer } = settingsOffers(useOfferFacts(address));
  const openAccounts = useAccountsAction(address);
  return (
    <>
      {serverBanners.map((banner) => (
        <NuvelaDataDrivenBanner key={banner.id} banner={banner} address={address} screen="Settings" />
      ))}
      {cardOffer ? (
        <Animated.View entering={FadeInUp} exiting={FadeOutDown}>
          <NuvelaBanner {...cardOffer} address={address} isSettings onPress={openAccounts} />
        </Animated.View>
      ) : null}
    </>
  );
}
