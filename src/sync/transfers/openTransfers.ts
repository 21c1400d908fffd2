import { after } from '@/core/calls/after';
import { realClock } from '@/core/calls/backoff';
import { sharedStoragePersistence } from '@/core/stores/storage';
import { chainNow } from '../blocks/chainClock';
import { newestBlock } from '../blocks/newestBlock';
import { expectTransaction } from '../chain/accountLite';
import { tonClient } from '../chain/clients';
import { rememberPaid } from '../parties/paidAddresses';
import { createOpenTransfers } from './createOpenTransfers';
import { fetchGaslessSend } from './gaslessRelay';

/** By then the wallet has been read again, as its block asks for. */
const READ_MS = 5000;

/**
 * Everybody pays through this, never through `sendMessage`: `prepareSigning`, sign, `post`. It outlasts screens, reboots,
 * switches of wallet or network, and the process.
 */
export const openTransfers = createOpenTransfers({
  store: sharedStoragePersistence,
  clock: { ...realClock, now: chainNow },
  client: tonClient,
  newestBlock,
  sendToRelay: fetchGaslessSend,
  rememberPaid,
  onSent: (...transaction) => void after(READ_MS, () => expectTransaction(...transaction)),
});
