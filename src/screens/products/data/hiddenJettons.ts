import { useNetwork } from '@/core/network';
import { noteUnsent, useCloudValue } from '@/core/synced/useCloudValue';
import type { Address } from '@/ton/address';

interface HiddenJettonsDocument {
  /** By master, in the network's friendly form. */
  disabled: Record<string, { reason: 'disabled' }>;
}

const initialise = (document: HiddenJettonsDocument) => {
  document.disabled = {};
};

const useHiddenJettonsDocument = () => useCloudValue('jettons-disabled', initialise);

/** Tells which jettons the user has hidden, on all devices, by the master's address text. */
export function useIsJettonHidden(): (master: string) => boolean {
  const [{ disabled }] = useHiddenJettonsDocument();
  return (master) => Object.hasOwn(disabled, master);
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
