/*
 * Joins the phone's payment wallet to the card's issuer. To add a card, the library supplies what
 * identifies the phone or its challenge, the issuer answers with encrypted card data, and the
 * library passes that to the system. The keychain items at the end don't need the wallet library,
 * and work in builds without it.
 */
import type * as Library from '@expensify/react-native-wallet';
import { AFTER_FIRST_UNLOCK_THIS_DEVICE_ONLY, deleteItemAsync, getItemAsync, setItemAsync } from 'expo-secure-store';
import { TurboModuleRegistry } from 'react-native';
import { isIos } from './os';
import type { WalletPay } from './walletPay.types';

/** Not before its first use: on iOS the import throws where the module isn't linked. */
function load(): typeof Library | undefined {
  // `get` gives null for a module that isn't linked, where `getEnforcing` would throw.
  const isBuiltIn = !!process.env.EXPO_PUBLIC_WALLET_PAY && !!TurboModuleRegistry.get('RNWallet');
  return isBuiltIn ? require('@expensify/react-native-wallet') : undefined;
}

async function hasCard(digits: string): Promise<boolean> {
  const status = await load()?.getCardStatusBySuffix(digits);
  // No library means no status, and so false. Any status but these two counts as having the card.
  return !!status && status !== 'not found' && status !== 'deactivated';
}

/**
 * Items can be read while the phone is locked, once it has been unlocked after a start, and they
 * don't move to another device.
 */
const keychain = { keychainAccessible: AFTER_FIRST_UNLOCK_THIS_DEVICE_ONLY };

export const walletPay: WalletPay = {
  isAvailable: async () => (await load()?.checkWalletAvailability()) ?? false,
  hasCard,

  async addCard({ holder, digits, description }, issuer) {
    const library = load();
    if (!library) return false;
    const card = { cardHolderName: holder, lastDigits: digits };
    if (!isIos) {
      // The issuer encrypts for this very device and wallet, so both ids have to be known first.
      const { deviceID, walletAccountID } = await library.getSecureWalletInfo();
      const encrypted = await issuer.forGoogle({ deviceId: deviceID, walletAccountId: walletAccountID });
      return (await library.addCardToGoogleWallet({ ...encrypted, ...card })) === 'success';
    }
    // The network is fetched before the window opens. The challenge comes only later, through the
    // callback, so the issuer is asked a second time while the library waits.
    const outcome = await library.addCardToAppleWallet(
      { ...card, network: await issuer.networkForApple(), cardDescription: description },
      (nonce, nonceSignature, certificates) => issuer.forApple({ nonce, nonceSignature, certificates }),
    );
    // The library says "success" after a cancel too.
    return outcome === 'success' && hasCard(digits);
  },

  readItem: (name) => getItemAsync(name, keychain),
  writeItem: (name, text) => (text === null ? deleteItemAsync(name, keychain) : setItemAsync(name, text, keychain)),
};
