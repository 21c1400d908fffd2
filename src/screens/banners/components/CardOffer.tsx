import type { StyleProp, ViewStyle } from 'react-native';
import { t } from '@/i18n/t';
import { Drawing } from '@/ui/drawings/Scene';
import { ProductBanner } from './ProductBanner';
import { pictures } from './pictures';

/** The card offer in the app's own words. */
export const CardOffer = (props: { onPress: () => void; style?: StyleProp<ViewStyle> }) => (
  <ProductBanner
    {...props}
    title={t('products.nuvela.card.defaultTitle')}
    subtitle={t('products.nuvela.card.defaultSubtitle')}
    illustration={<Drawing scene={pictures.cardOffer} />}
    reverse
  />
);
