import type { DeletionCheck } from '../../settings/removal/data/obstacle';

/** What a wallet has at the card service, which deleting it would leave behind. */
export const findCardFunds: DeletionCheck = async () => null;
