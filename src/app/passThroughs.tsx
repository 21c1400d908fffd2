import type { ReactNode } from 'react';

// Each keeps the place of something that is still to come: a provider in the stack, or what home asks of a feature.

const passThrough = ({ children }: { children: ReactNode }) => <>{children}</>;

export const TransactionsUtilsProvider = passThrough;
