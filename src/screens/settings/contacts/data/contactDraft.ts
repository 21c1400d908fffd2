import type { AddressBookContact, ContactField } from '@/sync/parties/contacts';

/** A contact while a form holds it. */
export interface ContactDraft {
  name: string;
  fields: readonly ContactField[];
}

/** What a new contact begins with. */
export const requiredFields: readonly ContactField[] = [{ key: 'notes', value: '' }];

/** The longest name, and the most that can be typed into a field. */
export const MAX_TYPED = 126;
/** A field may have come from elsewhere with more. */
const MAX_FIELD = 280;

export const draftOf = (stored: AddressBookContact | null): ContactDraft => ({
  name: stored?.name ?? '',
  fields: stored?.fields ?? requiredFields,
});

export const withField = (draft: ContactDraft, index: number, value: string): ContactDraft => ({
  ...draft,
  fields: draft.fields.map((field, place) => (place === index ? { key: field.key, value } : field)),
});

export const isChanged = ({ name, fields }: ContactDraft, stored: AddressBookContact | null): boolean =>
  name !== stored?.name || fields.some(({ value }, index) => value !== stored.fields?.[index]?.value);

/** What keeps a draft from being saved, by the name of its alert. */
export function faultOf({ name, fields }: ContactDraft): 'name' | 'notes' | null {
  if (name === '' || name.length > MAX_TYPED) return 'name';
  return fields.some(({ value }) => value.length > MAX_FIELD) ? 'notes' : null;
}

/** What to save. Over a contact that the form didn't show, empty fields are left out: they would erase what nobody saw. */
export const contactOf = ({ name, fields }: ContactDraft, isOverUnseen: boolean): AddressBookContact => ({
  name,
  fields: fields.filter(({ value }) => value !== '' || !isOverUnseen).map((field) => ({ ...field })),
});
