import { persistedAtom } from '../stores/persistedAtom';
import { storage } from '../stores/storage';

/**
 * Friendly address of the hardware-wallet account in use; null while a software wallet is. Nothing else keeps it: the
 * transport's `addr` is derived from it.
 */
export const ledgerAddressAtom = persistedAtom(storage, 'app_ledger_selected', 'text');
