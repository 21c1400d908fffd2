import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { RequestShield } from '@/navigation/RequestShield';
import { usePendingSolanaTransactions } from '@/sync/transfers/pendingTransfers';
import { useAction } from '@/ui/components/useAction';
import { LongWaitNote } from '@/ui/feedback/WaitNote';
import { centredText } from '@/ui/theme/centredText';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { ConfirmationFrame } from '@/ui/transfer/ConfirmationFrame';
import type { Reading } from '@/ui/transfer/useReading';
import { ConfirmButton } from '../../confirm/components/ConfirmButton';
import { SolanaTransferFees } from './SolanaTransferFees';

interface ConfirmationBodyProps {
  sender: string;
  /** In lamports, undefined until it has been read. */
  fee: bigint | undefined;
  /** Why this can't succeed. */
  refusal?: string | null;
  /** The button waits while there is none. */
  onConfirm?: () => Promise<void>;
  isSigned: boolean;
  reading: Reading;
  children: ReactNode;
}

/** What is to be signed, over what that costs and "Confirm". */
export function ConfirmationBody({
  sender,
  fee,
  refusal,
  onConfirm,
  isSigned,
  reading,
  children,
}: ConfirmationBodyProps) {
  const theme = useTheme();
  const [isBusy, run] = useAction();
  const [earlier] = usePendingSolanaTransactions(sender, useNetwork().isTestnet);
  const isEarlierOpen = earlier.some(({ status }) => status === 'pending');
  const foot = (
    <>
      {/* Once it is on its way, the money that it takes is missing. */}
      {refusal && !isBusy ? (
        <Text aria-live="polite" style={[Typography.regular15_20, centredText, { color: theme.accentRed }]}>
          {refusal}
        </Text>
      ) : (
        <SolanaTransferFees fee={fee} />
      )}
      {onConfirm ? null : <LongWaitNote text={t('transfer.solana.error.networkRequestFailed')} />}
      <ConfirmButton {...{ reading, isBusy, isSigned, isEarlierOpen }} onPress={onConfirm && (() => run(onConfirm))} />
    </>
  );
  return (
    <View style={styles.fill}>
      <ConfirmationFrame button={foot} scroll={reading.scroll}>
        {children}
      </ConfirmationFrame>
      {/* The half second runs from when there is something to confirm. */}
      {onConfirm && reading.isDone ? <RequestShield /> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
});
