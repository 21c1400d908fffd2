import { rememberLast } from '@/core/calls/rememberLast';
import { logos } from '@/core/money/logos';
import { settings } from '@/core/settings';
import type { Picture } from '@/platform/picture';
import { Address, parseAddress } from '@/ton/address';
import { type EthenaConfig, useEthena } from '../prices/usde';
import { nominatorPools } from './nominatorPools';

/** The page that describes each family of pools. */
export const StakingPoolLink = {
  Club: `${settings.WEBSITE_URL}/staking/pool/club`,
  Team: `${settings.WEBSITE_URL}/staking/pool/team`,
  Nominators: `${settings.WEBSITE_URL}/staking/pool/nominators`,
  Zadaduriz: `${settings.WEBSITE_URL}/staking/pool/zadaduriz`,
  Liquid: `${settings.WEBSITE_URL}/staking/liquid`,
  Usde: settings.ETHENA_URL,
} as const;

export const LIQUID_POOL_NAME = 'Veskar Liquid';
export const USDE_POOL_NAME = 'USDe Liquid';

interface KnownPool {
  name: string;
  requireSource: Picture;
  /** That of USDe may come from the app configuration, and be any text. */
  webLink: string;
  /** Open only to the wallets on a list. */
  restricted?: true;
}

/** By friendly address: bounceable, with the test flag on testnet. In the order in which screens list them. */
export type KnownPools = ReadonlyMap<string, KnownPool>;

/** The maker's liquid staking pool. */
export const getLiquidStakingAddress = (testOnly: boolean): Address =>
  Address.parse(testOnly ? settings.TESTNET_LIQUID_POOL_ADDRESS : settings.LIQUID_POOL_ADDRESS);

/** The pools that answer "get_member". One for which the settings have no address is left out. */
export const knownNominatorPools = rememberLast((testOnly: boolean): KnownPools => {
  const given = new URLSearchParams(testOnly ? settings.TESTNET_STAKING_POOLS : settings.STAKING_POOLS);
  const entries = Object.entries(nominatorPools).flatMap(([id, { family, ...pool }]) => {
    const key = parseAddress(given.get(id) ?? '')?.toString({ testOnly });
    return key ? [[key, { ...pool, webLink: StakingPoolLink[family] }] as const] : [];
  });
  return new Map(entries);
});

export const knownPoolsOf = rememberLast((testOnly: boolean, { tsMinter, webLink }: EthenaConfig): KnownPools => {
  const liquid = { name: LIQUID_POOL_NAME, requireSource: logos.Img_Liquid, webLink: StakingPoolLink.Liquid };
  const usde = { name: USDE_POOL_NAME, requireSource: logos.Img_Usde, webLink: webLink ?? StakingPoolLink.Usde };
  const builtIn = new Map([
    ...knownNominatorPools(testOnly),
    [getLiquidStakingAddress(testOnly).toString({ testOnly }), liquid],
  ]);
  // The configuration may name any address, and renames no pool.
  return new Map([...builtIn, [tsMinter.toString({ testOnly }), usde], ...builtIn]);
});

/** The nominator pools, then the liquid pool, then USDe under its share's master. */
export const useKnownPools = (testOnly: boolean): KnownPools => knownPoolsOf(testOnly, useEthena());
