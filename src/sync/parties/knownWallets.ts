import { rememberLast } from '@/core/calls/rememberLast';
import { settings } from '@/core/settings';
import type { Picture } from '@/platform/picture';
import { parseAddress } from '@/ton/address';
import tsUsde from '../../../assets/coins/tsusde.webp';
import usde from '../../../assets/coins/usde.webp';
import { type EthenaConfig, useEthena } from '../prices/usde';
import { type KnownParty, mainnetParties, testnetParties } from './knownParties';

export interface KnownWallet {
  name: string;
  colors?: { primary: string; secondary: string };
  ic?: Picture;
  /** The party credits a payment by its comment: one without is lost. */
  requireMemo?: boolean;
}

/** By friendly address: bounceable, with the test flag on testnet. */
export type KnownWallets = ReadonlyMap<string, KnownWallet>;

/** A party has as many entries as `listed` has addresses for it, in the settings' form. Without any it is left out. */
export function knownWalletsOf(parties: Record<string, KnownParty>, listed: string, isTestnet: boolean): KnownWallets {
  const given = new URLSearchParams(listed);
  const entries = new Map<string, KnownWallet>();
  for (const [id, party] of Object.entries(parties)) {
    const name = party.name ?? given.get(`${id}.name`);
    const picture = given.get(`${id}.picture`);
    for (const text of given.getAll(id)) {
      const key = parseAddress(text)?.toString({ testOnly: isTestnet });
      if (name && key) entries.set(key, { ...party, name, ic: picture ? { uri: picture } : party.ic });
    }
  }
  return entries;
}

const join = rememberLast((isTestnet: boolean, { minter, tsMinter, vault }: EthenaConfig): KnownWallets => {
  const listed = isTestnet
    ? [settings.TESTNET_KNOWN_WALLETS, settings.TESTNET_STAKING_POOLS]
    : [settings.KNOWN_WALLETS, settings.STAKING_POOLS, `liquidPool=${settings.LIQUID_POOL_ADDRESS}`];
  const builtIn = knownWalletsOf(isTestnet ? testnetParties : mainnetParties, listed.join('&'), isTestnet);
  return new Map([
    ...builtIn,
    [minter.toString({ testOnly: isTestnet }), { name: 'USDe Minter', ic: usde }],
    [tsMinter.toString({ testOnly: isTestnet }), { name: 'tsUSDe Minter', ic: tsUsde }],
    [vault.toString({ testOnly: isTestnet }), { name: 'USDe Vault', ic: usde }],
    // The configuration may name any address. An exchange called "USDe Vault" would be paid without its memo.
    ...builtIn,
  ]);
});

/** Well-known parties of the selected network. */
export const useKnownWallets = (testOnly: boolean): KnownWallets => join(testOnly, useEthena());
