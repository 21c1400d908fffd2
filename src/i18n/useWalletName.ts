import { useAtomValue } from 'jotai';
import { useAppState } from '@/core/appState/appStateAtom';
import { ledgerNumbersAtom } from '@/core/appState/ledgerWallets';
import { walletNumbersAtom } from '@/core/appState/walletNumbers';
import { useWalletSettings } from '@/core/preferences/walletSettings';
import type { Address } from '@/ton/address';
import { t } from './t';

/**
 * Gives the name that a wallet of this device, or an account of a hardware wallet, has until the user chooses one. For any
 * other address it is empty.
 */
export function useDefaultWalletName() {
  const wallets = useAtomValue(walletNumbersAtom);
  const ledgers = useAtomValue(ledgerNumbersAtom);
  return (address: Address | null | undefined): string => {
    const key = address?.toRawString() ?? '';
    if (wallets.has(key)) return `${t('common.wallet')} ${wallets.get(key)}`;
    return ledgers.has(key) ? `${t('hardwareWallet.ledger')} ${ledgers.get(key)}` : '';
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
