import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { useReadiness } from '../../card/data/readiness';

/** Whether the selected wallet is enrolled with the card service, whose assistant it is. False until that is known. */
export const useIsChatReady = (): boolean => useReadiness(useSelectedAccount()?.address).forRows;
