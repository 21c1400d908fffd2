import { StyleSheet, Text, View } from 'react-native';
import { useNetwork } from '@/core/network';
import { type TextKey, t } from '@/i18n/t';
import type { Address } from '@/ton/address';
import { ellipsiseAddress } from '@/ui/addresses/ellipsiseAddress';
import { ItemCollapsible } from '@/ui/components/ItemCollapsible';
import { VerifiedIcon } from '@/ui/icons/VerifiedIcon';
import { SpamLabel } from '@/ui/logos/SpamLabel';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { CoinsRow, TokenName, TokenText, useExtraCurrencyLines } from '@/ui/transfer/amounts';
import { CopiesAddress, useRecipient } from '@/ui/transfer/parties';
import { CommentRow, Divided, Row } from '@/ui/transfer/rows';
import type { LoadedOrderMessage, TransferTarget } from '../data/loadedTransfer';
import { callsContract, divided, operationOf, shownTarget } from '../data/summary';
import { NotActiveNote } from './notes';

interface MessageCardProps {
  message: LoadedOrderMessage;
  /** From 1. */
  position: number;
  sender: Address;
}

/** One message of a batch, folded until it is pressed. */
export function MessageCard({ message, position, sender }: MessageCardProps) {
  const { amount, token } = message;
  const { op, comment } = operationOf(message, useNetwork());
  const extras = useExtraCurrencyLines(message.extraCurrency, sender);
  const target = shownTarget(message);
  const label = t('common.amount');
  const { coins, gas } = divided(amount, token);
  return (
    <ItemCollapsible title={`${t('common.transaction')} #${position}`}>
      <Divided>
        {token ? <Row label={label} value={<TokenText token={token} />} /> : null}
        {token && !coins ? null : <CoinsRow label={label} amount={coins} />}
        {extras.map(({ id, text }) => (
          <Row key={id} label={label} value={text} />
        ))}
        <View>
          <RecipientRow {...target} />
          {target.active ? null : <NotActiveNote />}
        </View>
        {gas ? <CoinsRow label={t('transfer.gasFee')} amount={gas} /> : null}
        {callsContract(message) ? <Row label={t('transfer.smartContract')} /> : null}
        {op ? <Row label={t('transfer.purpose')} value={t(op.res as TextKey, op.options)} /> : null}
        {comment ? <CommentRow label={t('transfer.commentLabel')} text={comment} /> : null}
      </Divided>
    </ItemCollapsible>
  );
}

/** Whom one message of a batch is for. A press copies the address. */
export function RecipientRow({
  address,
  bounceable,
  jetton,
}: Pick<TransferTarget, 'address' | 'bounceable' | 'jetton'>) {
  const theme = useTheme();
  const { isTestnet: testOnly } = useNetwork();
  const { known, name, isSpam } = useRecipient(address);
  const shown = address.toString({ testOnly, bounceable: !!known || bounceable });
  return (
    <CopiesAddress address={address.toString({ testOnly, bounceable })}>
      <Row
        label={t('common.to')}
        value={ellipsiseAddress(shown, { start: 10, end: 4 })}
        detail={jetton ? <TokenName jetton={jetton} /> : null}
      >
        {name ? (
          <View style={styles.name}>
            <Text numberOfLines={1} style={[Typography.regular15_20, styles.shrinks, { color: theme.textSecondary }]}>
              {name}
            </Text>
            <VerifiedIcon size={16} />
          </View>
        ) : null}
        {isSpam ? <SpamLabel /> : null}
      </Row>
    </CopiesAddress>
  );
}

const styles = StyleSheet.create({
  name: { maxWidth: '100%', flexDirection: 'row', alignItems: 'center', gap: 4 },
  shrinks: { flexShrink: 1 },
});
