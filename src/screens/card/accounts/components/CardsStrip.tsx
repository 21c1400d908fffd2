import { type ReactNode, useEffect, useId, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import Svg, { Defs, LinearGradient, Rect, Stop } from 'react-native-svg';
import { t } from '@/i18n/t';
import type { NuvelaAppParams } from '@/navigation/params/card';
import { isWeb } from '@/platform/os';
import { Press } from '@/ui/components/Press';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { type CardFace, LARGE_FACE, NuvelaAccountCard } from './NuvelaAccountCard';

interface CardsStripProps {
  accountId: string;
  cards: readonly (CardFace & { id?: string })[];
  /** What the strip's end fades into. */
  ground: string;
  /** Makes a button of each face, and of the tile that orders one more. */
  onOpen?: (target: NuvelaAppParams) => void;
  /** Whether it has more than there is room for. Until then it leaves a drag to the row. */
  onScrollsChange: (scrolls: boolean) => void;
}

export const STRIP_HEIGHT = 66;
const FADE_WIDTH = 40;
const GAP = 8;
const INSET = 20;

/** The cards of an account, side by side. */
export function CardsStrip({ accountId, cards, ground, onOpen, onScrollsChange }: CardsStripProps) {
  const theme = useTheme();
  const fade = useId();
  const canOrder = cards.length === 0 || cards.some(({ provider }) => provider !== 'dadodovud-avive');

  const width = INSET + (cards.length + Number(canOrder)) * (LARGE_FACE.width + GAP) - GAP;
  const [room, setRoom] = useState(Number.POSITIVE_INFINITY);
  const scrolls = width > room;
  useEffect(() => onScrollsChange(scrolls), [scrolls, onScrollsChange]);

  const item = (key: string | number, label: string, target: NuvelaAppParams, face: ReactNode) =>
    onOpen ? (
      <Press key={key} role="button" label={label} onPress={() => onOpen(target)}>
        {face}
      </Press>
    ) : (
      <View key={key}>{face}</View>
    );

  return (
    <View style={styles.strip} onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout.width)}>
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        // Switched off in a browser, it would hold the list around it still as well.
        scrollEnabled={scrolls || isWeb}
        style={isWeb && !scrolls && leavesSideways}
        contentContainerStyle={[styles.items, scrolls && styles.pastFade]}
      >
        {cards.map((card, index) =>
          item(
            card.id ?? index,
            `${t('products.nuvela.card.card')} ${index + 1}`,
            // The public list may keep a card's id to itself.
            card.id ? { type: 'card', id: card.id } : { type: 'account', id: accountId },
            <NuvelaAccountCard card={card} theme={theme} isLarge />,
          ),
        )}
        {canOrder
          ? item(
              'order',
              t('solana.instructions.issueCard'),
              { type: 'createCard', id: accountId },
              <View style={[styles.tile, { backgroundColor: theme.divider }]}>
                <Icon name="plus" color={theme.textSecondary} />
              </View>,
            )
          : null}
      </ScrollView>
      {scrolls ? (
        <Svg width={FADE_WIDTH} height={STRIP_HEIGHT} style={styles.fade} aria-hidden>
          <Defs>
            <LinearGradient id={fade} x1="0" y1="0" x2="1" y2="0">
              <Stop offset="0" stopColor={ground} stopOpacity={0} />
              <Stop offset="1" stopColor={ground} />
            </LinearGradient>
          </Defs>
          <Rect width={FADE_WIDTH} height={STRIP_HEIGHT} fill={`url(#${fade})`} />
        </Svg>
      ) : null}
    </View>
  );
}

// The toolkit's types know no such style.
const leavesSideways = { touchAction: 'pan-y' } as object;

const styles = StyleSheet.create({
  strip: { flex: 1, minWidth: INSET + LARGE_FACE.width, height: STRIP_HEIGHT },
  items: { alignItems: 'center', gap: GAP, paddingLeft: INSET },
  pastFade: { paddingRight: FADE_WIDTH },
  tile: { ...LARGE_FACE, alignItems: 'center', justifyContent: 'center' },
  // A strip may end within a pixel, of which the cards below would show.
  fade: { position: 'absolute', top: 0, right: -1, pointerEvents: 'none' },
});
