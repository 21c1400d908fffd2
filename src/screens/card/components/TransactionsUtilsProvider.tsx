import { useAtomValue } from 'jotai';
import { createContext, type ReactNode, use } from 'react';
import { accountInUseAtom } from '@/core/appState/useScreenAccount';
import { useNuvelaAccounts } from '@/sync/card/useNuvelaAccounts';

interface TransactionsUtils {
  /** Whether this very text is the address of one of the current wallet's accounts at the card service. */
  checkIsNuvelaTarget(address: string): boolean;
}

const Context = createContext<TransactionsUtils | null>(null);

/** Also keeps the accounts of the wallet in use polled, of either kind, whatever is on the screen. */
export function TransactionsUtilsProvider({ children }: { children: ReactNode }) {
  const accounts = useNuvelaAccounts(useAtomValue(accountInUseAtom)?.addressString)?.accounts;
  const checkIsNuvelaTarget = (text: string) => !!accounts?.some(({ address }) => address === text);
  return <Context value={{ checkIsNuvelaTarget }}>{children}</Context>;
}

export function useTransactionsUtilsContext(): TransactionsUtils {
  const utils = use(Context);
  if (!utils) throw new Error('useTransactionsUtilsContext must be used within TransactionsUtilsProvider');
  return utils;
}
