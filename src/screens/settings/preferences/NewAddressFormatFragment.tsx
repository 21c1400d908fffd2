/*
 * Shows the selected account's address written both ways and lets one button switch the stored
 * preference. The button names the form that is not in use, and a press flips the setting, starts
 * a lookup for the contacts and leaves the screen. The cards do not depend on the current choice:
 * the old form stays first and the new one second.
 */
import { Text } from 'react-native';
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { useNetwork } from '@/core/network';
import { useBounceableWalletFormat } from '@/core/preferences/addressFormats';
import { t } from '@/i18n/t';
import { fragment } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useContacts } from '@/sync/parties/useContacts';
import { Card } from '@/ui/components/Card';
import { RoundButton } from '@/ui/components/RoundButton';
import { Buttons, Content, SettingsScreen } from '@/ui/components/SettingsScreen';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { Introduction } from '../components/Introduction';
import { prefetchContractInfos } from './data/prefetchContractInfos';

/** Shows the wallet's address in both forms, and changes to the other one. */
export const NewAddressFormatFragment = fragment(NewAddressFormatScreen);

function NewAddressFormatScreen() {
  const network = useNetwork();
  const { base, goBack, navigate } = useTypedNavigation();
  const owner = useScreenAccount()?.address;
  const [isBounceable, setBounceable] = useBounceableWalletFormat();
  // The keys of this record are the addresses that get looked up after a change.
  const contacts = useContacts();

  const change = async () => {
    // A second press, while the screen is leaving, would change it back.
    if (!base.isFocused()) return;
    // Flips the value seen by this render, which is why a repeated press has to be kept out above.
    setBounceable(!isBounceable);
    // A contact follows the choice only once it is known to be a wallet.
    prefetchContractInfos(Object.keys(contacts), network);
    // Leaves without waiting for the lookup.
    goBack();
  };
  // Both results name the same account; only the bounceable flag differs. Without an account the
  // text is empty.
  const addressIn = (bounceable: boolean) => owner?.toString({ testOnly: network.isTestnet, bounceable }) ?? '';
  return (
    <SettingsScreen>
      <Content>
        <Introduction
          level={1}
          title={t('newAddressFormat.fragmentTitle')}
          text={t('newAddressFormat.shortDescription')}
        />
        <AddressCard label={t('newAddressFormat.oldAddress')} address={addressIn(true)} />
        <AddressCard label={t('newAddressFormat.newAddress')} address={addressIn(false)} />
      </Content>
      <Buttons>
        <RoundButton
          title={t(isBounceable ? 'newAddressFormat.useNewAddress' : 'newAddressFormat.useOldAddress')}
          action={change}
        />
        <RoundButton
          title={t('newAddressFormat.learnMore')}
          display="secondary"
          onPress={() => navigate('BounceableFormatAbout')}
        />
      </Buttons>
    </SettingsScreen>
  );
}

/** The ends stand out: only they differ between the forms. */
function AddressCard({ label, address }: { label: string; address: string }) {
  // An address of 48 characters is cut to 2 + 8, three dots, and 6 + 4. The form is encoded in the
  // first byte, so it shows in the first two characters, and the checksum over it lies within the
  // last four. The 32 characters left out are the same in both forms.
  const theme = useTheme();
  const end = [Typography.medium17_24, { color: theme.accent }];
  return (
    <Card>
      <Text style={[Typography.regular15_20, { color: theme.textSecondary }]}>{label}</Text>
      <Text style={[Typography.regular17_24, { color: theme.textPrimary }]}>
        <Text style={end}>{address.slice(0, 2)}</Text>
        {`${address.slice(2, 10)}...${address.slice(-10, -4)}`}
        <Text style={end}>{address.slice(-4)}</Text>
      </Text>
    </Card>
  );
}
