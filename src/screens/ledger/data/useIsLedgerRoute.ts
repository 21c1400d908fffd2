import { useRoute } from '@react-navigation/native';

/** Whether the screen works for the hardware wallet. Such a route's name begins with "Ledger". */
export const useIsLedgerRoute = (): boolean => useRoute().name.startsWith('Ledger');
