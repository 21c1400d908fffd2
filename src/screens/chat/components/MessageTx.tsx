/*
 * Draws a transaction card from a tx element. The wording, the amount and the choice of icon come
 * from the helpers in `txCard`, and this code adds colours, layout and the press. The card's
 * content is built once and then put either into a plain view or into a button, depending on
 * whether the transaction can be opened.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { useNetwork } from '@/core/network';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { Press } from '@/ui/components/Press';
import { WImage } from '@/ui/components/WImage';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import type { TxElement } from '../data/elements';
import { formatTxAmount, txIcon, txLines } from '../data/txCard';
import { pressed } from './bubble';

/**
 * The logo and the drawn icon both take their size from here, and half of it, 23, as the radius
 * that makes them round.
 */
const ICON = 46;

export function MessageTxIcon({ element }: { element: TxElement }) {
  const theme = useTheme();
  // There are three outcomes: no icon at all, a logo image, or a named icon on a coloured disc.
  // The `in` check tells the last two apart for the compiler as well.
  const icon = txIcon(element);
  if (!icon) return null;
  if ('logo' in icon) {
    const style = { backgroundColor: theme.divider };
    return (
      <WImage src={icon.logo} width={ICON} height={ICON} borderRadius={ICON / 2} style={style} disablePlaceholder />
    );
  }
  // `icon.on` is a key of the theme, not a colour. On the quiet 'divider' disc the icon takes the
  // navigation colour, on any other the unchangeable one.
  return (
    <View style={[styles.icon, { backgroundColor: theme[icon.on] }]}>
      <Icon name={icon.name} color={icon.on === 'divider' ? theme.iconNav : theme.iconUnchangeable} />
    </View>
  );
}

/** A transaction that the assistant names. One of the card service opens there: above the tab, or in the modal's place. */
export function MessageTx({ element, isTab }: { element: TxElement; isTab: boolean }) {
  // All hooks run before the early return below, as their order must be the same in each render,
  // whether or not the card can be pressed.
  const theme = useTheme();
  const navigation = useTypedNavigation();
  const { isTestnet } = useNetwork();
  const isLedger = useScreenAccount()?.isLedger;
  const { type, id } = element.attributes;
  const { title, subtitle, date, hash } = txLines(element);
  const amount = formatTxAmount(element);

  const quiet = { color: theme.textSecondary };
  const style = [styles.card, { backgroundColor: theme.elevation, borderColor: theme.divider }];
  const content = (
    <>
      <MessageTxIcon element={element} />
      <View style={styles.fill}>
        <View style={styles.line}>
          <Text numberOfLines={1} style={[Typography.semiBold17_24, styles.fill, { color: theme.textPrimary }]}>
            {title}
          </Text>
          <Text
            style={[
              Typography.semiBold17_24,
              styles.end,
              { color: amount.isNeg ? theme.textPrimary : theme.accentGreen },
            ]}
          >
            {amount.text}
          </Text>
        </View>
        <View style={styles.line}>
          <Text numberOfLines={1} style={[Typography.regular15_20, styles.fill, quiet]}>
            {subtitle}
          </Text>
          <Text style={[Typography.regular15_20, styles.end, quiet]}>{date}</Text>
        </View>
        {hash ? (
          <Text numberOfLines={1} style={[Typography.regular13_18, quiet]}>
            {hash}
          </Text>
        ) : null}
      </View>
    </>
  );

  // Opening needs both the type 'nuvela' and an id. Without either one the same card is shown, but
  // it has no button role and doesn't react to a press.
  if (type !== 'nuvela' || !id) return <View style={style}>{content}</View>;
  // The last argument is the reverse of `isTab`: true when the chat is in a modal, false in the
  // tab.
  const open = () => navigation.navigateNuvela({ type: 'transaction', id }, isTestnet, isLedger, !isTab);
  return (
    <Press role="button" onPress={open} style={style} pressedStyle={pressed}>
      {content}
    </Press>
  );
}

/**
 * `fill` lets the title and subtitle take what is left and be cut to one line. `end` stops at 70%
 * of the line, so a long amount wraps rather than pushing the title out.
 */
const styles = StyleSheet.create({
  card: { flexDirection: 'row', alignItems: 'center', gap: 8, padding: 10, borderWidth: 1, borderRadius: 12 },
  icon: { width: ICON, height: ICON, borderRadius: ICON / 2, alignItems: 'center', justifyContent: 'center' },
  line: { flexDirection: 'row', gap: 8 },
  fill: { flex: 1 },
  end: { maxWidth: '70%', textAlign: 'right' },
});
