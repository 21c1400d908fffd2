/*
 * Lists the security settings of the app: rows that lead to the key backup and the passcode, and
 * cards for biometrics and for locking the app. The first rows only navigate, while the switches
 * change a setting in place. For that they wait for a confirmation, from `useEnableBiometrics`
 * when biometrics are turned on and from `useAuthenticate` otherwise. A refusal arrives as a
 * raised error, which each card catches itself.
 */
import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { getCurrentAddress } from '@/core/appState/appState';
import { warn } from '@/core/log';
import { useLockAppWithAuthState } from '@/core/preferences/appLock';
import {
  BiometricsState,
  getBiometricsState,
  PasscodeState,
  useBiometricsState,
  usePasscodeState,
  useSetBiometricsState,
} from '@/core/secrets/securityState';
import { t } from '@/i18n/t';
import { fragment } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isIos } from '@/platform/os';
import { useKeysAuth } from '@/security/keys/KeysAuthProvider';
import { useEnableBiometrics } from '@/security/keys/useEnableBiometrics';
import { Card } from '@/ui/components/Card';
import { ItemButton } from '@/ui/components/ItemButton';
import { ItemSwitch } from '@/ui/components/ItemSwitch';
import { Content, SettingsScreen } from '@/ui/components/SettingsScreen';
import { showStorageError } from '@/ui/feedback/showStorageError';
import { Icon } from '@/ui/icons/Icon';
import type { IconName } from '@/ui/icons/paths';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { biometricsRow } from './data/biometricsRow';
import { useAnyWalletHasCards } from './data/useAnyWalletHasCards';
import { useDeviceEncryption } from './data/useDeviceEncryption';

/** What guards the wallets. No setting here changes before its owner has shown who they are. */
export const SecurityFragment = fragment(SecurityScreen);

function SecurityScreen() {
  const theme = useTheme();
  const { navigate } = useTypedNavigation();
  // Any state other than `Set` counts as having no passcode and leads to the setup.
  const hasPasscode = usePasscodeState() === PasscodeState.Set;
  const hasCards = useAnyWalletHasCards();
  return (
    <SettingsScreen title={t('security.title')}>
      <Content>
        <Card holdsRows>
          <ItemButton
            title={t('settings.backupKeys')}
            leftIconComponent={<RowIcon name="key" />}
            onPress={() => navigate('WalletBackup', { back: true })}
          />
        </Card>
        <Card holdsRows>
          <ItemButton
            title={t(hasPasscode ? 'security.passcodeSettings.changeTitle' : 'security.passcodeSettings.setupTitle')}
            leftIconComponent={<RowIcon name="passcode" />}
            onPress={() => navigate(hasPasscode ? 'PasscodeChange' : 'PasscodeSetup')}
          />
        </Card>
        <BiometricsCard />
        <LockCard />
        {hasCards ? (
          <Text style={[Typography.regular15_20, styles.note, { color: theme.textSecondary }]}>
            {t('mandatoryAuth.settingsDescription')}
          </Text>
        ) : null}
      </Content>
    </SettingsScreen>
  );
}

function BiometricsCard() {
  const { navigate } = useTypedNavigation();
  const authenticate = useAuthenticate();
  const enable = useEnableBiometrics();
  const setBiometrics = useSetBiometricsState();
  // The switch shows it at once, and springs back if nobody confirms it.
  const [wanted, setWanted] = useState<boolean | null>(null);
  // Three of the arguments are hooks, so this call has to stay ahead of the early return below:
  // React needs the same hooks in each render.
  const row = biometricsRow({
    kind: useDeviceEncryption(),
    passcode: usePasscodeState(),
    biometrics: useBiometricsState(),
    isIos,
  });
  if (!row) return null;

  // A refusal raises out of the first line, so the setting is left alone and `turn` catches the
  // error. The state is read anew after the wait, because the value from the render may be out of
  // date by then.
  const decline = async () => {
    await authenticate();
    // The asking may have found the device without its key. Then there is nothing to turn off.
    if (getBiometricsState() !== BiometricsState.NotSet) setBiometrics(BiometricsState.DontUse);
  };
  // `wanted` is null except while a change is under way, and a second tap in that time is ignored.
  // Say biometrics are on and the user taps: `wanted` is false and the switch shows off. If they
  // then refuse, the error is caught and `wanted` goes back to null. The row still says 'on', and
  // so does the switch. Without the catch the last line would be skipped and the switch would stay
  // stuck.
  const turn = async (isOn: boolean) => {
    if (wanted !== null) return;
    setWanted(isOn);
    await (isOn ? enable() : decline()).catch(() => warn('Failed to authenticate with passcode'));
    setWanted(null);
  };
  const item = { title: t(row.title), leftIconComponent: <RowIcon name={row.icon} /> };
  return (
    <Card holdsRows>
      {row.control === 'setUp' ? (
        <ItemButton {...item} onPress={() => navigate('BiometricsSetup')} />
      ) : (
        <ItemSwitch {...item} value={wanted ?? row.control === 'on'} onChange={turn} />
      )}
    </Card>
  );
}

/**
 * Unlike the biometrics switch, this one is given the stored value throughout, with no wish shown
 * ahead of the confirmation.
 */
function LockCard() {
  const authenticate = useAuthenticate();
  const [isLocking, setLocking] = useLockAppWithAuthState();
  // The two failures are kept apart. A refused or failed authentication ends this silently with
  // the setting as it was, while an error in storing the setting is shown to the user.
  const turn = async (isOn: boolean) => {
    if (!(await authenticate().catch(() => null))) return;
    try {
      setLocking(isOn);
    } catch {
      showStorageError();
    }
  };
  return (
    <Card holdsRows>
      <ItemSwitch
        title={t('secure.lockAppWithAuth')}
        leftIconComponent={<RowIcon name="lock" />}
        value={isLocking}
        onChange={turn}
      />
    </Card>
  );
}

/** Asks who is there. Raises for a refusal and for any failure. */
function useAuthenticate() {
  // The address is read when the question is asked, not when the card was drawn, so it belongs to
  // the wallet in use at that moment. Because the returned function is `async`, an error while the
  // arguments are put together becomes a rejection too, and the `.catch` of the callers gets it.
  const { authenticate } = useKeysAuth();
  return async () =>
    authenticate({ selectedAccount: getCurrentAddress(), cancelable: true, backgroundColor: 'elevation' });
}

const RowIcon = ({ name }: { name: IconName }) => <Icon name={name} color={useTheme().iconNav} />;

const styles = StyleSheet.create({ note: { paddingHorizontal: 20 } });
