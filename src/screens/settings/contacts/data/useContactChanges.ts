import { Keyboard } from 'react-native';
import { within } from '@/core/calls/within';
import { captureError } from '@/core/log';
import { t } from '@/i18n/t';
import { isIos } from '@/platform/os';
import { useAddressBookContext } from '@/sync/parties/AddressBookLoader';
import { useRemoveContact, useSetContact } from '@/sync/parties/useContacts';
import { EditWaitsError } from '@/sync/shared/syncedValues';
import { noteUnsent } from '@/sync/shared/useCloudValue';
import { parseFriendlyAddress } from '@/ton/address';
import { confirmAlert } from '@/ui/feedback/confirmAlert';
import { showAlert } from '@/ui/feedback/showAlert';
import { useToaster } from '@/ui/feedback/Toasts';
import { type ContactDraft, contactOf, faultOf } from './contactDraft';

const LONGEST_MS = 1000;

/** What the forms do to the contact of an address. Each answers whether it is done; if not, the user knows why. */
export function useContactChanges(address: string) {
  const toaster = useToaster();
  const { asContact } = useAddressBookContext();
  const setContact = useSetContact();
  const removeContact = useRemoveContact();

  /** What the device has kept is as good as done: it reaches the service later. What it can't keep, it says at once. */
  const isKept = async (change: Promise<void>) => {
    const isDone = change.then(
      () => true,
      (error) => {
        if (error instanceof EditWaitsError) {
          noteUnsent(error);
          return true;
        }
        captureError(error, 'contacts:change');
        toaster.show({ message: t('errors.unknown'), type: 'error' });
        return false;
      },
    );
    return (await within(LONGEST_MS, isDone)) ?? true;
  };

  return {
    /** `beganEmpty`: the form showed nothing of a stored contact. */
    async save(draft: ContactDraft, { beganEmpty }: { beganEmpty: boolean }): Promise<boolean> {
      if (!parseFriendlyAddress(address)) return refuse(t('transfer.error.invalidAddress'));
      if (isIos) Keyboard.dismiss();
      const fault = faultOf(draft);
      if (fault) return refuse(t(`contacts.alert.${fault}`), t(`contacts.alert.${fault}Description`));
      return isKept(setContact(address, contactOf(draft, beganEmpty && asContact(address) !== null)));
    },

    async remove(): Promise<boolean> {
      if (!parseFriendlyAddress(address)) return refuse(t('transfer.error.invalidAddress'));
      return (await confirmAlert('contacts.delete')) && isKept(removeContact(address));
    },
  };
}

function refuse(title: string, message?: string): false {
  showAlert(title, message);
  return false;
}
