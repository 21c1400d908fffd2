import type { ReactNode } from 'react';

// Each keeps a provider's place in the stack until the provider exists.
const passThrough = ({ children }: { children: ReactNode }) => <>{children}</>;

export const PriceLoader = passThrough;
export const AddressBookLoader = passThrough;
export const WebViewPreloaderProvider = passThrough;
export const LedgerTransportProvider = passThrough;
export const AppBlurContextProvider = passThrough;
export const TransactionsUtilsProvider = passThrough;
