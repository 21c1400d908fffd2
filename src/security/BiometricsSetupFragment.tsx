import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { warn } from '@/core/log';
import { BiometricsState, useSetBiometricsState } from '@/core/securityState';
import { t } from '@/i18n/t';
import { systemFragment } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isIos } from '@/platform/os';
import { PerfText } from '@/ui/components/PerfText';
import { RoundButton } from '@/ui/components/RoundButton';
import { ScreenHeader } from '@/ui/components/ScreenHeader';
import { Scene } from '@/ui/drawings/Scene';
import type { SceneName } from '@/ui/drawings/scenes';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { closeWhenOnTop } from './closeWhenOnTop';
import { type DeviceEncryption, getDeviceEncryption } from './deviceEncryption';
import { useKeysAuth } from './KeysAuthProvider';
import { encryptAndStoreAppKeyWithBiometrics } from './protectAppKey';

const pictures = {
  none: 'face',
  face: 'face',
  fingerprint: 'fingerprint',
  biometric: 'fingerprint',
  passcode: 'passcode',
} satisfies Record<DeviceEncryption, SceneName>;

const actions = {
  none: null,
  face: 'secure.protectFaceID',
  fingerprint: 'secure.protectTouchID',
  passcode: 'secure.protectPasscode',
  biometric: 'secure.protectBiometrics',
} as const satisfies Record<DeviceEncryption, string | null>;

/** Lets the device's biometrics open the wallets beside the passcode. */
export const BiometricsSetupFragment = systemFragment(function BiometricsSetupScreen() {
  const theme = useTheme();
  const { height } = useWindowDimensions();
  const { top, bottom } = useSafeAreaInsets();
  const navigation = useTypedNavigation();
  const { authenticateWithPasscode } = useKeysAuth();
  const setBiometricsState = useSetBiometricsState();
  const [encryption, setEncryption] = useState<DeviceEncryption>('none');
  useEffect(() => {
    getDeviceEncryption().then(setEncryption, () => {});
  }, []);

  const enable = async () => {
    try {
      const { passcode } = await authenticateWithPasscode({
        cancelable: true,
        backgroundColor: theme.elevation,
        containerStyle: { paddingBottom: bottom + 56 },
      });
      await encryptAndStoreAppKeyWithBiometrics(passcode);
      setBiometricsState(BiometricsState.InUse);
      closeWhenOnTop(navigation.base);
    } catch {
      warn('Failed to generate new key');
    }
  };

  const action = actions[encryption];
  return (
    <View style={[styles.screen, { backgroundColor: theme.elevation, paddingTop: isIos ? 0 : top }]}>
      <ScreenHeader onClosePressed={navigation.goBack} />
      <ScrollView
        bounces={false}
        style={{ flexGrow: 0, height: height - 224 - (isIos ? 32 : top) }}
        contentContainerStyle={styles.content}
      >
        <PerfText
          role="heading"
          numberOfLines={1}
          adjustsFontSizeToFit
          minimumFontScale={0.8}
          style={[Typography.semiBold32_38, styles.text, { color: theme.textPrimary }]}
        >
          {t('secure.title')}
        </PerfText>
        <PerfText
          numberOfLines={3}
          adjustsFontSizeToFit
          minimumFontScale={0.9}
          style={[Typography.regular17_24, styles.text, { color: theme.textSecondary }]}
        >
          {t('secure.subtitle')}
        </PerfText>
        <Scene name={pictures[encryption]} />
      </ScrollView>
      <RoundButton
        title={action ? t(action) : undefined}
        action={enable}
        style={[styles.button, { marginBottom: isIos ? Math.max(bottom, 16) : 16 }]}
      />
    </View>
  );
});

const styles = StyleSheet.create({
  screen: { flex: 1 },
  content: { paddingHorizontal: 16, paddingTop: 16 },
  text: { textAlign: 'center', marginBottom: 12 },
  button: { marginTop: 'auto', marginHorizontal: 16 },
});
