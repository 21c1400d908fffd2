import { realClock } from '@/core/calls/backoff';
import { sharedStoragePersistence } from '@/core/stores/storage';
import { chainNow } from '../blocks/chainClock';
import { newestBlock } from '../blocks/newestBlock';
import { tonClient } from '../chain/clients';
import { rememberPaid } from '../parties/paidAddresses';
import { createOpenTransfers } from './createOpenTransfers';
import { fetchGaslessSend } from './gaslessRelay';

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
});
