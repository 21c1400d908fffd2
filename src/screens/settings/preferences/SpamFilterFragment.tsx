/*
 * Shows the spam settings above the list of denied addresses, and takes an address off that list
 * when its row is pressed. The deny list comes from a synced value, while the switch for comments
 * and the least amount are preferences. The settings are handed to the list as its header, so both
 * make up one screen.
 */
import { StyleSheet, View } from 'react-native';
import { useDontShowComments } from '@/core/preferences/spam';
import { t } from '@/i18n/t';
import { fragment } from '@/navigation/fragment';
import { useDenyList, useRemoveFromDenyList } from '@/sync/parties/useContacts';
import { noteUnsent } from '@/sync/shared/useCloudValue';
import { parseFriendlyAddress } from '@/ton/address';
import { Card } from '@/ui/components/Card';
import { ItemSwitch } from '@/ui/components/ItemSwitch';
import { SettingsScreen } from '@/ui/components/SettingsScreen';
import { confirmAlert } from '@/ui/feedback/confirmAlert';
import { showAlert } from '@/ui/feedback/showAlert';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { EmptyBook } from '../components/EmptyBook';
import { ContactList } from '../contacts/components/ContactList';
import { MinAmountCard } from './components/MinAmountCard';

/** What the history counts as spam, and the addresses that the user has marked so. */
export const SpamFilterFragment = fragment(SpamFilterScreen);

function SpamFilterScreen() {
  const theme = useTheme();
  const removeFromDenyList = useRemoveFromDenyList();
  const [hidesComments, setHidesComments] = useDontShowComments();
  // The keys are the addresses themselves: they are both what the list shows and what `unblock`
  // gets back.
  const denied = Object.keys(useDenyList());

  // Asks first, and does nothing after a "No". A key that can't be parsed stays on the list and
  // raises an alert. The removal isn't awaited, so its failure goes to `noteUnsent`.
  const unblock = async (key: string) => {
    if (!(await confirmAlert('spamFilter.unblockConfirm'))) return;
    const parsed = parseFriendlyAddress(key);
    if (parsed) removeFromDenyList(parsed.address).catch(noteUnsent);
    else showAlert(t('transfer.error.invalidAddress'));
  };
  // With nobody denied, a note explains the empty list, and the settings below it stay usable.
  const filters = (
    <View style={styles.filters}>
      {denied.length === 0 ? (
        <EmptyBook
          scene="spam"
          sceneSize={140}
          title={t('spamFilter.denyListEmpty')}
          text={t('spamFilter.description')}
        />
      ) : null}
      <MinAmountCard />
      <Card holdsRows>
        <ItemSwitch
          title={t('spamFilter.dontShowComments')}
          value={hidesComments}
          onChange={setHidesComments}
          leftIconComponent={<Icon name="hide" color={theme.iconNav} />}
        />
      </Card>
    </View>
  );
  return (
    <SettingsScreen title={t('settings.spamFilter')}>
      <ContactList addresses={denied} onPress={unblock} header={filters} />
    </SettingsScreen>
  );
}

const styles = StyleSheet.create({ filters: { gap: 16, paddingTop: 8, paddingBottom: 16 } });
