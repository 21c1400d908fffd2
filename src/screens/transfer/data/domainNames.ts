import { backoff } from '@/core/calls/backoff';
import type { Network } from '@/core/network';
import { settings } from '@/core/settings';
import { tonClient } from '@/sync/chain/clients';
import { Address } from '@/ton/address';
import { validateDomain } from '@/ton/dns/domain';
import { DNS_CATEGORY_WALLET } from '@/ton/dns/records';
import { resolveDomain } from '@/ton/dns/resolveDomain';

/** The DNS zone that a text ends with, in any case. */
export const zoneOf = (text: string): string | undefined =>
  ['.ton', settings.MESSENGER_ZONE].find((zone) => zone !== '' && text.toLowerCase().endsWith(zone.toLowerCase()));

export function isValidName(text: string): boolean {
  const zone = zoneOf(text);
  return !!zone && validateDomain(text.slice(0, -zone.length).toLowerCase());
}

export interface NameLookup {
  rootDnsAddress: string;
  network: Network;
  signal: AbortSignal;
}

/** Null when the name leads to no wallet, and once `signal` aborts. A node that doesn't answer is asked again. */
export function walletOfName(name: string, { rootDnsAddress, network, signal }: NameLookup): Promise<Address | null> {
  const client = tonClient(network);
  const retry = <Value>(step: string, read: () => Promise<Value>) => backoff(step, read, { signal });
  const patient = {
    getNewestBlock: () => retry('dns-block', () => client.getNewestBlock()),
    runMethod: client.runMethod.bind(client),
  };
  return resolveDomain(patient, Address.parse(rootDnsAddress), name, DNS_CATEGORY_WALLET, { retry }).catch(() => null);
}
