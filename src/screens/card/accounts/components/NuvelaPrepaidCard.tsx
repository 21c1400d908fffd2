/*
 * Draws a prepaid card as one row with its small picture, its name and its balance, and opens the
 * card's page on a press. The app lock setting decides whether digits and balance are shown or
 * masked, and the masked name is also what the swipe gets. The same row goes into a swipeable or a
 * plain button, depending on whether the caller gave it an action.
 */
import { memo } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import Animated from 'react-native-reanimated';
import { useLockAppWithAuthState } from '@/core/preferences/appLock';
import { t } from '@/i18n/t';
import { prepaidBalance } from '@/sync/balances/cardBalance';
import type { NuvelaPrepaidCard as PrepaidCard } from '@/sync/card/cardRecords';
import { PerfText } from '@/ui/components/PerfText';
import { Press } from '@/ui/components/Press';
import { SwipeRow } from '@/ui/components/SwipeRow';
import { useAnimatedPressedInOut } from '@/ui/components/useAnimatedPressedInOut';
import { currencySymbol } from '@/ui/format/currency';
import { ValueComponent } from '@/ui/format/ValueComponent';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { useOpenCardPage } from '../../data/openCardPage';
import { useReadiness } from '../../data/readiness';
import type { Holder } from '../data/holder';
import { MASK, NuvelaAccountCard } from './NuvelaAccountCard';
import { type RowSwipe, swipeOf } from './rowSwipe';

interface NuvelaPrepaidCardProps extends Holder, RowSwipe<PrepaidCard> {
  card: PrepaidCard;
  /** Runs first on a press. */
  onBeforeOpen?: () => void;
  style?: StyleProp<ViewStyle>;
  /** Of the row's surface. */
  itemStyle?: StyleProp<ViewStyle>;
}

/**
 * The list of hidden cards lays out its rows by this, so the row's style has to keep to it.
 */
export const PREPAID_ROW_HEIGHT = 84;

/** A card with a balance of its own. */
export const NuvelaPrepaidCard = memo(function NuvelaPrepaidCard(props: NuvelaPrepaidCardProps) {
  const { owner, isLedger, card, onBeforeOpen, style, itemStyle } = props;
  const theme = useTheme();
  const openPage = useOpenCardPage(isLedger);
  const isReady = useReadiness(owner).forRows;
  const [isLocked] = useLockAppWithAuthState();
  // The animated style belongs on the row, and the remaining props on the button around it, which
  // notices the press.
  const { animatedStyle, ...shrinking } = useAnimatedPressedInOut();

  // There are three outcomes: the real digits, the mask, or an empty string for a card that has
  // none. The mask thus appears only where there is something to hide.
  const lastFourDigits = card.lastFourDigits ? (isLocked ? card.lastFourDigits : MASK) : '';
  const title = t('products.nuvela.accounts.prepaidCard', { lastFourDigits });
  // Without digits the translated title can be left with a bare asterisk, which is cut together
  // with the space before it: 'Card *' becomes 'Card'.
  const name = lastFourDigits ? title : title.replace(/\s*\*/, '');
  // Null stands for a balance that can't be shown as a number, and is drawn as a dash below.
  const balance = prepaidBalance(card.fiatBalance);
  const [primary, secondary] = [{ color: theme.textPrimary }, { color: theme.textSecondary }];

  // The caller's handler runs before the page opens, so that it can still act on the screen the
  // press came from.
  const onPress = () => {
    onBeforeOpen?.();
    openPage({ type: 'prepaid', id: card.id }, { isReady });
  };
  // `style` goes to the outer button and `itemStyle` to the surface within, so margins belong in
  // the first and colours in the second.
  const press = { role: 'button', onPress, pressedStyle: styles.pressed, style, ...shrinking } as const;
  const swipe = swipeOf(props, card, name);

  // The animated style comes last, so that `itemStyle` can't override it. Exactly one of mask,
  // dash and value is drawn, and the mask comes before the dash: a masked row doesn't tell that
  // its balance is unknown. The currency's symbol shows in each case.
  const row = (
    <Animated.View style={[styles.row, { backgroundColor: theme.surfaceOnBg }, itemStyle, animatedStyle]}>
      <NuvelaAccountCard card={card} theme={theme} />
      <View style={styles.texts}>
        <PerfText numberOfLines={1} ellipsizeMode="middle" style={[Typography.semiBold17_24, primary]}>
          {name}
        </PerfText>
        <Text numberOfLines={1} style={[Typography.regular15_20, secondary]}>
          {t('products.nuvela.accounts.prepaidCardDescription')}
        </Text>
      </View>
      <Text numberOfLines={1} style={[Typography.semiBold17_24, primary]}>
        {isLocked ? null : MASK}
        {isLocked && balance === null ? '—' : null}
        {isLocked && balance !== null ? (
          <ValueComponent value={balance} precision={2} centFontStyle={secondary} />
        ) : null}
        <Text style={secondary}>{` ${currencySymbol(card.fiatCurrency)}`}</Text>
      </Text>
    </Animated.View>
  );
  // The row has no buttons inside, so the swipeable row can be the button itself and takes the
  // same press props as the plain one.
  return swipe ? (
    <SwipeRow {...press} {...swipe}>
      {row}
    </SwipeRow>
  ) : (
    <Press {...press}>{row}</Press>
  );
});

/**
 * Only the texts stretch, so a long name is shortened in favour of the picture and the balance.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    height: PREPAID_ROW_HEIGHT,
    paddingHorizontal: 20,
    borderRadius: 20,
    overflow: 'hidden',
  },
  texts: { flex: 1 },
  pressed: { opacity: 0.8 },
});
