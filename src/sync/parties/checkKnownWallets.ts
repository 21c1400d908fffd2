import type { Settings } from '@/core/settings';
import { parseAddress } from '@/ton/address';
import { type KnownParty, mainnetParties, testnetParties } from './knownParties';

/**
 * For a build: raises the list of entries that the app would leave out. An exchange that is left out isn't known to need
 * a comment, and a payment to it may be lost.
 */
export function checkKnownWallets({ KNOWN_WALLETS, TESTNET_KNOWN_WALLETS, LIQUID_POOL_ADDRESS }: Settings): void {
  const faults = [
    ...faultsOf(mainnetParties, KNOWN_WALLETS).map((fault) => `EXPO_PUBLIC_KNOWN_WALLETS: ${fault}`),
    ...faultsOf(testnetParties, TESTNET_KNOWN_WALLETS).map((fault) => `EXPO_PUBLIC_TESTNET_KNOWN_WALLETS: ${fault}`),
  ];
  if (LIQUID_POOL_ADDRESS && !parseAddress(LIQUID_POOL_ADDRESS)) {
    faults.push('EXPO_PUBLIC_LIQUID_POOL_ADDRESS is no address');
  }
  if (faults.length > 0) throw new Error(`This build can't start:\n${faults.join('\n')}`);
}

function faultsOf(parties: Record<string, KnownParty>, listed: string): string[] {
  const given = new URLSearchParams(listed);
  return [...given].flatMap(([key, value]) => {
    const id = key.replace(/\.(name|picture)$/, '');
    if (!Object.hasOwn(parties, id)) return `"${key}" names no party`;
    if (key !== id) return [];
    if (!parseAddress(value)) return `"${key}=${value}" is no address`;
    return parties[id]?.name || given.get(`${id}.name`) ? [] : `"${id}.name" is missing`;
  });
}
