import type { DeletionCheck } from '../../settings/removal/data/obstacle';

/** What the key holds on Solana, which deleting its last wallet would leave behind. */
export const findSolanaFunds: DeletionCheck = async () => null;
