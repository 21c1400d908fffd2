import { showSystemSheet } from './browserDevice/systemSheet';
import { openDeviceStore } from './keyValueStore';
import type { PaymentCard, WalletPay } from './walletPay.types';

/** By their last digits. They belong to the phone, so no reset of the app touches them. */
const cards = openDeviceStore('phoneWallet');

const askToAdd = ({ holder, digits }: PaymentCard) =>
  new Promise<boolean>((resolve) => {
    const answer = (isAdded: boolean) => () => {
      removeSheet();
      resolve(isAdded);
    };
    const removeSheet = showSystemSheet({
      title: 'Phone wallet',
      notes: [`${holder}, •••• ${digits}`],
      buttons: [
        { text: 'Add', isMain: true, onPress: answer(true) },
        { text: 'Cancel', onPress: answer(false) },
      ],
      onDismiss: answer(false),
    });
  });

/** Goes the way of Android, which keeps nothing in a keychain. */
export const walletPay: WalletPay = {
  isAvailable: async () => true,
  hasCard: async (digits) => cards.getBoolean(digits) === true,
  async addCard(card, issuer) {
    await issuer.forGoogle({ deviceId: 'browser', walletAccountId: 'browser' });
    const isAdded = await askToAdd(card);
    if (isAdded) cards.set(card.digits, true);
    return isAdded;
  },
  readItem: async () => null,
  writeItem: async () => {},
};
