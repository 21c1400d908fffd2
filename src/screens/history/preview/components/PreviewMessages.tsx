/*
 * Lists the messages of a batch as collapsible cards numbered from 1, each with its amounts,
 * recipient, gas fee, purpose and comment. The card holds only the title, and the rows with their
 * lookups live in a component of their own. Rows without a value are left out.
 */
import { t } from '@/i18n/t';
import type { PreparedMessage } from '@/sync/history/prepareMessages';
import { ItemCollapsible } from '@/ui/components/ItemCollapsible';
import { operationText, unitsText } from '@/ui/format/amountTexts';
import { Typography } from '@/ui/theme/typography';
import { CoinsRow } from '@/ui/transfer/amounts';
import { FeeRow } from '@/ui/transfer/FeeLine';
import { useProvenOp } from '@/ui/transfer/mayNameService';
import { CommentRow, Divided, Row } from '@/ui/transfer/rows';
import { RecipientRow } from '../../../transfer/confirm/components/MessageCard';
import { partyOfMessage, useCounterparty } from '../../data/counterparty';

/** A folded card for each receiver of a batch. */
export const PreviewMessages = ({ outMessages }: { outMessages: readonly PreparedMessage[] }) =>
  outMessages.map((message, position) => (
    <ItemCollapsible
      key={message.key}
      title={`${t('common.message')} #${position + 1}`}
      titleStyle={Typography.regular17_24}
    >
      <MessageRows message={message} />
    </ItemCollapsible>
  ));

// Apart from its card, so that only an unfolded message asks about its recipient.
function MessageRows({ message }: { message: PreparedMessage }) {
  // Tokens and coins are tested apart, so a message with both gets two rows under the same label.
  // `tokens` is compared with null and a count of 0 still has its row, while an `amount` of 0 has
  // none.
  const { tokens, amount, jettonMaster, gas, operation } = message;
  const { address, bounceable } = useCounterparty(partyOfMessage(message));
  // The purpose row shows what this hook returns, not the operation as it was parsed. If it
  // returns nothing, the row is left out.
  const op = useProvenOp(operation.op, message.friendlyTarget, { isOutgoing: true, hasTokens: tokens !== null });
  return (
    <Divided>
      {tokens === null ? null : <Row label={t('common.amount')} value={unitsText(tokens, jettonMaster)} />}
      {amount ? <CoinsRow label={t('common.amount')} amount={amount} /> : null}
      <RecipientRow address={address} bounceable={bounceable} />
      {gas ? <FeeRow label={t('transfer.gasFee')} fee={gas.amount} /> : null}
      {op ? <Row label={t('transfer.purpose')} value={operationText(op)} /> : null}
      {operation.comment ? <CommentRow label={t('transfer.commentLabel')} text={operation.comment} /> : null}
    </Divided>
  );
}
