/*
 * Draws one amount field of a staking form as a card, with an optional token heading, balance line
 * and error texts. The parent owns the text: typing goes up through `onType` and comes back as
 * `text`. The card itself remembers just whether the user is typing and which amount they typed
 * last, and from that decides whether focusing the field selects its content. A card that is given
 * a `balance` is the form's first and takes the focus soon after it appears.
 */
import { use, useEffect, useRef, useState } from 'react';
import { type HostInstance, StyleSheet, Text, View } from 'react-native';
import Animated, { FadeIn, FadeOut } from 'react-native-reanimated';
import { after } from '@/core/calls/after';
import { t } from '@/i18n/t';
import type { Picture } from '@/platform/picture';
import { VerifiedBadge } from '@/ui/assets/VerifiedBadge';
import { AmountInput } from '@/ui/components/AmountInput';
import type { ATextInputRef } from '@/ui/components/ATextInput';
import { ItemDivider } from '@/ui/components/ItemDivider';
import { Press } from '@/ui/components/Press';
import { FieldSight } from '@/ui/components/useFieldInSight';
import { WImage } from '@/ui/components/WImage';
import { UnreadAmount } from '@/ui/format/UnreadAmount';
import { ValueComponent } from '@/ui/format/ValueComponent';
import { raisedTheme } from '@/ui/theme/raisedTheme';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { SectionCard } from '@/ui/transfer/SectionCard';

/**
 * `name` is the second line of the heading and is left out when missing. `symbol` goes into the
 * heading's title and also names the input.
 */
export interface Token {
  symbol: string;
  name?: string;
  picture: Picture;
}

interface AmountCardProps {
  symbol: string;
  text: string;
  onType: (text: string) => void;
  onFocus?: () => void;
  /** What the amount is worth. */
  worth?: string;
  /**
   * Marks the field itself and shows no text. The reason comes separately, through `error` or
   * `refusal`.
   */
  isWrong?: boolean;
  /** Under the field. */
  error?: string;
  /** Under the card: why the form didn't go on. */
  refusal?: string;
  /** Makes it the form's first card, whose field takes the focus. The amount is undefined until it has been read. */
  balance?: { amount: bigint | undefined; decimals?: number; onMax?: () => void };
  /** Heads the card where a form has two: the first token is sent, the other received. */
  token?: Token;
}

export function AmountCard({
  symbol,
  text,
  onType,
  onFocus,
  worth,
  isWrong,
  error,
  refusal,
  balance,
  token,
}: AmountCardProps) {
  // May be missing, hence the optional call on focus.
  const sight = use(FieldSight);
  // Wraps the refusal as well as the card, so what is handed to `sight` covers both and not just
  // the input.
  const card = useRef<HostInstance>(null);
  const field = useRef<ATextInputRef>(null);
  // Looks at the object, not at the amount in it: a card whose balance is still being read is
  // already the first one.
  const isFirst = balance !== undefined;
  // True from the first keystroke until the field is left or filled by the button. Focus alone
  // doesn't set it.
  const [isTyping, setTyping] = useState(false);
  /** What the user has typed and left. Any other amount is the app's. */
  const [kept, setKept] = useState('');
  // Runs for the user's own input. An amount that the parent sets arrives through `text` and
  // leaves `isTyping` as it is.
  const type = (typed: string) => {
    setTyping(true);
    onType(typed);
  };
  const leave = () => {
    // Only typed text is kept. If the user types 5 and leaves, `kept` is 5 and the next focus
    // selects nothing, so the 5 can be edited. If the parent then sets 12, it differs from `kept`,
    // and the next focus selects it all so that typing replaces it.
    if (isTyping) setKept(text);
    setTyping(false);
  };
  // Typing ends before the amount is filled in. Otherwise leaving the field later would keep the
  // filled amount as if the user had typed it.
  const fill = (onMax: () => void) => () => {
    setTyping(false);
    onMax();
  };
  // Waits 100 ms before focusing, and the returned function cancels that if the card goes away
  // sooner. The effect depends on the boolean, not on `balance`, so a new balance object doesn't
  // pull the focus back from another field.
  useEffect(() => (isFirst ? after(100, () => field.current?.focus()) : undefined), [isFirst]);
  return (
    <View ref={card}>
      <SectionCard>
        {token ? (
          <TokenRow {...token} title={t(isFirst ? 'transfer.sendAsset' : 'receive.title', { name: token.symbol })} />
        ) : null}
        {balance ? <BalanceLine {...balance} onMax={balance.onMax && fill(balance.onMax)} /> : null}
        <AmountInput
          ref={field}
          name={token?.symbol}
          value={text}
          onValueChange={type}
          onFocus={() => {
            // Comes before the parent's own handler and runs at every focus, including the one the
            // card sets itself.
            sight?.(card.current);
            onFocus?.();
          }}
          onBlur={leave}
          selectTextOnFocus={text !== kept}
          ticker={symbol}
          suffix={worth}
          isWrong={isWrong}
        />
        <FormError text={error} />
      </SectionCard>
      <FormError text={refusal} standsAlone />
    </View>
  );
}

