/*
 * Draws the fields of a contact other than its name, for typing or just for reading. Whether
 * `onFieldChange` was given decides this for the whole card. Each field reports its index with the
 * new text, and the form uses that index to put the text into the draft.
 */
import { Fragment, memo, type Ref } from 'react';
import { t } from '@/i18n/t';
import { useContactField } from '@/sync/parties/useContacts';
import { ATextInput, type ATextInputRef } from '@/ui/components/ATextInput';
import { Card, fieldInCard } from '@/ui/components/Card';
import { ItemDivider } from '@/ui/components/ItemDivider';
import { type ContactDraft, MAX_TYPED } from '../data/contactDraft';

interface ContactFieldProps {
  fieldKey: string;
  index: number;
  input: { value?: string; editable: boolean };
  onFieldChange?: (index: number, value: string) => void;
  ref?: Ref<ATextInputRef>;
}

export const ContactField = memo(function ContactField(props: ContactFieldProps) {
  const { fieldKey, index, input, onFieldChange, ref } = props;
  // Asked for every key, even for the two whose label is then translated instead, because a hook
  // may not be called conditionally.
  const otherLabel = useContactField(fieldKey);
  // The length limit applies only to typing. A stored value that is longer is shown in full.
  return (
    <ATextInput
      ref={ref}
      label={fieldKey === 'notes' || fieldKey === 'lastName' ? t(`contacts.${fieldKey}`) : otherLabel}
      value={input.value}
      editable={input.editable}
      // What can't be typed in can't be scrolled sideways either.
      multiline={!input.editable}
      hideClearButton={!input.editable}
      maxLength={input.editable ? MAX_TYPED : undefined}
      blurOnSubmit
      style={fieldInCard}
      onValueChange={(value) => onFieldChange?.(index, value)}
    />
  );
});

interface ContactFieldsProps extends Pick<ContactFieldProps, 'onFieldChange'> {
  /**
   * The indexes reported are positions in this list. `ContactView` leaves out empty fields, which
   * shifts them, so a filtered list is fit for showing but not for editing.
   */
  fields: ContactDraft['fields'];
}

/** The card of a contact's fields, if there are any. Without `onFieldChange` they are only shown. */
export function ContactFields({ fields, onFieldChange }: ContactFieldsProps) {
  if (fields.length === 0) return null;
  return (
    <Card holdsRows>
      {fields.map(({ key, value }, index) => (
        <Fragment key={key}>
          {index > 0 ? <ItemDivider marginHorizontal={0} marginVertical={0} /> : null}
          <ContactField
            fieldKey={key}
            index={index}
            input={{ value, editable: onFieldChange !== undefined }}
            onFieldChange={onFieldChange}
          />
        </Fragment>
      ))}
    </Card>
  );
}
