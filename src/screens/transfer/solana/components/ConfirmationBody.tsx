import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/t';
import { RequestShield } from '@/navigation/RequestShield';
import { RoundButton } from '@/ui/components/RoundButton';
import { WithDelay } from '@/ui/components/WithDelay';
import { WaitNote } from '@/ui/feedback/WaitNote';
import { ConfirmationFrame } from '@/ui/transfer/ConfirmationFrame';
import type { Reading } from '../data/useReading';
import { SolanaTransferFees } from './SolanaTransferFees';

/** By then an answer that is to come has come. */
const LONG_WAIT_MS = 10_000;

interface ConfirmationBodyProps {
  /** In lamports, undefined until it has been read. */
  fee: bigint | undefined;
  /** The button waits while there is none. */
  onConfirm?: () => Promise<void>;
  /** Until it is done, a button that goes on reading stands in the place of "Confirm". */
  reading?: Reading;
  children: ReactNode;
}

/** What is to be signed, over what that costs and "Confirm". */
export function ConfirmationBody({ fee, onConfirm, reading, children }: ConfirmationBodyProps) {
  const isRead = !reading || reading.isDone;
  const foot = (
    <>
      <SolanaTransferFees fee={fee} />
      {onConfirm ? null : (
        <WithDelay delay={LONG_WAIT_MS}>
          <WaitNote text={t('transfer.solana.error.networkRequestFailed')} />
        </WithDelay>
      )}
      {isRead ? (
        <RoundButton title={t('common.confirm')} disabled={!onConfirm} action={onConfirm} />
      ) : (
        <RoundButton title={t('common.continue')} onPress={reading.goOn} />
      )}
    </>
  );
  return (
    <View style={styles.fill}>
      <ConfirmationFrame button={foot} scroll={reading?.scroll}>
        {children}
      </ConfirmationFrame>
      {/* The half second runs from when there is something to confirm. */}
      {onConfirm && isRead ? <RequestShield /> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
});
