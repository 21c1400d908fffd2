/*
 * Turns the choice made by homeOffers into banners on home. The facts about the wallet and the
 * servers' product go in; a promo, a list of service banners and a card offer come out, and each
 * is drawn if present, in that order. The promo opens its page in the in-app web view, while the
 * card offers go through useOpenOffer.
 */
import { MixpanelEvent } from '@/core/analytics/events';
import { trackEvent } from '@/core/analytics/mixpanel';
import { useNetwork } from '@/core/network';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { addressKey } from '@/sync/cache/addressKey';
import type { Address } from '@/ton/address';
import { WImage } from '@/ui/components/WImage';
import { OnHome } from '@/ui/sections/OnHome';
import { homeOffers } from '../data/offers';
import { type BannerProduct, useBanners } from '../data/useBanners';
import { useOfferFacts } from '../data/useOfferFacts';
import { useOpenOffer } from '../data/useOpenOffer';
import { CardOffer } from './CardOffer';
import { NuvelaBanner } from './NuvelaBanner';
import { NuvelaDataDrivenBanner } from './NuvelaDataDrivenBanner';
import { ILLUSTRATION_SIZE, ProductBanner } from './ProductBanner';

/** Home's block of what the servers offer: the maker's promo, the card service's banners, or its card. */
export function HomeOffers({ address, isLedger }: { address: Address; isLedger?: boolean }) {
  // The product is undefined until useBanners has a value, and homeOffers has to cope with that.
  const { promo, serverBanners, cardOffer } = homeOffers(useOfferFacts(address, isLedger), useBanners()?.product);
  const openOffer = useOpenOffer(address, isLedger);
  // Shared by both forms of the card offer, so they start the same request whoever wrote the
  // words.
  const getCard = () => openOffer({ type: 'create' });
  // `cardOffer` is either the word 'built-in' or an object with the service's id and content. The
  // word has to be ruled out before the spread.
  return (
    <OnHome>
      {promo ? <ServerPromo product={promo} address={address} /> : null}
      {serverBanners.map((banner) => (
        <NuvelaDataDrivenBanner key={banner.id} banner={banner} address={address} screen="Home" />
      ))}
      {cardOffer === 'built-in' ? <CardOffer onPress={getCard} /> : null}
      {cardOffer && cardOffer !== 'built-in' ? (
        <NuvelaBanner {...cardOffer} address={address} onPress={getCard} />
      ) : null}
    </OnHome>
  );
}

function ServerPromo({ product, address }: { product: BannerProduct; address: Address }) {
  // The id serves twice: as the product's name in the click event and as the web view's refId.
  const { id, title, description, image, url } = product;
  const network = useNetwork();
  const { navigateDAppWebView } = useTypedNavigation();
  // The click is reported first and then the page is opened.
  const open = () => {
    trackEvent(
      MixpanelEvent.ProductBannerClick,
      { product: id, address: addressKey(address, network) },
      network.isTestnet,
    );
    navigateDAppWebView({
      url,
      refId: id,
      useMainButton: true,
      useStatusBar: false,
      useQueryAPI: true,
      useToaster: true,
    });
  };
  // The remote image gets a fixed square of ILLUSTRATION_SIZE.
  return (
    <ProductBanner
      title={title}
      subtitle={description}
      illustration={<WImage src={image} width={ILLUSTRATION_SIZE} height={ILLUSTRATION_SIZE} />}
      reverse
      onPress={open}
    />
  );
}
