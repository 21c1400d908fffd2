import { realClock } from '@/core/calls/backoff';
import { sharedStoragePersistence } from '@/core/stores/storage';
import { chainNow } from '@/sync/blocks/chainClock';
import { newestBlock } from '@/sync/blocks/newestBlock';
import { rememberPaid } from '@/sync/parties/paidAddresses';
import { solanaClients } from '@/sync/solana/solanaClients';
import { createOpenSolanaTransfers } from './createOpenSolanaTransfers';

/** Every payment on Solana goes through this. It outlasts screens, reboots, switches of wallet or network, and the process. */
export const openSolanaTransfers = createOpenSolanaTransfers({
  store: sharedStoragePersistence,
  clock: { ...realClock, now: chainNow },
  newestBlock,
  clients: solanaClients,
  rememberPaid,
});
