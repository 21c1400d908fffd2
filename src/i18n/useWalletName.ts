import { useAtomValue } from 'jotai';
import { useAppState } from '@/core/appState/appStateAtom';
import { ledgerNumbersAtom } from '@/core/appState/ledgerWallets';
import { walletNumbersAtom } from '@/core/appState/walletNumbers';
import { useWalletSettings } from '@/core/preferences/walletSettings';
import type { Address } from '@/ton/address';
import { t } from './t';

/** Gives the name that a wallet of this device has until the user chooses one. For any other address it is empty. */
export function useDefaultWalletName() {
  const numbers = useAtomValue(walletNumbersAtom);
  return (address: Address | null | undefined): string => {
    const number = address && numbers.get(address.toRawString());
    return number ? `${t('common.wallet')} ${number}` : '';
  };
}

/** The same for the accounts of hardware wallets, by their stored address. */
export function useDefaultLedgerName() {
  const numbers = useAtomValue(ledgerNumbersAtom);
  return (address: string | undefined): string => {
    const number = address && numbers[address];
    return number ? `${t('hardwareWallet.ledger')} ${number}` : t('hardwareWallet.ledger');
  };
}

/** The selected wallet's name. */
export function useWalletName() {
  const { addresses, selected } = useAppState();
  const address = addresses[selected]?.address;
  const [{ name }] = useWalletSettings(address);
  const defaultNameOf = useDefaultWalletName();
  const walletName = name || defaultNameOf(address);
  return { walletName, shortWalletName: shorten(walletName) };
}

function shorten(name: string): string {
  const characters = [...name];
  return characters.length > 9 ? `${characters.slice(0, 4).join('')}...${characters.slice(-4).join('')}` : name;
}
