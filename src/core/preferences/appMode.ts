import { useAtom } from 'jotai';
import { z } from 'zod';
import { Address } from '@/ton/address';
import { useAccountOfKind } from '../appState/useScreenAccount';
import { useNetwork } from '../network';
import { tolerantRecord } from '../service/schemas';
import { persistedAtom } from '../stores/persistedAtom';
import { sharedStoragePersistence } from '../stores/storage';

export const AppMode = { Wallet: 'wallet', Cards: 'cards' } as const;
export type AppMode = (typeof AppMode)[keyof typeof AppMode];

/** Home mode of each wallet, by friendly address. Absent means wallet mode; any text but "wallet" means cards. */
export const walletsAppModesAtom = persistedAtom(
  sharedStoragePersistence,
  'walletsAppModes',
  tolerantRecord(z.string()),
  {},
);

/** Whether home shows the chain wallet of an address, not its cards, and how to change that. */
export function useAppMode(
  address: Address | string | null | undefined,
  { isLedger }: { isLedger?: boolean } = {},
): [isWallet: boolean, setAppMode: (isWallet: boolean) => void] {
  const [modes, setModes] = useAtom(walletsAppModesAtom);
  const hardware = useAccountOfKind(true);
  const { isTestnet: testOnly } = useNetwork();

  const shown = isLedger ? hardware?.address : address;
  const key = Address.isAddress(shown) ? shown.toString({ testOnly }) : shown;
  if (!key) return [true, () => {}];

  const mode = Object.hasOwn(modes, key) ? modes[key] : '';
  const setAppMode = (isWallet: boolean) =>
    setModes((latest) => ({ ...latest, [key]: isWallet ? AppMode.Wallet : AppMode.Cards }));
  return [!mode || mode === AppMode.Wallet, setAppMode];
}
