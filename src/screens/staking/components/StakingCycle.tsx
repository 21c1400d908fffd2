/*
 * Tells a member when a deposit or a withdrawal takes effect. `locked` chooses between two faces:
 * a countdown to the cycle's end with a progress ring, or a title and a green note that the change
 * is immediate. The ring is a component of its own, so its countdown hook runs just while the ring
 * is mounted. Both the text and the ring start from the same `stakeUntil`, but the ring counts to
 * a later moment.
 */
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { AboutIconButton } from '@/ui/components/AboutIconButton';
import { ReAnimatedCircularProgress } from '@/ui/components/ReAnimatedCircularProgress';
import { useCountdown } from '@/ui/components/useCountdown';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { cycleFill, cycleLength } from '../data/countdown';
import { Countdown } from './Countdown';

interface StakingCycleProps {
  /** The cycle's end, in Unix seconds. */
  stakeUntil: number;
  /** While a cycle runs. */
  locked: boolean;
  /** Speaks of a withdrawal request. */
  withdraw?: boolean;
  /**
   * Applied last, so it wins over the card's own style.
   */
  style?: StyleProp<ViewStyle>;
}

/** Says whether deposits and withdrawals take effect at once, or when. */
export function StakingCycle({ stakeUntil, locked, withdraw, style }: StakingCycleProps) {
  const theme = useTheme();
  const title = [Typography.semiBold17_24, styles.title, { color: theme.textPrimary }];
  // `withdraw` changes the note of a locked cycle and nothing else. When the cycle isn't locked,
  // this text is worked out but not shown.
  const lockedNote = t(withdraw ? 'products.staking.cycleNoteWithdraw' : 'products.staking.cycleNote');
  const note = locked ? lockedNote : t('products.staking.info.cooldownDescription');
  // The longer text behind the about button, whose title is the note itself.
  const more = t(locked ? 'products.staking.info.lockedAlert' : 'products.staking.info.cooldownAlert');
  return (
    <View style={[styles.card, { backgroundColor: theme.surfaceOnBg }, style]}>
      <View style={styles.texts}>
        {locked ? (
          <Text style={title}>
            {t('products.staking.nextCycle')} <Countdown until={stakeUntil} />
          </Text>
        ) : (
          <View style={styles.line}>
            <Text style={title}>{t('products.staking.info.cooldownTitle')}</Text>
            <Text numberOfLines={1} style={[Typography.regular15_20, { color: theme.accentGreen }]}>
              {t('products.staking.info.cooldownActive')}
            </Text>
          </View>
        )}
        <Text style={[Typography.regular15_20, { color: theme.textSecondary }]}>
          {note}
          <View style={styles.about}>
            <AboutIconButton title={note} description={more} />
          </View>
        </Text>
      </View>
      {locked ? <StakingCycleProgress stakeUntil={stakeUntil} /> : null}
    </View>
  );
}

function StakingCycleProgress({ stakeUntil }: { stakeUntil: number }) {
  const theme = useTheme();
  // In seconds: 28,800 on testnet, otherwise 129,600. With 64,800 of 129,600 left the ring is at
  // 95 - 50 = 45 percent. It stays empty for about the first 5 percent of the cycle, stands at 95
  // when `left` is 0, and is full once `left` reaches -6,480. Counting to one cycle later and
  // subtracting it again is what lets `left` go below zero.
  const cycle = cycleLength(useNetwork().isTestnet);
  // The ring is behind, and goes on filling after the cycle's end.
  const left = useCountdown(stakeUntil + cycle) - cycle;
  return (
    <ReAnimatedCircularProgress
      size={64}
      strokeWidth={8}
      color={theme.accent}
      backdropColor={theme.divider}
      progress={cycleFill(left, cycle)}
    />
  );
}

/**
 * `title` may shrink, so in the unlocked line a long title wraps and doesn't push the green text
 * out of the card.
 */
const styles = StyleSheet.create({
  card: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 70, padding: 20, borderRadius: 20 },
  texts: { flex: 1, gap: 2 },
  line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 8 },
  title: { flexShrink: 1 },
  about: { width: 22, height: 15 },
});
