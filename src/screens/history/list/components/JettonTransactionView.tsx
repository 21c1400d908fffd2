/*
 * Draws a settled jetton transfer as a row: who was on the other side, when, how much and with
 * what comment. The counterparty is worked out first, since its service and the check for own
 * accounts depend on it. Direction and spam then settle title, sign and colour. A press hands the
 * transfer back to the list, a long press the counterparty as well.
 */
import { memo } from 'react';
import { abs } from '@/core/money/amounts';
import { useDontShowComments } from '@/core/preferences/spam';
import { t } from '@/i18n/t';
import type { JettonTransfer } from '@/sync/history/transactionRecords';
import { useOwnNuvelaAccounts } from '@/sync/parties/ownNuvelaAccounts';
import { Address } from '@/ton/address';
import { formatTime } from '@/ui/format/date';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { RowAmount, RowNote } from '@/ui/transfer/rowAmounts';
import { TransactionItemLayout } from '@/ui/transfer/TransactionItemLayout';
import {
  type Counterparty,
  directionOf,
  partyOfJettonTransfer,
  useCounterparty,
  usePartyService,
} from '../../data/counterparty';
import { isJettonTxSPAM, parseForwardPayloadComment, useSpamCheckContext } from '../../data/spam';
import { labelOfParty, titleOfJettonTransfer } from '../../data/titles';
import { TxAvatar } from './TxAvatar';

// Not the jetton's whole record: its balance and prices change, and matter to no row.
interface JettonTransactionViewProps {
  tx: JettonTransfer;
  /** In friendly form. */
  owner: string;
  symbol: string;
  decimals: number;
  isScam: boolean;
  isVerified: boolean;
  onPress: (tx: JettonTransfer) => void;
  onLongPress: (tx: JettonTransfer, party: Counterparty) => void;
}

/** A settled transfer in the history of one jetton. */
export const JettonTransactionView = memo(function JettonTransactionView(props: JettonTransactionViewProps) {
  // `unit` is left with symbol, decimals and isScam, which go to the amount together. A prop added
  // to the interface lands there too, unless it is taken out here.
  const { tx, owner, isVerified, onPress, onLongPress, ...unit } = props;
  const theme = useTheme();
  const own = Address.parse(owner);
  const [dontShowComments] = useDontShowComments();
  const party = useCounterparty(partyOfJettonTransfer(tx, own, isVerified));
  // About this transfer, whereas `isScam` is about the jetton. As spam an incoming amount loses
  // its green, and its comment is hidden if the user wants that.
  const spam = isJettonTxSPAM(tx, { ...useSpamCheckContext(), own, isVerified });
  const forced = usePartyService(party);
  const isOwnAccount = useOwnNuvelaAccounts().has(party.friendly);
  // Only this gives the sign, as the amount goes through `abs`: 5 that isn't 'in' reads -5.
  const direction = directionOf(tx, own);

  return (
    <TransactionItemLayout
      avatar={<TxAvatar party={party} forced={forced} spam={spam} />}
      title={titleOfJettonTransfer(tx, direction, isOwnAccount)}
      spam={spam}
      subtitle={labelOfParty(party)}
      time={formatTime(tx.transaction_now)}
      comment={spam && dontShowComments ? null : parseForwardPayloadComment(tx.forward_payload)}
      onPress={() => onPress(tx)}
      onLongPress={() => onLongPress(tx, party)}
    >
      {tx.transaction_aborted ? (
        <RowNote text={t('tx.failed')} color={theme.accentRed} />
      ) : (
        <RowAmount
          {...unit}
          sign={direction === 'in' ? '+' : '-'}
          value={abs(tx.amount)}
          precision={3}
          color={direction === 'in' && !spam ? theme.accentGreen : undefined}
        />
      )}
    </TransactionItemLayout>
  );
});
