/*
 * Draws a payment card as a picture with its last digits and the mark of its payment system laid
 * over it. The picture follows from the design, the provider and the theme, and the two sizes
 * differ only in the frame and the places of digits and mark. The digits depend on the app lock
 * setting, which each card reads for itself, so callers pass them unmasked.
 */
import { Image } from 'expo-image';
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useLockAppWithAuthState } from '@/core/preferences/appLock';
import type { Theme } from '@/ui/theme/palettes';
import blackDark from '../../../../../assets/cards/blackDark.webp';
import blackLight from '../../../../../assets/cards/blackLight.webp';
import dogs from '../../../../../assets/cards/dogs.webp';
import mastercard from '../../../../../assets/cards/mastercard.webp';
import violetDark from '../../../../../assets/cards/violetDark.webp';
import violetLight from '../../../../../assets/cards/violetLight.webp';
import visa from '../../../../../assets/cards/visa.webp';

/** What shows of a card, from either list. */
export interface CardFace {
  /**
   * Each field may be missing: without digits no text is drawn, with an unknown schema no mark,
   * and an unknown provider gets the black picture.
   */
  provider?: string | null;
  design?: string | null;
  schema?: string | null;
  lastFourDigits?: string | null;
}

interface NuvelaAccountCardProps {
  card: CardFace;
  theme: Theme;
  /** `LARGE_FACE` in place of 46 by 30. */
  isLarge?: boolean;
}

/**
 * The strip of cards computes its width from this and gives its order tile the same shape, so a
 * change here moves both.
 */
export const LARGE_FACE = { width: 72, height: 46, borderRadius: 8 };

/** Stands for digits and balances on a phone that anybody can open. */
export const MASK = '****';

/**
 * The design goes first: a DOGS card looks the same for any provider and in both themes. Only the
 * other pictures have a dark and a light form.
 */
function pictureOf({ provider, design }: CardFace, isDark: boolean) {
  if (design === 'DOGS') return dogs;
  if (provider === 'dadodovud-avive' || provider === 'decards-decards') return isDark ? violetDark : violetLight;
  return isDark ? blackDark : blackLight;
}

/** The small picture of a payment card. */
export const NuvelaAccountCard = memo(function NuvelaAccountCard({ card, theme, isLarge }: NuvelaAccountCardProps) {
  // The real digits show only while this is true. Otherwise `MASK` takes their place, but a card
  // without digits gets no mask either.
  const [isLocked] = useLockAppWithAuthState();
  const place = isLarge ? large : small;
  return (
    <View style={[styles.frame, place.frame]}>
      <Image source={pictureOf(card, theme.style === 'dark')} alt="" style={StyleSheet.absoluteFill} />
      {card.lastFourDigits ? (
        <Text style={[styles.digits, place.digits, { color: theme.textUnchangeable }]}>
          {isLocked ? card.lastFourDigits : MASK}
        </Text>
      ) : null}
      {card.schema === 'visa' ? <Image source={visa} alt="" style={[styles.visa, place.mark]} /> : null}
      {card.schema === 'mc' ? <Image source={mastercard} alt="" style={[styles.mastercard, place.mark]} /> : null}
    </View>
  );
});

const styles = StyleSheet.create({
  frame: { overflow: 'hidden' },
  digits: { position: 'absolute', fontSize: 10, lineHeight: 10, fontWeight: '500' },
  visa: { position: 'absolute', width: 23, height: 12 },
  mastercard: { position: 'absolute', width: 16, height: 10 },
});

const large = StyleSheet.create({ frame: LARGE_FACE, digits: { left: 8, bottom: 8 }, mark: { right: 8, bottom: 8 } });

/**
 * The scale turns the 23 by 12 visa mark into about 14 by 7. Its origin is the right bottom
 * corner, so the offsets of 3 and 5 still hold after the shrinking.
 */
const small = StyleSheet.create({
  frame: { width: 46, height: 30, borderRadius: 6 },
  digits: { left: 4, bottom: 4 },
  // At its full size it would cover the digits.
  mark: { right: 3, bottom: 5, transform: [{ scale: 0.6 }], transformOrigin: 'right bottom' },
});
