import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { FadeInUp } from 'react-native-reanimated';
import { t } from '@/i18n/t';
import { RequestShield } from '@/navigation/RequestShield';
import { useOwner } from '@/sync/card/polling';
import type { Address } from '@/ton/address';
import { useHasRunOut } from '@/ui/components/useCountdown';
import { Places } from '@/ui/sections/Places';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { type InappOtp, refreshOtp, useNuvelaOtp } from '../data/useNuvelaOtp';
import { PaymentOtpAction } from './PaymentOtpAction';
import { PaymentOtpTimer } from './PaymentOtpTimer';
import { useAnswerPayment } from './useAnswerPayment';

/** Home's block for a card payment that waits for its holder. One-time codes never show. */
export function PaymentOtpBanner({ address }: { address: Address }) {
  const owner = useOwner(address);
  const request = useNuvelaOtp(owner);
  const held = request?.type === 'confirmation_request' && request.status === 'PENDING' ? request : null;
  const until = (held && Date.parse(held.expiresAt ?? '') / 1000) || 0;
  const hasRunOut = useHasRunOut(until);
  const [top, setTop] = useState(0);
  useEffect(() => {
    if (until && hasRunOut) refreshOtp(owner);
  }, [until, hasRunOut, owner]);
  return (
    // Another wallet's is gone at once.
    <Places key={owner} entering={FadeInUp} gap={24} onMove={setTop}>
      {/* Nobody accepts what they can't see. */}
      {held?.amount && held.currency && !hasRunOut ? (
        <HeldPayment owner={owner} request={held} until={until} top={top} />
      ) : null}
    </Places>
  );
}

interface HeldPaymentProps {
  owner: string;
  request: InappOtp;
  /** Unix seconds. */
  until: number;
  /** Where it stands among home's blocks. */
  top: number;
}

function HeldPayment({ owner, request: { txnId, amount, currency, merchant }, until, top }: HeldPaymentProps) {
  const theme = useTheme();
  const summary = [amount, currency, merchant?.cleanName ?? merchant?.dirtyName].filter(Boolean).join(' ');
  const white = { color: theme.textUnchangeable };
  return (
    <View style={[styles.banner, { backgroundColor: theme.accent }]}>
      <View style={styles.row}>
        <View aria-live="polite" style={styles.texts}>
          <Text role="heading" aria-level={2} style={[Typography.semiBold17_24, white]}>
            {t('products.nuvela.otpBanner.title')}
          </Text>
          <Text numberOfLines={3} style={[Typography.regular15_20, white]}>
            {summary}
          </Text>
        </View>
        <PaymentOtpTimer until={until} />
      </View>
      <Answers key={`${owner}/${txnId}/${summary}`} owner={owner} id={txnId} top={top} />
    </View>
  );
}

/**
 * Made anew for each payment and each amount, with its shield: a tap that was meant for something else must not approve it.
 * The shield rises again when the payment moves, as one does when a block above it leaves.
 */
function Answers({ owner, id, top }: { owner: string; id: string; top: number }) {
  const { answer, sending } = useAnswerPayment(owner, id);
  return (
    <View style={styles.row}>
      <PaymentOtpAction accept sending={sending} onAnswer={answer} />
      <PaymentOtpAction accept={false} sending={sending} onAnswer={answer} />
      <RequestShield key={top} />
    </View>
  );
}

const styles = StyleSheet.create({
  banner: { gap: 16, marginHorizontal: 16, padding: 16, borderRadius: 20 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  texts: { flex: 1, gap: 2 },
});
