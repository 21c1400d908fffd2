/*
 * Looks up the wallet behind a typed name and dispatches its address to the input, or alerts the
 * user. Each name gets a lookup of its own, aborted when the name changes or the screen goes.
 * `answered` remembers the name whose lookup has ended, and the busy flag is derived from it.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { useNetwork } from '@/core/network';
import { useBounceableWalletFormat } from '@/core/preferences/addressFormats';
import { t } from '@/i18n/t';
import { useConfig } from '@/sync/chain/chainConfig';
import { showAlert } from '@/ui/feedback/showAlert';
import { isValidName, type NameLookup, walletOfName } from '../../data/domainNames';
import { resolveBounceableTag } from '../../data/resolveBounceableTag';
import type { InputAction } from './addressInput';

/** The wallet of a name, in the form to send to. */
async function resolveTarget(domain: string, lookup: NameLookup, bounceableFormat: boolean) {
  const address = await walletOfName(domain, lookup);
  if (!address) return null;
  const testOnly = lookup.network.isTestnet;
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
  const [answered, setAnswered] = useState<string | null>(null);

  const onResolveDomain = useEffectEvent(async (text: string, rootDnsAddress: string, signal: AbortSignal) => {
    const domain = text.toLowerCase();
    if (!isValidName(text)) return showAlert(t('transfer.error.invalidDomainString'));
    const target = await resolveTarget(domain, { rootDnsAddress, network, signal }, bounceableFormat);
    // The wait may outlast the name, and a late address must not replace what has been typed
    // since.
    if (signal.aborted) return;
    // Kept as typed and not in lower case, for it is compared with `name` below.
    setAnswered(text);
    if (target) dispatch({ type: 'domain-target', domain, target });
    else showAlert(t('transfer.error.invalidDomain'));
  });

  useEffect(() => {
    if (!name || !rootDnsAddress) return;
    const lookup = new AbortController();
    onResolveDomain(name, rootDnsAddress, lookup.signal);
    return () => {
      lookup.abort();
      // Lets the same name count as unanswered when it is typed again later.
      setAnswered(null);
    };
  }, [name, rootDnsAddress]);

  // Also true while the DNS root is still unknown. An invalid name doesn't count as busy, as it
  // ends in an alert without setting `answered`.
  return name !== null && name !== answered && isValidName(name);
}
