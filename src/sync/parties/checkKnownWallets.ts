import type { Settings } from '@/core/settings';
import { parseAddress } from '@/ton/address';
import { type KnownParty, mainnetParties, testnetParties } from './knownParties';
import { nominatorPools } from './nominatorPools';

/**
 * For a build: raises the list of entries that the app would leave out. An exchange that is left out isn't known to need
 * a comment, and a payment to it may be lost.
 */
export function checkKnownWallets(settings: Settings): void {
  const lists = [
    ['KNOWN_WALLETS', mainnetParties],
    ['TESTNET_KNOWN_WALLETS', testnetParties],
    ['STAKING_POOLS', nominatorPools],
    ['TESTNET_STAKING_POOLS', nominatorPools],
  ] as const;
  const faults = lists.flatMap(([name, parties]) =>
    faultsOf(parties, settings[name]).map((fault) => `EXPO_PUBLIC_${name}: ${fault}`),
  );
  for (const name of ['LIQUID_POOL_ADDRESS', 'TESTNET_LIQUID_POOL_ADDRESS'] as const) {
    if (!parseAddress(settings[name])) faults.push(`EXPO_PUBLIC_${name} is no address`);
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
