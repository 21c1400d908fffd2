import { useMemo, useState } from 'react';
import type { EdgeInsets } from 'react-native-safe-area-context';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { useNetwork } from '@/core/network';
import { useBounceableWalletFormat } from '@/core/preferences/addressFormats';
import { useDomainKey } from '../data/domainKeys';
import { injectSourceFromDomain } from './injectSourceFromDomain';

/** For the wallet of the first drawing; empty until the domain has a key. It stays the same, since a new one reloads the page. */
export function useInjectSourceFromDomain(domain: string, insets: EdgeInsets): string {
  const [account] = useState(useSelectedAccount());
  const [safeArea] = useState(insets);
  const { isTestnet } = useNetwork();
  const [bounceable] = useBounceableWalletFormat();
  const hasKey = useDomainKey(domain, account?.address) !== undefined;
  return useMemo(
    () => (account && hasKey ? injectSourceFromDomain(domain, { account, isTestnet, bounceable, safeArea }) : ''),
    [domain, hasKey, account, isTestnet, bounceable, safeArea],
  );
}
