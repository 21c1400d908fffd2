import { useEffect } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Animated, { FadeInUp, FadeOutDown } from 'react-native-reanimated';
import { t } from '@/i18n/t';
import { RequestShield } from '@/navigation/RequestShield';
import { useOwner } from '@/sync/card/polling';
import type { Address } from '@/ton/address';
import { useHasRunOut } from '@/ui/components/useCountdown';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { refreshOtp, useNuvelaOtp } from '../data/useNuvelaOtp';
import { PaymentOtpAction } from './PaymentOtpAction';
import { PaymentOtpTimer } from './PaymentOtpTimer';
import { useAnswerPayment } from './useAnswerPayment';

/** Home's block for a card payment that waits for its holder. One-time codes never show. */
export function PaymentOtpBanner({ address }: { address: Address }) {
  const owner = useOwner(address);
  const request = useNuvelaOtp(owner);
  if (request?.type !== 'confirmation_request' || request.status !== 'PENDING') return null;
  const until = Date.parse(request.expiresAt ?? '') / 1000;
  if (Number.isNaN(until)) return null;

  const { txnId, amount, currency, merchant } = request;
  // Nobody accepts what they can't see.
  if (!amount || !currency) return null;
  const summary = [amount, currency, merchant?.cleanName ?? merchant?.dirtyName].filter(Boolean).join(' ');
  return <HeldPayment owner={owner} id={txnId} summary={summary} until={until} />;
}

interface HeldPaymentProps {
  owner: string;
  id: string;
  summary: string;
  /** Unix seconds. */
  until: number;
}

function HeldPayment({ owner, id, summary, until }: HeldPaymentProps) {
  const theme = useTheme();
  const hasRunOut = useHasRunOut(until);
  useEffect(() => {
    if (hasRunOut) refreshOtp(owner);
  }, [hasRunOut, owner]);
  if (hasRunOut) return null;

  const white = { color: theme.textUnchangeable };
  return (
    <Animated.View entering={FadeInUp} exiting={FadeOutDown} style={[styles.banner, { backgroundColor: theme.accent }]}>
      <View style={styles.row}>
        <View aria-live="polite" style={styles.texts}>
          <Text role="heading" style={[Typography.semiBold17_24, white]}>
            {t('products.nuvela.otpBanner.title')}
          </Text>
          <Text numberOfLines={3} style={[Typography.regular15_20, white]}>
            {summary}
          </Text>
        </View>
        <PaymentOtpTimer until={until} />
      </View>
      <Answers key={`${owner}/${id}`} owner={owner} id={id} />
    </Animated.View>
  );
}

/** Made anew for each payment, with its shield: a tap that was meant for something else must not approve it. */
function Answers({ owner, id }: Pick<HeldPaymentProps, 'owner' | 'id'>) {
  const { answer, sending } = useAnswerPayment(owner, id);
  return (
    <View style={styles.row}>
      <PaymentOtpAction accept sending={sending} onAnswer={answer} />
      <PaymentOtpAction accept={false} sending={sending} onAnswer={answer} />
      <RequestShield />
    </View>
  );
}

const styles = StyleSheet.create({
  banner: { gap: 16, marginHorizontal: 16, padding: 16, borderRadius: 20 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  texts: { flex: 1, gap: 2 },
});