/**
 * The title comes ready from the card, since the same row heads both the sent and the received
 * token.
 */
function TokenRow({ title, name, picture }: Token & { title: string }) {
  const theme = useTheme();
  return (
    <>
      <View style={styles.token}>
        <View>
          <WImage requireSource={picture} width={46} height={46} borderRadius={23} />
          <VerifiedBadge size={20} offset={2} theme={raisedTheme(theme)} />
        </View>
        <View style={styles.fill}>
          <Text style={[Typography.semiBold17_24, { color: theme.textPrimary }]}>{title}</Text>
          {name ? (
            <Text numberOfLines={1} style={[Typography.regular15_20, { color: theme.textSecondary }]}>
              {name}
            </Text>
          ) : null}
        </View>
      </View>
      <ItemDivider marginHorizontal={0} />
    </>
  );
}

/**
 * An undefined amount shows a placeholder and disables the button, so nobody can send all of an
 * unread balance. The checks compare with undefined because 0n is falsy and is still a balance to
 * show. Without `onMax` there is no button at all.
 */
function BalanceLine({ amount, decimals, onMax }: NonNullable<AmountCardProps['balance']>) {
  const theme = useTheme();
  return (
    <View style={styles.balanceLine}>
      <View style={styles.balance}>
        <Text style={[Typography.regular15_20, styles.shrinks, { color: theme.textSecondary }]}>
          {`${t('common.balance')}: `}
          {amount === undefined ? null : (
            <ValueComponent
              value={amount}
              decimals={decimals}
              precision={4}
              fontStyle={{ color: theme.textPrimary }}
              centFontStyle={{ color: theme.textSecondary }}
            />
          )}
        </Text>
        {amount === undefined ? <UnreadAmount width={60} lineHeight={20} /> : null}
      </View>
      {onMax ? (
        <Press role="button" disabled={amount === undefined} onPress={onMax}>
          <Text style={[Typography.medium15_20, { color: theme.accent }]}>{t('transfer.sendAll')}</Text>
        </Press>
      ) : null}
    </View>
  );
}

/** In red under a field or, if it `standsAlone`, under its card. Draws nothing without a text. */
function FormError({ text, standsAlone }: { text: string | undefined; standsAlone?: boolean }) {
  // The view is unmounted when the text goes, which sets off the short fade-out. One text
  // replacing another keeps the same view, so only the words change, and `aria-live` lets a screen
  // reader announce them.
  const theme = useTheme();
  if (!text) return null;
  return (
    <Animated.View
      entering={FadeIn}
      exiting={FadeOut.duration(100)}
      style={[styles.error, standsAlone && styles.alone]}
      aria-live="polite"
    >
      <Text style={[Typography.regular13_18, { color: theme.accentRed }]}>{text}</Text>
    </Animated.View>
  );
}

/**
 * `balance` takes the free width and pushes the button to the end of its row. `alone` brings its
 * own side margin because that text stands outside the card.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  shrinks: { flexShrink: 1 },
  token: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  balanceLine: { flexDirection: 'row', gap: 12, marginBottom: 12 },
  balance: { flex: 1, flexDirection: 'row' },
  error: { marginTop: 8 },
  alone: { marginHorizontal: 20 },
});
