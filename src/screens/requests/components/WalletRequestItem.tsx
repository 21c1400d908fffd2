/*
 * Draws a card with the asker's address, an optional message and two buttons, and passes the
 * pressed answer to answerRequest. The running action and the pressed status are state of the
 * card, and together they decide which button loads and which is disabled. An answer that counted,
 * or that was cancelled, ends quietly; any other outcome ends in an error toast. The card doesn't
 * take itself away afterwards: that is left to whoever renders it.
 */
import { memo, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { useToastMargin } from '@/navigation/tabBar';
import { useKeysAuth } from '@/security/keys/KeysAuthProvider';
import { useShownAddress } from '@/sync/parties/useShownAddress';
import { Address } from '@/ton/address';
import { AddressComponent } from '@/ui/addresses/AddressComponent';
import { AddressInputAvatar } from '@/ui/addresses/AddressInputAvatar';
import { avatarColor } from '@/ui/avatars/avatarColors';
import { RoundButton } from '@/ui/components/RoundButton';
import { useAction } from '@/ui/components/useAction';
import { useToaster } from '@/ui/feedback/Toasts';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { answerRequest } from '../data/answerRequest';
import type { RequestAnswer, WalletRequest } from '../data/walletRequest';

/**
 * The card is memoised and compares these props by identity, so an equal but newly made address or
 * request renders it again.
 */
interface WalletRequestItemProps {
  request: WalletRequest;
  /** The wallet that is asked. */
  address: Address;
}

/** Why an answer doesn't count. */
const reasons = {
  expired: 'walletRequests.expired',
  unreachable: 'common.checkInternetConnection',
  failed: 'errors.unknown',
} as const;

/** One question, and the two answers to it. */
export const WalletRequestItem = memo(function RequestItem({ request, address }: WalletRequestItemProps) {
  const { requestId, requestor } = request;
  // A message of nothing but spaces becomes an empty string, and is then treated like a missing
  // one.
  const message = request.message?.trim();
  const theme = useTheme();
  const network = useNetwork();
  const { authenticate } = useKeysAuth();
  const toaster = useToaster();
  const marginBottom = useToastMargin();
  const [isAnswering, runAlone] = useAction();
  // isAnswering alone can't tell which of the two buttons was pressed. The value isn't cleared
  // afterwards, as it counts only while an answer is under way.
  const [pressed, setPressed] = useState<RequestAnswer>();

  // Makes the state and handler of one button. While 'confirmed' is being sent, that button loads
  // and 'declined' is disabled.
  const button = (status: RequestAnswer) => ({
    loading: isAnswering && pressed === status,
    disabled: isAnswering && pressed !== status,
    onPress: () =>
      runAlone(async () => {
        // Set before the first await, so the pressed button is the one that loads from the start.
        setPressed(status);
        const outcome = await answerRequest({ address, network, requestId, status, authenticate });
        // Past this line the outcome has to be a key of `reasons`. A new outcome needs either a
        // text there or a place in this condition.
        if (outcome === 'answered' || outcome === 'cancelled') return;
        toaster.show({ message: t(reasons[outcome]), type: 'error', marginBottom });
      }),
  });

  // Parsed during render with nothing to catch a failure, so the requestor must be a readable
  // address by the time it gets here.
  const asker = Address.parse(requestor);
  // Names the card for screen readers and gives the avatar its color; the visible text takes
  // `shown` instead.
  const friendly = asker.toString({ testOnly: network.isTestnet });
  const shown = useShownAddress(asker);
  const primary = { color: theme.textPrimary };
  return (
    <View role="group" aria-label={friendly} style={[styles.card, { backgroundColor: theme.surfaceOnBg }]}>
      <View style={styles.row}>
        <AddressInputAvatar
          size={38}
          theme={theme}
          friendly={friendly}
          avatarColor={avatarColor(friendly)}
          disableFade
        />
        <Text style={[Typography.semiBold17_24, primary]}>
          <AddressComponent address={shown} start={6} end={6} />
        </Text>
      </View>
      <Text style={[Typography.regular15_20, primary]}>{t('walletRequests.title')}</Text>
      {message ? (
        // Set off from the app's own words, and never long enough to push the buttons away.
        <Text
          numberOfLines={6}
          style={[Typography.regular15_20, styles.message, { color: theme.textSecondary, borderColor: theme.divider }]}
        >
          {message}
        </Text>
      ) : null}
      <View style={styles.row}>
        <RoundButton
          {...button('declined')}
          title={t('common.cancel')}
          size="normal"
          display="secondary"
          overrideDisabledDisplay
          style={[
            styles.button,
            { backgroundColor: theme.style === 'dark' ? theme.surfaceOnElevation : theme.cardStackSecond },
          ]}
        />
        <RoundButton
          {...button('confirmed')}
          title={t('common.confirm')}
          size="normal"
          display="success"
          overrideDisabledDisplay
          style={styles.button}
        />
      </View>
    </View>
  );
});

/**
 * Two buttons side by side need 136 + 12 + 136 = 284 inside the card, or 324 with its padding.
 * With less, the row wraps and each button grows to the full width.
 */
const styles = StyleSheet.create({
  card: { gap: 12, padding: 20, borderRadius: 20 },
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 12 },
  message: { paddingLeft: 10, borderLeftWidth: 3 },
  // On a narrow display they stand one above the other.
  button: { flexGrow: 1, flexBasis: 136, borderColor: 'transparent' },
});
