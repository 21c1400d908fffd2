/*
 * Draws the card offer with a chip that follows the wallet's enrolment. ChipActionBanner reads the
 * account status, turns it into a kind and passes that to EnrolmentCard, which needs only its
 * props and the theme. The kind picks a row of `steps`, and whatever that row leaves open comes
 * from the dogs texts or the service's content. A tap goes to the caller and then back to the
 * enrolment hook.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useDogsRef } from '@/core/links/dogsRef';
import { t } from '@/i18n/t';
import { useNuvelaAccountStatus } from '@/sync/card/useNuvelaAccountStatus';
import type { Address } from '@/ton/address';
import { Press } from '@/ui/components/Press';
import { Drawing } from '@/ui/drawings/Scene';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { type BannerContent, bannerTexts } from '../data/bannerTexts';
import { type EnrolmentKind, useEnrolmentKind } from '../data/enrolmentKind';
import { ActionChip } from './ActionChip';
import { cardServiceGradient, filledWith } from './gradient';
import { pictures } from './pictures';

interface OfferProps {
  content: BannerContent;
  /** In the card service's colours. */
  gradient?: boolean;
  onPress: () => void;
}

/** Home's card offer. Its chip names the next step of the wallet's enrolment. */
export function ChipActionBanner({ address, onPress, ...offer }: OfferProps & { address: Address }) {
  // The hook gives both the kind to show and a callback that has to hear of each tap.
  const [kind, noteTap] = useEnrolmentKind(useNuvelaAccountStatus(address));
  const press = () => {
    onPress();
    noteTap();
  };
  return <EnrolmentCard {...offer} kind={kind} isDogs={useDogsRef()} onPress={press} />;
}

/**
 * What the chip and subtitle say for each kind. A null subtitle keeps the text the card would have
 * anyway; a null row means there is no step to show, so the content's own action is used. `as
 * const` keeps the exact names, which are used as translation, icon and theme keys.
 */
const steps = {
  email: { subtitle: 'fewMore', action: 'emailAction', icon: 'more', colour: 'warning' },
  kyc: { subtitle: 'fewMore', action: 'kycAction', icon: 'more', colour: 'warning' },
  ready: { subtitle: 'ready', action: 'readyAction', icon: 'check', colour: 'accentGreen' },
  error: { subtitle: null, action: 'failedAction', icon: 'close', colour: 'accentRed' },
  'not-active': null,
} as const;

interface EnrolmentCardProps extends OfferProps {
  /**
   * Must be a key of `steps`.
   */
  kind: EnrolmentKind;
  isDogs?: boolean;
}

export function EnrolmentCard({ content, kind, isDogs, gradient, onPress }: EnrolmentCardProps) {
  const theme = useTheme();
  const given = bannerTexts(content);
  const step = steps[kind];
  // The dogs title wins in every kind, unlike the dogs subtitle, which gives way to a step's own.
  const title = isDogs ? t('products.nuvela.banner.dogsTitle') : given.title;
  // The step's subtitle comes first, then the dogs one, then the content's. With isDogs, 'kyc'
  // shows 'fewMore' but 'error', whose subtitle is null, shows 'dogsSubtitle'. Without isDogs,
  // 'error' shows the content's subtitle.
  const subtitleKey = step?.subtitle ?? (isDogs && 'dogsSubtitle');
  const subtitle = subtitleKey ? t(`products.nuvela.banner.${subtitleKey}`) : given.subtitle;

  // Stands last in the style lists so that it overrides the theme's text colours. Without a
  // gradient it is falsy, which React Native skips.
  const light = gradient && { color: theme.textUnchangeable };
  // Used only when there is no step. On the gradient the chip is filled with the colour that the
  // card's texts have there, and its own text is dark.
  const plainChip = gradient
    ? { backgroundColor: theme.textUnchangeable, color: theme.black }
    : { backgroundColor: theme.accent, color: theme.textUnchangeable };
  return (
    <Press
      role="button"
      onPress={onPress}
      style={[styles.card, gradient ? filledWith(cardServiceGradient) : { backgroundColor: theme.surfaceOnBg }]}
    >
      <View style={styles.texts}>
        <Text numberOfLines={2} style={[Typography.semiBold17_24, { color: theme.textPrimary }, light]}>
          {title}
        </Text>
        <Text
          numberOfLines={2}
          style={[Typography.regular15_20, styles.subtitle, { color: theme.textSecondary }, light]}
        >
          {subtitle}
        </Text>
        {step ? (
          <ActionChip
            text={t(`products.nuvela.banner.${step.action}`)}
            color={theme.textPrimary}
            backgroundColor={theme.divider}
            icon={
              <View style={[styles.sign, { backgroundColor: theme[step.colour] }]}>
                <Icon name={step.icon} size={14} color={theme.iconUnchangeable} />
              </View>
            }
            hasChevron
          />
        ) : (
          <ActionChip text={given.action} {...plainChip} hasChevron />
        )}
      </View>
      <View style={styles.picture}>
        <Drawing scene={isDogs ? pictures.dogs : pictures.cardOffer} />
      </View>
    </Press>
  );
}

/**
 * The sign is a circle: a 14 icon with 3 of padding on each side makes 20, twice the radius. Its
 * negative margin leaves 6 of the chip's 12 padding on the left.
 */
const styles = StyleSheet.create({
  card: { flexDirection: 'row', alignItems: 'center', gap: 8, padding: 16, paddingLeft: 20, borderRadius: 20 },
  texts: { flex: 1 },
  subtitle: { marginTop: 2, marginBottom: 12 },
  sign: { marginLeft: -6, padding: 3, borderRadius: 10 },
  picture: { width: '30%', maxWidth: 104 },
});
