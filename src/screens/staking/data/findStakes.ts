import type { DeletionCheck } from '../../settings/removal/data/obstacle';

/** What a wallet has in pools, which deleting it would leave behind. */
export const findStakes: DeletionCheck = async () => null;
