import { useAtom } from 'jotai';
import { z } from 'zod';
import { useAccountOfKind } from '@/core/appState/useScreenAccount';
import { tolerantRecord } from '@/core/service/schemas';
import { persistedAtom } from '@/core/stores/persistedAtom';
import { sharedStoragePersistence } from '@/core/stores/storage';

type HiddenJettons = Readonly<Record<string, boolean>>;

/**
 * Hidden tokens by hardware-wallet account, then by jetton master. They stay on the phone: a synced value is sealed with
 * a software wallet's key.
 */
export const ledgerHiddenJettonsAtom = persistedAtom(
  sharedStoragePersistence,
  'ledgerHiddenJettonsKey',
  tolerantRecord(tolerantRecord(z.boolean())),
  {},
);

const none: HiddenJettons = {};

/** The hidden tokens of the hardware-wallet account in use, and how to hide or show one. */
export function useLedgerHiddenJettons(): [hidden: HiddenJettons, mark: (jetton: string, isHidden: boolean) => void] {
  const [all, setAll] = useAtom(ledgerHiddenJettonsAtom);
  const key = useAccountOfKind(true)?.addressString;

  const markLedgerJettonDisabled = (jetton: string, isHidden: boolean) => {
    if (key) setAll((latest) => ({ ...latest, [key]: { ...latest[key], [jetton]: isHidden } }));
  };
  return [key ? (all[key] ?? none) : none, markLedgerJettonDisabled];
}
