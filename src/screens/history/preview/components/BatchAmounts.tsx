/*
 * Draws one block for each message of a batch: the amounts it carried, or a notice that it failed,
 * with a line below that says where it went. The failed ones are found by each message's own
 * `index`, not by its place in the array, so a filtered or reordered list still marks the right
 * ones.
 */
import { StyleSheet, Text, View } from 'react-native';
import { t } from '@/i18n/t';
import type { PreparedMessage } from '@/sync/history/prepareMessages';
import { ellipsiseAddress } from '@/ui/addresses/ellipsiseAddress';
import { coinsText, unitsText } from '@/ui/format/amountTexts';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { HeadAmount } from '@/ui/transfer/HeadCard';
import { useRecipient } from '@/ui/transfer/parties';

interface BatchAmountsProps {
  messages: readonly PreparedMessage[];
  /** Those whose tokens came back, by their `index`. */
  failed: readonly number[];
}

/** What each receiver of a batch got. */
export const BatchAmounts = ({ messages, failed }: BatchAmountsProps) => (
  <View style={styles.amounts}>
    {messages.map((message) => (
      <MessageAmount key={message.key} message={message} hasFailed={failed.includes(message.index)} />
    ))}
  </View>
);

function MessageAmount({ message, hasFailed }: { message: PreparedMessage; hasFailed: boolean }) {
  const theme = useTheme();
  const { tokens, amount, jettonMaster, operation, target } = message;
  const { friendly, name } = useRecipient(target);
  // Tokens under the burn operation with no coins beside them count as burnt, and the line below
  // then says so instead of naming a recipient. If coins went along, the recipient stays, as
  // somebody did receive those. A burn that failed keeps its burn line under the failure notice.
  const isBurnt = tokens !== null && operation.op?.res === 'known.burn' && !amount;
  return (
    <View>
      {hasFailed ? (
        <HeadAmount isSmall color={theme.accentRed}>
          {t('tx.failed')}
        </HeadAmount>
      ) : (
        <>
          {tokens === null ? null : <HeadAmount isSmall>{unitsText(tokens, jettonMaster)}</HeadAmount>}
          {amount ? <HeadAmount isSmall>{coinsText(amount)}</HeadAmount> : null}
        </>
      )}
      <Text numberOfLines={1} style={[Typography.regular15_20, styles.name, { color: theme.textSecondary }]}>
        {isBurnt ? t('known.burn') : (name ?? ellipsiseAddress(friendly, { start: 4, end: 4 }))}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  amounts: { gap: 8 },
  name: { textAlign: 'center' },
});
