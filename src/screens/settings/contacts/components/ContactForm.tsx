/*
 * Arranges the avatar, the name, the address card and the other fields, and keeps no state. Each
 * edit builds the next draft from the one passed in and gives it to `onChange`, so the parent must
 * store it for the typed text to stay.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import type { Address } from '@/ton/address';
import { ATextInput } from '@/ui/components/ATextInput';
import { Card, fieldInCard } from '@/ui/components/Card';
import { Content } from '@/ui/components/SettingsScreen';
import { type ContactDraft, withField } from '../data/contactDraft';
import { ContactAvatar } from './ContactAvatar';
import { ContactFields } from './ContactField';

interface ContactFormProps {
  address: Address | undefined;
  nameLabel: string;
  draft: ContactDraft;
  onChange: (draft: ContactDraft) => void;
  addressCard: ReactNode;
}

/** What the forms for a new contact and for a known one have in common. */
export function ContactForm({ address, nameLabel, draft, onChange, addressCard }: ContactFormProps) {
  // Only leading spaces are cut from the name. A name of nothing but spaces becomes empty, which
  // keeps saving disabled, while "Ann " keeps its last space so that a surname can follow.
  return (
    <Content>
      <View style={styles.avatar}>
        <ContactAvatar address={address} isLarge />
      </View>
      <Card holdsRows>
        <ATextInput
          label={nameLabel}
          value={draft.name}
          onValueChange={(name) => onChange({ ...draft, name: name.trimStart() })}
          blurOnSubmit
          style={fieldInCard}
        />
      </Card>
      <View>{addressCard}</View>
      <ContactFields fields={draft.fields} onFieldChange={(index, value) => onChange(withField(draft, index, value))} />
    </Content>
  );
}

const styles = StyleSheet.create({ avatar: { alignItems: 'center', marginBottom: 4 } });
