import { useNetwork } from '@/core/network';
import { noteUnsent, useCloudValue } from '@/sync/shared/useCloudValue';
import type { Address } from '@/ton/address';
import { useLedgerHiddenJettons } from './ledgerHiddenJettons';

interface HiddenJettonsDocument {
  /** By master, in the network's friendly form. */
  disabled: Record<string, { reason: 'disabled' }>;
}

const initialise = (document: HiddenJettonsDocument) => {
  document.disabled = {};
};

const useHiddenJettonsDocument = () => useCloudValue('jettons-disabled', initialise);

/**
 * Tells which jettons the user has hidden, by the master's address text: for a software wallet on all its devices, for a
 * hardware wallet's account on this one.
 */
export function useIsJettonHidden(isLedger?: boolean): (master: string) => boolean {
  const [{ disabled }] = useHiddenJettonsDocument();
  const [ofLedger] = useLedgerHiddenJettons();
  return (master) => (isLedger ? ofLedger[master] === true : Object.hasOwn(disabled, master));
}

/** Hides a jetton by its master; a text is taken as it stands. Ends when the other devices can know. */
export function useMarkJettonDisabled(): (master: Address | string) => Promise<void> {
  const { isTestnet } = useNetwork();
  const [, update] = useHiddenJettonsDocument();
  return (master) => {
    const key = typeof master === 'string' ? master : master.toString({ testOnly: isTestnet });
    return update(({ disabled }) => {
      disabled[key] = { reason: 'disabled' };
    }).catch(noteUnsent);
  };
}

/** Shows a hidden jetton again. */
export function useMarkJettonActive(): (master: Address) => Promise<void> {
  const { isTestnet } = useNetwork();
  const [, update] = useHiddenJettonsDocument();
  return (master) =>
    update(({ disabled }) => {
      delete disabled[master.toString({ testOnly: isTestnet })];
    }).catch(noteUnsent);
}
