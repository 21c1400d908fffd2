/*
 * Collects the texts of a signing request, has the device sign them through `signData` and lists
 * the answer in rows that copy their value. The texts are only trimmed here, not decoded, so a
 * malformed one comes to light when the request is made. An answer stays until the next request,
 * and a failure shows as an alert.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { LedgerWallet } from '@/core/appState/ledgerRecords';
import { useLeavingSignal } from '@/core/lifecycle/useLeavingSignal';
import { errorText } from '@/core/log';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import type { LedgerClient, LedgerSignedData } from '@/ledger/LedgerClient.types';
import { toBase64 } from '@/ton/bytes';
import { ATextInput } from '@/ui/components/ATextInput';
import { ItemDivider } from '@/ui/components/ItemDivider';
import { ItemGroup } from '@/ui/components/ItemGroup';
import { Press } from '@/ui/components/Press';
import { RoundButton } from '@/ui/components/RoundButton';
import { showAlert } from '@/ui/feedback/showAlert';
import { useCopy } from '@/ui/feedback/useCopy';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { type DataTexts, signData } from '../data/signData';

/**
 * The order is that on screen. Each `name` is also a key of `DataTexts`, and `as const` keeps it
 * literal so that `texts[name]` type-checks.
 */
const fields = [
  { name: 'data', label: 'Base64 data Cell', multiline: true },
  { name: 'domain', label: 'Domain', multiline: false },
  { name: 'ext', label: 'Base64 ext Cell', multiline: true },
] as const;

/** What is to be signed, and below it the device's answer. */
export function SignDataForm({ client, account }: { client: LedgerClient; account: LedgerWallet }) {
  const network = useNetwork();
  const leaving = useLeavingSignal();
  const [texts, setTexts] = useState<DataTexts>({ data: '', domain: '', ext: '' });
  const [result, setResult] = useState<LedgerSignedData>();

  const request = () => {
    // Removed before the device is asked, so that no earlier signature stays on view while it
    // works or after it fails.
    setResult(undefined);
    // Leaving the screen may itself end the request with an error. The signal is read when the
    // failure arrives, and no alert follows the user to another screen.
    const fail = (error: unknown) => leaving().aborted || showAlert('Error', errorText(error));
    // With `fail` as second handler the promise is fulfilled even after an error, so the button
    // sees a normal end and the alert is the only message.
    return signData(client, account, network, texts).then(setResult, fail);
  };

  // Only `data` is required. Since trimming happens on each change, " abc " is kept as "abc", and
  // a text of mere spaces leaves the button disabled. The updater replaces one field and carries
  // the other two over.
  return (
    <>
      <ItemGroup style={styles.panel}>
        {fields.map(({ name, label, multiline }) => (
          <View key={name}>
            <ATextInput
              label={label}
              value={texts[name]}
              onValueChange={(text) => setTexts((all) => ({ ...all, [name]: text.trim() }))}
              multiline={multiline}
              autoCapitalize="none"
              autoComplete="off"
              autoCorrect={false}
            />
            <ItemDivider marginHorizontal={0} />
          </View>
        ))}
        <RoundButton title="Request" disabled={!texts.data} action={request} />
      </ItemGroup>
      {result ? (
        <ItemGroup style={styles.panel}>
          <Copied label="Signature" value={toBase64(result.signature)} />
          <ItemDivider marginHorizontal={0} />
          <Copied label="Cell" value={result.cell.toBase64()} />
          <ItemDivider marginHorizontal={0} />
          <Copied label="Timestamp" value={`${result.timestamp}`} />
        </ItemGroup>
      ) : null}
    </>
  );
}

/**
 * The string on display is the very one copied, so the caller formats it first: Base64 for
 * signature and cell, plain digits for the timestamp.
 */
function Copied({ label, value }: { label: string; value: string }) {
  const theme = useTheme();
  const copy = useCopy();
  return (
    <Press
      role="button"
      onPress={() => copy(value, t('common.copied'))}
      style={styles.row}
      pressedStyle={styles.pressed}
    >
      <View style={styles.texts}>
        <Text style={[Typography.regular15_20, { color: theme.textSecondary }]}>{label}</Text>
        <Text style={[Typography.regular17_24, { color: theme.textPrimary }]}>{value}</Text>
      </View>
      <Icon name="copy" size={24} color={theme.iconPrimary} />
    </Press>
  );
}

/**
 * `minWidth: 0` lets the text column become narrower than its content, so a long Base64 value
 * doesn't push the copy icon out of the row.
 */
const styles = StyleSheet.create({
  panel: { paddingHorizontal: 20 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1, minWidth: 0 },
  pressed: { opacity: 0.8 },
});
