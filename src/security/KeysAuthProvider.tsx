import { createContext, type ReactNode, use } from 'react';
import type { KeysAuth } from './keysAuth';

export const AuthWalletKeysContext = createContext<KeysAuth | null>(null);

/** Hands out the keys of a wallet once its owner has shown who they are. */
export function useKeysAuth(): KeysAuth {
  const auth = use(AuthWalletKeysContext);
  if (!auth) throw new Error('useKeysAuth must be used within a AuthWalletKeysContextProvider');
  return auth;
}

const notYet: KeysAuth = {
  authenticate: () => Promise.reject(new Error('Failed to load keys')),
  authenticateWithPasscode: () => Promise.reject(new Error('Failed to load keys')),
};

/** Stands around every screen: each has its own request and its own overlay. */
export function AuthWalletKeysContextProvider({ children }: { children: ReactNode }) {
  return <AuthWalletKeysContext value={notYet}>{children}</AuthWalletKeysContext>;
}
