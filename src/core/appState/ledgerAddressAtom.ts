import { atom } from 'jotai';

/**
 * Address of the hardware-wallet account in use; null while a software wallet is. Nothing else keeps it: the transport's
 * `addr` is derived from it.
 */
export const ledgerAddressAtom = atom<string | null>(null);
