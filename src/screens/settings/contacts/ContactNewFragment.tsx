/*
 * Keeps the typed address and the draft of the other fields as two separate states, and parses the
 * address anew on each render. The parsed form feeds the avatar, the error hint and the save
 * button, while the changes are bound to the text itself. Saving stores the contact first, and
 * only a success replaces this screen with the one that shows it.
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { FadeIn, FadeOut } from 'react-native-reanimated';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { fragment, useParams } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isSolanaAddress } from '@/solana/address';
import { parseFriendlyAddress } from '@/ton/address';
import { ATextInput } from '@/ui/components/ATextInput';
import { Card, fieldInCard } from '@/ui/components/Card';
import { RoundButton } from '@/ui/components/RoundButton';
import { Buttons, SettingsScreen } from '@/ui/components/SettingsScreen';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { ContactForm } from './components/ContactForm';
import { draftOf } from './data/contactDraft';
import { useContactChanges } from './data/useContactChanges';

/** Gives an address a name, and then shows the new contact. */
export const ContactNewFragment = fragment(ContactNewScreen);

/** Of a friendly address. Before that it is being typed. */
const ADDRESS_LENGTH = 48;

function ContactNewScreen() {
  const theme = useTheme();
  const { isTestnet } = useNetwork();
  const { base, replace } = useTypedNavigation();
  // The route's parameter only seeds the state. Parameters that come later don't overwrite what
  // has been typed.
  const [text, setText] = useState(useParams<'ContactNew'>().address ?? '');
  const [draft, setDraft] = useState(() => draftOf(null));
  const changes = useContactChanges(text);
  const parsed = parseFriendlyAddress(text);

  const save = async () => {
    const isSaved = await changes.save(draft, { beganEmpty: true });
    // Saving takes time, and the user may have left meanwhile. Without the focus check `replace`
    // would pull them to the contact from wherever they are by then.
    if (!isSaved || !parsed || !base.isFocused()) return;
    // The address is written anew for the current network, but keeps the bounceable flag of the
    // form that was typed.
    replace('Contact', { address: parsed.address.toString({ testOnly: isTestnet, bounceable: parsed.isBounceable }) });
  };
  const required = (label: string) => `${label} (${t('common.required')})`;
  // White space is dropped as it is typed or pasted, so an address broken over two lines still
  // parses. The error waits until the text can no longer be a beginning: 20 characters that don't
  // parse show nothing, 48 do. A Solana address can be shorter than that and is refused at once.
  const addressCard = (
    <>
      <Card holdsRows>
        <ATextInput
          label={required(t('common.walletAddress'))}
          value={text}
          onValueChange={(typed) => setText(typed.replace(/\s/g, ''))}
          keyboardType="ascii-capable"
          autoCapitalize="none"
          autoCorrect={false}
          multiline
          blurOnSubmit
          style={fieldInCard}
        />
      </Card>
      {!parsed && (text.length >= ADDRESS_LENGTH || isSolanaAddress(text)) ? (
        <Animated.Text
          role="alert"
          entering={FadeIn}
          exiting={FadeOut}
          style={[Typography.regular13_18, styles.hint, { color: theme.accentRed }]}
        >
          {t('transfer.error.invalidAddress')}
        </Animated.Text>
      ) : null}
    </>
  );
  return (
    <SettingsScreen title={t('contacts.title')}>
      <ContactForm
        address={parsed?.address}
        nameLabel={required(t('contacts.name'))}
        draft={draft}
        onChange={setDraft}
        addressCard={addressCard}
      />
      <Buttons>
        <RoundButton title={t('contacts.save')} disabled={!parsed || draft.name === ''} action={save} />
      </Buttons>
    </SettingsScreen>
  );
}

const styles = StyleSheet.create({ hint: { marginTop: 8, marginHorizontal: 20 } });
