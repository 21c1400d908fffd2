import { useFamiliarAddresses } from '../parties/useFamiliarAddresses';
import { impostorsOf } from './mimics';

/** Gives what tells whether an address, on TON in the network's friendly form, passes for one that the user knows. */
export const useIsImpostor = (): ((key: string) => boolean) => impostorsOf(useFamiliarAddresses());
