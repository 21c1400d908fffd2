import { useEffect, useEffectEvent, useState } from 'react';
import { backoff } from '@/core/calls/backoff';
import { type Network, useNetwork } from '@/core/network';
import { useBounceableWalletFormat } from '@/core/preferences/addressFormats';
import { t } from '@/i18n/t';
import { useConfig } from '@/sync/chain/chainConfig';
import { tonClient } from '@/sync/chain/clients';
import { Address } from '@/ton/address';
import { validateDomain } from '@/ton/dns/domain';
import { DNS_CATEGORY_WALLET } from '@/ton/dns/records';
import { resolveDomain } from '@/ton/dns/resolveDomain';
import { showAlert } from '@/ui/feedback/showAlert';
import { resolveBounceableTag } from '../../data/resolveBounceableTag';
import { type InputAction, zoneOf } from './addressInput';

interface Lookup {
  rootDnsAddress: string;
  network: Network;
  bounceableFormat: boolean;
  signal: AbortSignal;
}

/** The wallet of a name, in the form to send to. */
async function resolveTarget(domain: string, { rootDnsAddress, network, bounceableFormat, signal }: Lookup) {
  const address = await resolveDomain(tonClient(network), Address.parse(rootDnsAddress), domain, DNS_CATEGORY_WALLET, {
    retry: (name, step) => backoff(name, step, { signal }),
  });
  if (!address) return null;
  const testOnly = network.isTestnet;
  return address.toString({
    testOnly,
    bounceable: await resolveBounceableTag(address, { testOnly, bounceableFormat }),
  });
}

/** Looks up a typed name, zone included, and tells the field or the user what came of it. True while it does. */
export function useDomainResolution(name: string | null, dispatch: (action: InputAction) => void): boolean {
  const network = useNetwork();
  const rootDnsAddress = useConfig()?.rootDnsAddress;
  const [bounceableFormat] = useBounceableWalletFormat();
  const [isResolving, setResolving] = useState(false);

  const onResolveDomain = useEffectEvent(async (text: string, rootDnsAddress: string, signal: AbortSignal) => {
    const domain = text.toLowerCase();
    if (!validateDomain(domain.slice(0, -zoneOf(text)!.length))) {
      return showAlert(t('transfer.error.invalidDomainString'));
    }
    setResolving(true);
    const target = await resolveTarget(domain, { rootDnsAddress, network, bounceableFormat, signal }).catch(() => null);
    if (signal.aborted) return;
    setResolving(false);
    if (target) dispatch({ type: 'domain-target', domain, target });
    else showAlert(t('transfer.error.invalidDomain'));
  });

  useEffect(() => {
    if (!name || !rootDnsAddress) return;
    const lookup = new AbortController();
    onResolveDomain(name, rootDnsAddress, lookup.signal);
    return () => {
      lookup.abort();
      setResolving(false);
    };
  }, [name, rootDnsAddress]);

  return isResolving;
}
