import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/t';
import { RequestShield } from '@/navigation/RequestShield';
import { RoundButton } from '@/ui/components/RoundButton';
import { useAction } from '@/ui/components/useAction';
import { LongWaitNote, SigningNote } from '@/ui/feedback/WaitNote';
import { ConfirmationFrame } from '@/ui/transfer/ConfirmationFrame';
import type { Reading } from '../../data/useReading';
import { SolanaTransferFees } from './SolanaTransferFees';

interface ConfirmationBodyProps {
  /** In lamports, undefined until it has been read. */
  fee: bigint | undefined;
  /** The button waits while there is none. */
  onConfirm?: () => Promise<void>;
  isSigned: boolean;
  /** Until it is done, a button that goes on reading stands in the place of "Confirm". */
  reading?: Reading;
  children: ReactNode;
}

/** What is to be signed, over what that costs and "Confirm". */
export function ConfirmationBody({ fee, onConfirm, isSigned, reading, children }: ConfirmationBodyProps) {
  const [isBusy, run] = useAction();
  const isRead = !reading || reading.isDone;
  const foot = (
    <>
      <SolanaTransferFees fee={fee} />
      {onConfirm ? null : <LongWaitNote text={t('transfer.solana.error.networkRequestFailed')} />}
      {isBusy ? <SigningNote isSigned={isSigned} /> : null}
      {isRead ? (
        <RoundButton
          title={t('common.confirm')}
          disabled={!onConfirm}
          loading={isBusy}
          onPress={onConfirm && (() => run(onConfirm))}
        />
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
