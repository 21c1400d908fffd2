/*
 * Shows a text to the user and, on consent, signs the two cells that came with the request. The
 * result goes back through the callback in the route's parameters, not through navigation.
 * Account, answer and close are fixed at mount, so they outlast re-renders. Signing runs in a set
 * order: agreement, authentication, signature, answer, close. Leaving by another way is answered
 * from the effect's clean-up with false and null, so the page isn't left waiting.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { getCurrentAddress } from '@/core/appState/appState';
import { settleOnce } from '@/core/calls/settleOnce';
import { useLeavingSignal } from '@/core/lifecycle/useLeavingSignal';
import { t } from '@/i18n/t';
import { closeWhenOnTop } from '@/navigation/closeWhenOnTop';
import { fragment, useParams } from '@/navigation/fragment';
import { RequestShield } from '@/navigation/RequestShield';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useKeysAuth } from '@/security/keys/KeysAuthProvider';
import { agree } from '@/security/lock/agreement';
import { RoundButton } from '@/ui/components/RoundButton';
import { SheetHeader } from '@/ui/components/SheetHeader';
import { once } from '@/ui/feedback/once';
import { asWritten } from '@/ui/format/isolate';
import { centredText } from '@/ui/theme/centredText';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { ConfirmationFrame } from '@/ui/transfer/ConfirmationFrame';
import { FromRow } from '@/ui/transfer/parties';
import { Requester } from '@/ui/transfer/Requester';
import { Rows } from '@/ui/transfer/rows';
import { useReading } from '@/ui/transfer/useReading';
import { signMessage } from './engine/signMessage';

/** A page of the older protocol asks for a signature. */
export const SignFragment = fragment(SignScreen);

function SignScreen() {
  const theme = useTheme();
  const { base } = useTypedNavigation();
  const { textCell, payloadCell, text, app, callback } = useParams<'Sign'>();
  const { authenticate } = useKeysAuth();
  const leaving = useLeavingSignal();
  // Read once at mount, so the sender that is shown and the account that is asked for keys stay
  // the same, even if the selected account changes while the sheet is open.
  const [account] = useState(getCurrentAddress);
  // One wrapper must last as long as the screen. A new one on a re-render would know nothing of an
  // earlier answer, and would also change the effect's dependency, whose clean-up would then
  // refuse the request while the sheet is still open.
  const [answer] = useState(() => settleOnce(callback));
  const [close] = useState(() => once(() => closeWhenOnTop(base)));
  // The clean-up runs after a successful signature too. It relies on settleOnce to let the first
  // answer stand, so the late false does no harm.
  useEffect(() => () => answer(false, null), [answer]);

  const sign = async () => {
    // Taken before the wait, so that afterwards it can tell a refusal from a consent that ran out
    // during authentication.
    const agreement = agree();
    // A rejection becomes null, so a cancelled and a failed authentication take the same path
    // below.
    const keys = await authenticate({ selectedAccount: account, cancelable: true, agreement }).catch(() => null);
    // Whose yes has run out may say it again.
    if (leaving().aborted || (!keys && !agreement.holds())) return;
    // Without keys, the agreement still holds here, which means that the user declined. Nothing is
    // answered on this line then: the sheet closes and the clean-up gives the refusal.
    if (keys) answer(true, signMessage(textCell, payloadCell, keys.keyPair.secretKey));
    close();
  };

  // Without a text no card is drawn, and the reading is told so. Otherwise the card's layout and
  // the frame's scrolling feed it, and the button below takes its props from the result.
  const reading = useReading(!!text);
  const button = reading.buttonAfter({ title: t('sign.action'), action: sign });
  const primary = [styles.text, { color: theme.textPrimary }];
  const footer = (
    <View style={styles.footer}>
      <Text style={[Typography.regular15_20, styles.text, { color: theme.textSecondary }]}>{t('sign.hint')}</Text>
      <RoundButton {...button} style={styles.button} />
    </View>
  );
  return (
    <>
      <SheetHeader title={t('sign.title')} onClosePressed={close} />
      <View style={styles.fill}>
        <ConfirmationFrame button={footer} scroll={reading.scroll}>
          <Requester title={t('sign.message')} name={app.title} domain={app.domain} />
          <Rows>
            <FromRow sender={account.address} />
          </Rows>
          {text ? (
            <View onLayout={reading.onWholeLayout} style={[styles.card, { backgroundColor: theme.surfaceOnElevation }]}>
              <Text style={[Typography.regular17_24, primary]}>{asWritten(text)}</Text>
            </View>
          ) : null}
        </ConfirmationFrame>
        {reading.isDone ? <RequestShield /> : null}
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  text: centredText,
  card: { padding: 20, borderRadius: 20 },
  footer: { gap: 16, paddingHorizontal: 16 },
  button: { width: 200, alignSelf: 'center' },
});
