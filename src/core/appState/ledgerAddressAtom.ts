import { atom } from 'jotai';

/** Address of the hardware-wallet account in use. Whoever talks to the device keeps it. */
export const ledgerAddressAtom = atom<string | null>(null);
