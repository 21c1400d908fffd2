/*
 * Shows a request to sign data and leads it to the signing or off the screen. One signing object
 * and one `leave` serve the screen from its first render to its last; the header, "Cancel" and the
 * signing all share that `leave`. The type of the payload decides how the content is drawn and
 * what the reading is told, and the reading in turn supplies the main button and the scroll
 * handling of the frame.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { t } from '@/i18n/t';
import { closeWhenOnTop } from '@/navigation/closeWhenOnTop';
import { fragment, useParams } from '@/navigation/fragment';
import { RequestShield } from '@/navigation/RequestShield';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useKeysAuth } from '@/security/keys/KeysAuthProvider';
import { domainOfApp } from '@/sync/tonconnect/appManifest';
import { Address } from '@/ton/address';
import type { SignDataPayload } from '@/tonconnect/protocol';
import { SheetHeader } from '@/ui/components/SheetHeader';
import { once } from '@/ui/feedback/once';
import { useToaster } from '@/ui/feedback/Toasts';
import { asWritten } from '@/ui/format/isolate';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { ConfirmationFrame } from '@/ui/transfer/ConfirmationFrame';
import { FromRow } from '@/ui/transfer/parties';
import { Requester } from '@/ui/transfer/Requester';
import { Rows } from '@/ui/transfer/rows';
import { useReading } from '@/ui/transfer/useReading';
import { ButtonPair } from './components/ButtonPair';
import { createSigning } from './data/signing';

/** A connected app asks to have data signed. */
export const TonConnectSignFragment = fragment(SignDataScreen);

function SignDataScreen() {
  const theme = useTheme();
  const params = useParams<'TonConnectSign'>();
  const { base } = useTypedNavigation();
  const { authenticate } = useKeysAuth();
  const toaster = useToaster();
  const showError = (message: string) => toaster.show({ message, type: 'error' });

  // Kept in state because a new `once` at each render would not know that an earlier one had
  // already run.
  const [leave] = useState(() => once(() => closeWhenOnTop(base)));
  // Built from the parameters and callbacks of the first render. Later renders keep the same
  // object, so a signing under way is not replaced by a fresh one.
  const [signing] = useState(() => createSigning(params, { authenticate, showError, leave }));
  // `close` itself is the cleanup: it runs when the screen goes, not when the effect does.
  useEffect(() => signing.close, [signing]);

  const { app, request, address } = params.data;
  const [payload] = request.params;
  // What is agreed to may stand far below a harmless beginning. Bytes say nothing to anybody.
  const reading = useReading(payload.type === 'text');
  // The title and the action pass through the reading before they reach the pair of buttons, so
  // the frame's `scroll`, the card's layout callback and this button must come from the same
  // `reading`. Handing `signing.sign` straight to the pair would bypass it.
  const button = reading.buttonAfter({ title: t('sign.action'), action: signing.sign });
  return (
    <>
      <SheetHeader title={t('sign.title')} onClosePressed={leave} />
      <View style={styles.fill}>
        <ConfirmationFrame button={<ButtonPair onCancel={leave} {...button} />} scroll={reading.scroll}>
          <Requester title={t('sign.message')} name={app.name} image={app.iconUrl} domain={domainOfApp(app.url)} />
          <Rows>
            <FromRow sender={Address.parse(address)} />
          </Rows>
          <View onLayout={reading.onWholeLayout} style={[styles.card, { backgroundColor: theme.surfaceOnElevation }]}>
            <Payload payload={payload} />
          </View>
        </ConfirmationFrame>
        {reading.isDone ? <RequestShield /> : null}
      </View>
    </>
  );
}

/**
 * The switch has no default, so a new type of payload needs a case here. Text is shown as the
 * message itself, while bytes and cells are shown as labelled strings, just as they stand in the
 * payload.
 */
function Payload({ payload }: { payload: SignDataPayload }) {
  const theme = useTheme();
  switch (payload.type) {
    case 'text':
      return <Text style={[Typography.regular17_24, { color: theme.textPrimary }]}>{asWritten(payload.text)}</Text>;
    case 'binary':
      return <Row label={t('sign.binaryData')} value={payload.bytes} />;
    case 'cell':
      return (
        <>
          <Row label={t('sign.cellSchema')} value={payload.schema} />
          <Row label={t('sign.cellData')} value={payload.cell} />
        </>
      );
  }
}

/**
 * The colon is added here, so the translated labels must come without one.
 */
function Row({ label, value }: { label: string; value: string }) {
  const { textPrimary: color } = useTheme();
  return (
    <View style={styles.row}>
      <Text style={[Typography.semiBold15_20, { color }]}>{`${label}:`}</Text>
      <Text style={[Typography.regular15_20, styles.value, { color }]}>{asWritten(value)}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  card: { padding: 20, gap: 16, borderRadius: 20 },
  row: { gap: 4 },
  value: { opacity: 0.7 },
});
