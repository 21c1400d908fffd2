import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import type { Address } from '@/ton/address';
import { ATextInput } from '@/ui/components/ATextInput';
import { Card, fieldInCard } from '@/ui/components/Card';
import { Content } from '@/ui/components/SettingsScreen';
import { useCardInSight } from '@/ui/components/useCardInSight';
import { type ContactDraft, withField } from '../data/contactDraft';
import { ContactAvatar } from './ContactAvatar';
import { ContactFields } from './ContactField';

interface ContactFormProps {
  address: Address | undefined;
  nameLabel: string;
  draft: ContactDraft;
  onChange: (draft: ContactDraft) => void;
  /** The card of the address. A field in it reports its focus. */
  addressCard: (onFocus: () => void) => ReactNode;
}

/** What the forms for a new contact and for a known one have in common. */
export function ContactForm({ address, nameLabel, draft, onChange, addressCard }: ContactFormProps) {
  const { listRef, onListLayout, onCardLayout, onCardFocus } = useCardInSight<'name' | 'address' | 'fields'>();
  return (
    <Content ref={listRef} onLayout={onListLayout}>
      <View style={styles.avatar}>
        <ContactAvatar address={address} isLarge />
      </View>
      <Card holdsRows onLayout={(event) => onCardLayout('name', event)}>
        <ATextInput
          label={nameLabel}
          value={draft.name}
          onValueChange={(name) => onChange({ ...draft, name: name.trimStart() })}
          onFocus={() => onCardFocus('name')}
          blurOnSubmit
          style={fieldInCard}
        />
      </Card>
      <View onLayout={(event) => onCardLayout('address', event)}>{addressCard(() => onCardFocus('address'))}</View>
      <ContactFields
        fields={draft.fields}
        onFieldChange={(index, value) => onChange(withField(draft, index, value))}
        onFocus={() => onCardFocus('fields')}
        onLayout={(event) => onCardLayout('fields', event)}
      />
    </Content>
  );
}

const styles = StyleSheet.create({ avatar: { alignItems: 'center', marginBottom: 4 } });
