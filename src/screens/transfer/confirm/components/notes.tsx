import { StyleSheet, Text, View } from 'react-native';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import type { OrderApp } from '@/navigation/params/transfer';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useOwnNuvelaAccounts } from '@/sync/parties/ownNuvelaAccounts';
import type { Address } from '@/ton/address';
import { withFirmHyphens } from '@/ui/addresses/ellipsiseAddress';
import { Press } from '@/ui/components/Press';
import { numberText } from '@/ui/format/amountTexts';
import { asWritten } from '@/ui/format/isolate';
import { Icon } from '@/ui/icons/Icon';
import type { AlertParams } from '@/ui/screenActions';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { useRecipient } from '@/ui/transfer/parties';
import type { Gain, LoadedOrderMessage } from '../data/loadedTransfer';
import { callsCardAccount, isCardService } from '../data/summary';

/** A remark. One with an `alert` explains itself when it is pressed; any other is shown whole. */
function Note({ text, color, alert }: { text: string; color: string; alert?: AlertParams }) {
  const { navigateAlert } = useTypedNavigation();
  const content = (
    <>
      <Icon name="info" size={16} color={color} />
      <Text numberOfLines={alert && 2} style={[Typography.regular15_20, styles.text, { color }]}>
        {text}
      </Text>
    </>
  );
  if (!alert) return <View style={styles.note}>{content}</View>;
  return (
    <Press role="button" onPress={() => navigateAlert(alert)} style={styles.note}>
      {content}
    </Press>
  );
}

export function NotActiveNote() {
  const theme = useTheme();
  const alert = {
    title: t('transfer.error.addressIsNotActive'),
    message: t('transfer.error.addressIsNotActiveDescription'),
  };
  return <Note text={t('transfer.addressNotActive')} color={theme.textSecondary} alert={alert} />;
}

interface CallNotesProps {
  messages: readonly LoadedOrderMessage[];
  app?: OrderApp;
}

/**
 * For a call to an NFT of the user's own, to a name, or to their card account: nobody knows all that these do at their owner's
 * word. The card service does.
 */
export function CallNotes({ messages, app }: CallNotesProps) {
  const color = useTheme().accentRed;
  const network = useNetwork();
  const accounts = useOwnNuvelaAccounts();
  const mayPayOut =
    !isCardService(app, network) && messages.some((message) => callsCardAccount(message, accounts, network));
  return (
    <>
      {messages.some(({ addr }) => addr.jetton?.isNft) ? <Note text={t('transfer.nftCall')} color={color} /> : null}
      {mayPayOut ? <Note text={t('transfer.cardCall')} color={color} /> : null}
    </>
  );
}

interface MeantForProps {
  address: Address;
  /** How it is written: whole unless told otherwise. */
  form?: (address: string) => string;
}

/** Below a contract that may keep what it should pass on. No name stands there: a thief would choose somebody's good one. */
export function MeantFor({ address, form = String }: MeantForProps) {
  const theme = useTheme();
  const { isTestnet: testOnly } = useNetwork();
  return (
    <Text style={[Typography.regular15_20, { color: theme.textSecondary }]}>
      {t('transfer.meantFor', { address: withFirmHyphens(form(address.toString({ testOnly }))) })}
    </Text>
  );
}

/**
 * Below the name of an exchange: whose account there gets the payment. A web app may have written it, so it has one line, and
 * begins with its label.
 */
export function MemoLine({ target, comment = '' }: Pick<Gain, 'target' | 'comment'>) {
  const theme = useTheme();
  const { known } = useRecipient(target.address);
  const memo = asWritten(comment).replace(/\s+/g, ' ').trim();
  if (!known?.requireMemo || !memo) return null;
  return (
    <Text numberOfLines={1} style={[Typography.regular15_20, styles.memo, { color: theme.textSecondary }]}>
      {`${t('transfer.commentLabel')}: `}
      <Text style={{ color: theme.textPrimary }}>{memo}</Text>
    </Text>
  );
}

/** `gas` in nanotons, if it is paid in coins. */
export function UnusualGasNote({ gas }: { gas?: bigint }) {
  const theme = useTheme();
  const alert = {
    title:
      gas === undefined
        ? t('transfer.unusualJettonsGas')
        : t('transfer.unusualJettonsGasTitle', { amount: numberText(gas) }),
    message: t('transfer.unusualJettonsGasMessage'),
  };
  return <Note text={t('transfer.unusualJettonsGas')} color={theme.accentRed} alert={alert} />;
}

const styles = StyleSheet.create({
  note: { marginTop: 12, flexDirection: 'row', alignItems: 'center', gap: 6 },
  text: { flexShrink: 1 },
  memo: { maxWidth: '100%' },
});
