/*
 * Puts the form for changing the passcode under a header with a close button, within the device's
 * safe area. PasscodeChange gets no props, so the codes and their outcome stay inside it, and the
 * screen itself only handles going back.
 */
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n/t';
import { fragment } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isAndroid } from '@/platform/os';
import { ScreenHeader } from '@/ui/components/ScreenHeader';
import { PasscodeChange } from './passcode/PasscodeChange';

/**
 * This runs before the declaration below it is reached, which works because function declarations
 * are hoisted.
 */
export const PasscodeChangeFragment = fragment(PasscodeChangeScreen);

function PasscodeChangeScreen() {
  const { top, bottom } = useSafeAreaInsets();
  const navigation = useTypedNavigation();
  return (
    <View style={{ flex: 1, paddingTop: isAndroid ? top : 0, paddingBottom: bottom }}>
      <ScreenHeader title={t('security.passcodeSettings.changeTitle')} onClosePressed={navigation.goBack} />
      <PasscodeChange />
    </View>
  );
}
