import { useRoute } from '@react-navigation/native';

/** Whether the screen works for the hardware wallet. Such a route's name begins with "Ledger", but for one. */
export function useIsLedgerRoute(): boolean {
  const { name } = useRoute();
  return name.startsWith('Ledger') || name === 'StakingPoolSelectorLedger';
}
