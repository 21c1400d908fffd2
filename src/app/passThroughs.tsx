import type { ReactNode } from 'react';
import type { TransferParams } from '@/navigation/params/transfer';

// Each keeps the place of something that is still to come: a provider in the stack, or what home asks of a feature.

const passThrough = ({ children }: { children: ReactNode }) => <>{children}</>;

export const WebViewPreloaderProvider = passThrough;
export const LedgerTransportProvider = passThrough;
export const TransactionsUtilsProvider = passThrough;

/** Requests of connected apps that wait for the selected account. */
export const useConnectPendingRequests = (): readonly TransferParams[] => [];

/** Whether the card service's assistant has something to talk about with the selected account. */
export const useIsChatReady = (): boolean => false;
