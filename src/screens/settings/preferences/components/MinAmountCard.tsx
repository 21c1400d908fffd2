/*
 * Edits the least amount below which a payment's comment counts as spam. The typed text and the
 * saved amount are kept apart: the field shows the former, and the description below it the
 * latter. Each change goes through `readEntered` and `readAmount`, and only a result that isn't
 * null is saved.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { parseAmountToBn } from '@/core/money/amounts';
import { useSpamMinAmount } from '@/core/preferences/spam';
import { t } from '@/i18n/t';
import { fromNano } from '@/ton/coins';
import { ATextInput } from '@/ui/components/ATextInput';
import { Card } from '@/ui/components/Card';
import { ItemDivider } from '@/ui/components/ItemDivider';
import { showAlert } from '@/ui/feedback/showAlert';
import { numberText } from '@/ui/format/amountTexts';
import { formatAmount, NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import { readEntered } from '@/ui/format/inputAmount';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

/** The least that a payment with a comment has to bring. Every text that can be read holds at once. */
export function MinAmountCard() {
  const theme = useTheme();
  const [minimum, setMinimum] = useSpamMinAmount();
  // Filled from the saved amount on the first render only. Were it derived each time, saving would
  // rewrite the text under the user's cursor.
  const [text, setText] = useState(() => formatAmount(fromNano(minimum)));

  // The text is set before it is read, so a half-typed number stays in the field. The saved
  // minimum then remains the last one that could be read.
  const change = (typed: string) => {
    setText(typed);
    // `text` is still the former content here, since `setText` changes it for the next render
    // only.
    const amount = readAmount(readEntered(typed, text));
    if (amount === null) showAlert(t('transfer.error.invalidAmount'));
    else setMinimum(amount);
  };
  return (
    <Card>
      <View style={styles.title}>
        <Icon name="filter" color={theme.iconNav} />
        <Text style={[Typography.semiBold17_24, styles.text, { color: theme.textPrimary }]}>
          {t('spamFilter.minAmount')}
        </Text>
      </View>
      <ATextInput
        value={text}
        onValueChange={change}
        name={t('spamFilter.minAmount')}
        keyboardType="numeric"
        inputSuffix={`\u00a0${NATIVE_DISPLAY_SYMBOL}`}
        hideClearButton
        style={styles.field}
      />
      <ItemDivider marginHorizontal={0} marginVertical={12} />
      <Text style={[Typography.regular15_20, { color: theme.textSecondary }]}>
        {t('spamFilter.minAmountDescription', { amount: numberText(minimum) })}
      </Text>
    </Card>
  );
}

/**
 * Turns both ways of failing, a null from `readEntered` and a throw from the parser, into one null
 * for the caller.
 */
function readAmount(text: string | null): bigint | null {
  try {
    return text === null ? null : parseAmountToBn(text);
  } catch {
    return null;
  }
}

const styles = StyleSheet.create({
  title: { flexDirection: 'row', alignItems: 'center', gap: 13, marginBottom: 16 },
  field: { borderRadius: 4, outlineOffset: 4 },
  text: { flexShrink: 1 },
});
