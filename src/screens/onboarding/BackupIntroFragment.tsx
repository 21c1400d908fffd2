/*
 * Offers two ways on. Either the user says that the words are saved, which marks the current
 * address and goes home, or they go to WalletBackupInit to see the words, and nothing is marked
 * until they confirm there. That step replaces this screen instead of covering it, so the backup
 * screen brings it back by a replace of its own when it has nothing behind it.
 */
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { AppsFlyerEvent, trackAppsFlyerEvent } from '@/core/analytics/attribution';
import { getCurrentAddress } from '@/core/appState/appState';
import { markAddressSecured } from '@/core/appState/backupMarks';
import { t } from '@/i18n/t';
import { systemFragment } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isIos } from '@/platform/os';
import { Heading } from '@/ui/components/Heading';
import { RoundButton } from '@/ui/components/RoundButton';
import { ScreenHeader } from '@/ui/components/ScreenHeader';
import { Scene } from '@/ui/drawings/Scene';

/** Asks at the start whether the selected wallet's words are safe, until the user says so. */
export const BackupIntroFragment = systemFragment(BackupIntroScreen);

function BackupIntroScreen() {
  const { top, bottom } = useSafeAreaInsets();
  const { navigateAndReplaceHome, replace } = useTypedNavigation();

  // Nothing is checked here: the user's word is enough. The address is read at the press, not at
  // the render, and it is marked before the navigation starts.
  const confirm = () => {
    trackAppsFlyerEvent(AppsFlyerEvent.BackupPhraseConfirmed);
    markAddressSecured(getCurrentAddress().address);
    navigateAndReplaceHome();
  };
  return (
    <View style={[styles.screen, { paddingTop: top, paddingBottom: isIos ? 0 : bottom + 16 }]}>
      <ScreenHeader />
      <Heading title={t('backupIntro.title')} text={t('backupIntro.subtitle')} />
      <View style={styles.picture}>
        <Scene name="backup" fits />
      </View>
      <RoundButton title={t('backupIntro.saved')} onPress={confirm} />
      <RoundButton
        title={t('backupIntro.goToBackup')}
        display="secondary"
        onPress={() => replace('WalletBackupInit')}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, paddingHorizontal: 16, gap: 16 },
  picture: { flex: 1 },
});
