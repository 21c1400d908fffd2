/*
 * Reports on key storage and on the card web app's local storage, and changes neither. The facts
 * are refreshed in different ways: the biometrics and passcode states on a press, the kind and ref
 * on every render, and the attempt to load the application key once per mount. The web view part
 * reads a status that is recorded elsewhere, so it can only show the last check.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { errorText } from '@/core/log';
import { getBiometricsState, getPasscodeState } from '@/core/secrets/securityState';
import { t } from '@/i18n/t';
import { fragment } from '@/navigation/fragment';
import { getApplicationKey } from '@/security/keys/appKey';
import { loadKeyStorageRef, loadKeyStorageType } from '@/security/keys/keyPlace';
import { Press } from '@/ui/components/Press';
import { useCopy } from '@/ui/feedback/useCopy';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { useLocalStorageStatus } from '../../webview/data/localStorageStatus';
import { IconRow } from '../components/IconRow';
import { Fact, Group } from './components/Group';
import { ToolsScreen } from './components/ToolsScreen';

/** Where the application key lives and whether it opens, and what the card web app can store. */
export const DevStorageFragment = fragment(DevStorageScreen);

/**
 * Returns a new object each time, so setting it always renders the screen again, even when both
 * states are the same. That render reads the storage kind and ref anew as well.
 */
const readStates = () => ({ biometrics: getBiometricsState(), passcode: getPasscodeState() });

/** A stored kind that this version doesn't know is just what this screen is for. */
function storageKind(): string {
  // This runs during rendering, where an uncaught error would take down the whole screen.
  try {
    return loadKeyStorageType();
  } catch (error) {
    // The message takes the place of the kind in the same row.
    return errorText(error);
  }
}

function DevStorageScreen() {
  const [states, setStates] = useState(readStates);
  // Undefined until the attempt settles, and the row's value is blank for that long.
  const [keyLoad, setKeyLoad] = useState<'ok' | 'error'>();
  // Only the outcome is kept; the key itself is ignored and never reaches the state. The empty
  // dependency list means that the button for checking again doesn't repeat this attempt.
  useEffect(() => {
    getApplicationKey().then(
      () => setKeyLoad('ok'),
      () => setKeyLoad('error'),
    );
  }, []);

  return (
    <ToolsScreen title="Storage Status">
      <Group>
        <Fact title="Storage Kind" value={storageKind()} />
        <Fact title="Storage Ref" value={loadKeyStorageRef()} />
        <Fact title="Storage Key" value={keyLoad} />
      </Group>
      <Group>
        <Fact title="Biometrics state" value={states.biometrics ?? 'Not set'} />
        <Fact title="Passcode state" value={states.passcode ?? 'Not set'} />
        <IconRow icon="key" title="Check keys storage status again" onPress={() => setStates(readStates())} />
      </Group>
      <WebViewStorage />
    </ToolsScreen>
  );
}

/**
 * An undefined answer reads the same as false, so "Not available" can also mean that nothing has
 * been found out yet.
 */
const availability = (is?: boolean) => (is ? 'Available' : 'Not available');

/**
 * A lastChecked of 0 stands for no check so far and brings up the hint. A size of 0 is shown as 0,
 * since only a missing size falls back to "Not set".
 */
function WebViewStorage() {
  const theme = useTheme();
  const copy = useCopy();
  const [{ lastChecked, isObjectAvailable, isAvailable, totalSizeBytes, keys, error = '' }] = useLocalStorageStatus();
  // The same text is shown and copied. Keys a and b give "a", a line break, a space and "b".
  const names = keys.join('\n ');
  const grey = { color: theme.textSecondary };
  return (
    <>
      <Text role="heading" aria-level={2} style={[Typography.semiBold17_24, { color: theme.textPrimary }]}>
        Web View Local Storage
      </Text>
      <Group>
        {lastChecked === 0 ? (
          <Text style={[Typography.regular15_20, styles.note, grey]}>Open Nuvela account first to check status</Text>
        ) : null}
        <Fact title="LocalStorage object" value={availability(isObjectAvailable)} />
        <Fact title="LocalStorage Read/Write" value={availability(isAvailable)} />
        <Fact title="LocalStorage size" value={totalSizeBytes ?? 'Not set'} />
        <Fact title="Keys amount" value={keys.length} />
        {error || names ? (
          <Press role="button" onPress={() => copy(names, t('common.copied'))} style={styles.note}>
            <Text style={[Typography.regular13_18, grey]}>{[error, names].filter(Boolean).join('\n')}</Text>
          </Press>
        ) : null}
      </Group>
    </>
  );
}

const styles = StyleSheet.create({
  note: { paddingHorizontal: 20, paddingVertical: 14 },
});
