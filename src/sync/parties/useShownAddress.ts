import { useNetwork } from '@/core/network';
import { useBounceableWalletFormat } from '@/core/preferences/addressFormats';
import type { Address } from '@/ton/address';
import { useContractInfo } from './contractInfo';
import { useKnownWallets } from './knownWallets';

/**
 * Somebody else's address as it is shown, copied and paid. Only what is known to be a plain wallet takes the form that
 * the user chose: a payment to anything else has to bounce. Empty without an address.
 */
export function useShownAddress(address: Address | undefined): string {
  const { isTestnet: testOnly } = useNetwork();
  const [prefersBounceable] = useBounceableWalletFormat();
  const knownWallets = useKnownWallets(testOnly);
  const isWallet = useContractInfo(address)?.kind === 'wallet';
  if (!address) return '';
  const bounceable = prefersBounceable || !isWallet || knownWallets.has(address.toString({ testOnly }));
  return address.toString({ testOnly, bounceable });
}
