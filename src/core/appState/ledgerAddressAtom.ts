import { atom } from 'jotai';

/** Address of the hardware-wallet account in use. Nothing else keeps it: the transport's `addr` is derived from it. */
export const ledgerAddressAtom = atom<string | null>(null);
