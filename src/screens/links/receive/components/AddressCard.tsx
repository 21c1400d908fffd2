/*
 * Draws what a payer needs: a notice about what may be sent, the QR code of the link, and rows
 * that copy the address and, where there is one, the comment. With `onlySymbol` a warning takes
 * the place of the chain's subtitle. The code carries the whole link, but the address row copies
 * the bare address, so the comment has a row of its own for those who type the transfer by hand.
 */
import type { Ref } from 'react';
import { type HostInstance, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { t } from '@/i18n/t';
import { isIos } from '@/platform/os';
import { withFirmHyphens } from '@/ui/addresses/ellipsiseAddress';
import { addressCopiedText } from '@/ui/addresses/getAddressName';
import { Press } from '@/ui/components/Press';
import { useCopy } from '@/ui/feedback/useCopy';
import { Icon } from '@/ui/icons/Icon';
import { centredText } from '@/ui/theme/centredText';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import type { Receiving } from '../data/receiving';
import { QRCode } from './QRCode';

interface AddressCardProps {
  receiving: Receiving;
  /**
   * With null, undefined or an empty text the code shows the chain's logo instead.
   */
  icon?: string | null;
  /** Of the one asset that the address takes, if it takes no other. */
  onlySymbol?: string;
  /**
   * Goes to the outermost view. That view sets `collapsable={false}`, since Android may otherwise
   * flatten it away and leave no native view to take a picture of.
   */
  ref: Ref<HostInstance>;
}

/**
 * What the shared picture shows, so it has a ground and a margin of its own. Nothing in it has an `entering` animation:
 * a browser's picture is taken of a copy, in which that would start anew.
 */
export function AddressCard({ receiving: { chain, address, link, comment }, icon, onlySymbol, ref }: AddressCardProps) {
  const theme = useTheme();
  // The code shrinks to make room for the comment row, and again on narrow windows. With a comment
  // on a window 350 wide it is 230 * 0.8 = 184, the smallest size there is; without one on a wide
  // window it is the full 262.
  const size = (comment ? 230 : 262) * (useWindowDimensions().width < 360 ? 0.8 : 1);
  const ground = isIos ? theme.elevation : theme.backgroundPrimary;

  return (
    <View ref={ref} collapsable={false} style={[styles.card, { backgroundColor: ground }]}>
      {onlySymbol ? (
        <View style={[styles.row, { backgroundColor: theme.surfaceOnElevation }]}>
          <Icon name="warning" color={theme.warning} />
          <Text style={[Typography.regular15_20, styles.texts, { color: theme.textPrimary }]}>
            {t('receive.nuvelaJettonWarning', { symbol: onlySymbol })}
          </Text>
        </View>
      ) : (
        <Text style={[Typography.regular15_20, styles.subtitle, { color: theme.textSecondary }]}>
          {t(chain === 'ton' ? 'receive.subtitleTon' : 'receive.subtitleSolana')}
        </Text>
      )}
      <View style={[styles.code, { backgroundColor: theme.style === 'dark' ? theme.white : theme.surfaceOnElevation }]}>
        <QRCode type={chain} data={link} size={size} icon={icon} color={theme.backgroundUnchangeable} />
      </View>
      <CopyRow label={t('common.address')} copiedText={addressCopiedText()} text={address} />
      {comment ? (
        <CopyRow
          label={t('transfer.error.nuvelaMemoRequired')}
          copiedText={t('common.commentCopied')}
          text={comment}
          isFramed
        />
      ) : null}
    </View>
  );
}

interface CopyRowProps {
  label: string;
  /** What the toast says. */
  copiedText: string;
  text: string;
  /**
   * Draws a border in the warning colour, for the comment that a transfer must carry.
   */
  isFramed?: boolean;
}

/**
 * The whole row is the button. What it copies is `text` as it was passed; `withFirmHyphens` is
 * applied for display alone, so its result must not reach the clipboard.
 */
function CopyRow({ label, copiedText, text, isFramed }: CopyRowProps) {
  const theme = useTheme();
  const copy = useCopy();
  return (
    <Press
      role="button"
      onPress={() => copy(text, copiedText)}
      style={[
        styles.row,
        { backgroundColor: theme.surfaceOnElevation },
        isFramed && { borderWidth: 1, borderColor: theme.warning },
      ]}
    >
      <View style={styles.texts}>
        <Text style={[Typography.regular13_18, { color: theme.textSecondary }]}>{label}</Text>
        <Text style={[Typography.regular15_20, { color: theme.textPrimary }]}>{withFirmHyphens(text)}</Text>
      </View>
      <Icon name="copy" color={theme.iconPrimary} />
    </Press>
  );
}

const styles = StyleSheet.create({
  card: { padding: 16, gap: 16 },
  subtitle: centredText,
  code: { alignSelf: 'center', padding: 16, borderRadius: 20 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 16,
    borderRadius: 20,
    paddingVertical: 12,
    paddingHorizontal: 20,
  },
  texts: { flex: 1, gap: 2 },
});
