/*
 * Offers to turn on biometrics, in words that fit the protection this device has. The kind of
 * protection is looked up after the first drawing, and both the explanation and the button follow
 * from it. Pressing the button creates the key and then closes the screen; a failure is logged and
 * leaves the screen open for another try.
 */
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { warn } from '@/core/log';
import { closeWhenOnTop } from '@/navigation/closeWhenOnTop';
import { systemFragment } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isIos } from '@/platform/os';
import { RoundButton } from '@/ui/components/RoundButton';
import { ScreenHeader } from '@/ui/components/ScreenHeader';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { DeviceProtection, protectionTitle } from './keys/DeviceProtection';
import { type DeviceEncryption, getDeviceEncryption } from './keys/deviceEncryption';
import { useEnableBiometrics } from './keys/useEnableBiometrics';

/** Lets the device's biometrics open the wallets beside the passcode. */
export const BiometricsSetupFragment = systemFragment(BiometricsSetupScreen);

function BiometricsSetupScreen() {
  const theme = useTheme();
  const { height } = useWindowDimensions();
  const { top, bottom } = useSafeAreaInsets();
  const navigation = useTypedNavigation();
  const enableBiometrics = useEnableBiometrics();
  // "none" also stands for "not known yet", and it keeps the button disabled until the lookup has
  // answered.
  const [encryption, setEncryption] = useState<DeviceEncryption>('none');
  useEffect(() => {
    // A failed lookup changes nothing, so the button stays disabled.
    getDeviceEncryption().then(setEncryption, () => {});
  }, []);

  const enable = async () => {
    try {
      await enableBiometrics({ containerStyle: { paddingBottom: bottom + 56 } });
      closeWhenOnTop(navigation.base);
    } catch {
      warn('Failed to generate new key');
    }
  };

  // The scroll area has a computed height that leaves room for header and button. At a window
  // height of 800 it is 800 - 224 - 32 = 544 on iOS, and with a top inset of 24 it is 800 - 224 -
  // 24 = 552 elsewhere.
  return (
    <View style={[styles.screen, { backgroundColor: theme.elevation, paddingTop: isIos ? 0 : top }]}>
      <ScreenHeader onClosePressed={navigation.goBack} />
      <ScrollView
        bounces={false}
        style={{ flexGrow: 0, height: height - 224 - (isIos ? 32 : top) }}
        contentContainerStyle={styles.content}
      >
        <DeviceProtection encryption={encryption} />
      </ScrollView>
      <RoundButton
        title={protectionTitle(encryption)}
        disabled={encryption === 'none'}
        action={enable}
        style={[styles.button, { marginBottom: isIos ? Math.max(bottom, 16) : 16 }]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  content: { flexGrow: 1, paddingHorizontal: 16, paddingTop: 16 },
  button: { marginTop: 'auto', marginHorizontal: 16 },
});
