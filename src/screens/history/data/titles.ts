import { t } from '@/i18n/t';
import type { TonTransaction } from '@/sync/history/formatTransactions';
import type { JettonTransfer } from '@/sync/history/transactionRecords';
import { getLiquidStakingAddress } from '@/sync/parties/knownPools';
import type { PendingRecord } from '@/sync/transfers/pendingRecords';
import type { OperationText } from '@/sync/transfers/resolveOperation';
import { Address } from '@/ton/address';
import { ellipsiseAddress } from '@/ui/addresses/ellipsiseAddress';
import { operationText } from '@/ui/format/amountTexts';
import type { Counterparty } from './counterparty';

/** What happened, in a word or two. `op` is the operation, if it is proven. */
export function titleOfTransaction(
  { base, isOutgoing, counterparty, status }: TonTransaction,
  op: OperationText | undefined,
  isTestnet: boolean,
): string {
  // A new wallet sends back what comes with the order to do so.
  if (status === 'failed' && !isOutgoing) return t('tx.failed');
  if (!op) {
    if (isOutgoing) return t(status === 'pending' ? 'tx.sending' : 'tx.sent');
    return t(base.parsed.bounced ? 'tx.bounced' : 'tx.received');
  }
  const isLiquid =
    op.res === 'known.withdraw' && getLiquidStakingAddress(isTestnet).equals(Address.parse(counterparty));
  return isLiquid ? t('known.withdrawLiquid') : operationText(op);
}

/** `isOwnAccount` says whether the counterparty is an account of the user's own at the card service. */
export function titleOfJettonTransfer(transfer: JettonTransfer, direction: 'in' | 'out', isOwnAccount: boolean) {
  if (transfer.transaction_aborted) return t('tx.failed');
  if (direction === 'in') return t('tx.received');
  return t(isOwnAccount ? 'known.nuvela.accountJettonTopUp' : 'tx.sent');
}

interface Pending extends Pick<PendingRecord, 'status' | 'isUnclear'> {
  /** It has landed, but came to nothing. */
  hasFailed?: boolean;
  inPart?: string;
}

export function titleOfPending({ status, hasFailed, isUnclear, inPart }: Pending): string {
  if (hasFailed) return t('tx.failed');
  if (isUnclear) return t('transfer.outcome.lapsed');
  // Beside long amounts the end is cut.
  if (inPart) return `${inPart} ${t('tx.sent')}`;
  return t(status === 'timed-out' ? 'tx.timeout' : status === 'sent' ? 'tx.sent' : 'tx.sending');
}

/** What a row calls the other party. */
export const labelOfParty = ({ name, shown }: Counterparty): string =>
  name ?? ellipsiseAddress(shown, { start: 4, end: 4 });
