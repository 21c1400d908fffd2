import { useState } from 'react';
import { useKeysAuth } from '@/security/keys/KeysAuthProvider';
import type { KeysAuth } from '@/security/keys/keysAuth';

/** Asks for keys as `useKeysAuth` does, and tells whether the user has given them: from then on they wait for the chain. */
export function useSigningKeys() {
  const keysAuth = useKeysAuth();
  const [isSigning, setSigning] = useState(false);
  const authenticate: KeysAuth['authenticate'] = async (params) => {
    setSigning(false);
    const keys = await keysAuth.authenticate(params);
    setSigning(true);
    return keys;
  };
  return { authenticate, isSigning };
}
