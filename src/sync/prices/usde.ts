import { queryOptions, useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { rememberLast } from '@/core/calls/rememberLast';
import { type Network, networkName, useNetwork } from '@/core/network';
import { getFromService } from '@/core/service/serviceApi';
import { Address, parseAddress } from '@/ton/address';
import { queries } from '../cache/queries';
import { useAppConfig } from '../config/appConfig';

/** Where USDe staking takes place. */
export interface EthenaConfig {
  /** The master of USDe. */
  minter: Address;
  /** The master of tsUSDe, the share that a stake gives. */
  tsMinter: Address;
  /** Takes the deposits. */
  vault: Address;
  webLink?: string;
}

const mainnet = {
  minter: Address.parse('EQAIb6KmdfdDR7CN1GBqVJuP25iCnLKCvBlJ07Evuu2dzP5f'),
  tsMinter: Address.parse('EQDQ5UUyPHrLcQJlPAczd_fjxn8SLrlNQwolBznxCdSlfQwr'),
  vault: Address.parse('EQChGuD1u0e7KUWHH5FaYh_ygcLXhsdG2nSHPXHW8qqnpZXW'),
};
const testnet = {
  minter: Address.parse('kQCoEng-qFC7XAZBb6oFItzGKjfNg9NbxPwuxbjgH1i_9GKf'),
  tsMinter: Address.parse('kQCjxs2R30ph_enlOOcro5eJIAxSQzYfCXK-2eANSVLV_Ca_'),
  vault: Address.parse('kQArivk-3cRZ8Do2iIUbsbcx4Esq91lTljFA9njR2K1LCRZ_'),
};

/** The app configuration may replace each address alone. What is no address is passed over. */
export const ethenaConfig = rememberLast((isTestnet: boolean, resources: Record<string, string> = {}): EthenaConfig => {
  const builtIn = isTestnet ? testnet : mainnet;
  const addressOr = (standard: Address, key: string) => parseAddress(resources[key] ?? '') ?? standard;
  return {
    minter: addressOr(builtIn.minter, 'staking.ethena.usdeMinter'),
    tsMinter: addressOr(builtIn.tsMinter, 'staking.ethena.tsUSDeMinter'),
    vault: addressOr(builtIn.vault, 'staking.ethena.usdeVault'),
    webLink: resources['staking.ethena.webLink'],
  };
});

/** On the selected network. */
export const useEthena = (): EthenaConfig => ethenaConfig(useNetwork().isTestnet, useAppConfig().resources);

/** Whether the app offers to stake USDe at all. */
export const useIsUSDeOffered = (): boolean => useAppConfig().features?.ethena === true;

const apySchema = z.object({
  /** Percent a year. */
  apy: z.union([z.number(), z.string().transform(Number.parseFloat).pipe(z.number())]),
});
export type USDeApy = z.infer<typeof apySchema>;

export const fetchUSDeApy = (isTestnet: boolean): Promise<USDeApy> =>
  getFromService(`/usde/${networkName({ isTestnet })}/apy`, apySchema, { invalid: 'Invalid apy' });

const HALF_AN_HOUR = 1_800_000;

export const usdeApyQuery = (network: Network) =>
  queryOptions({
    queryKey: queries.usdeApy(networkName(network)),
    queryFn: () => fetchUSDeApy(network.isTestnet),
    staleTime: HALF_AN_HOUR,
    refetchInterval: HALF_AN_HOUR,
    refetchOnMount: true,
  });

/** What staked USDe earns at present, on the selected network. */
export const useUSDeStakingApy = (): USDeApy | undefined => useQuery(usdeApyQuery(useNetwork())).data;
