import { useAppState } from '@/core/appState/appStateAtom';
import { useWalletSettings } from '@/core/preferences/walletSettings';
import { t } from './t';

/** The selected account's name: the user's own, or "Wallet" and its number. */
export function useWalletName() {
  const { addresses, selected } = useAppState();
  const [{ name }] = useWalletSettings(addresses[selected]?.address);
  const walletName = name || `${t('common.wallet')} ${selected + 1}`;
  return { walletName, shortWalletName: shorten(walletName) };
}

function shorten(name: string): string {
  const characters = [...name];
  return characters.length > 9 ? `${characters.slice(0, 4).join('')}...${characters.slice(-4).join('')}` : name;
}
