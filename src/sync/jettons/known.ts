import { queryOptions, useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { rememberLast } from '@/core/calls/rememberLast';
import { type Network, networkName, useNetwork } from '@/core/network';
import { readAnswer } from '@/core/service/schemas';
import { settings } from '@/core/settings';
import { sendRequest } from '@/ton/client/http';
import type { JettonSpending } from '@/ton/contracts/jettonTransfer';
import { addressKey } from '../cache/addressKey';
import { queries } from '../cache/queries';
import { queryClient } from '../cache/queryClient';
import { cachedAppConfig, useAppConfig } from '../config/appConfig';
import { getLiquidStakingAddress } from '../parties/knownPools';
import { type EthenaConfig, ethenaConfig, useEthena } from '../prices/usde';
import { builtInMasters, builtInTickers, type SavingsMasters, savingsMasters, specialJetton } from './builtIn';
import { bearsTicker, lookOf, passesFor } from './lookAlikes';

const listsSchema = z.object({ tickers: z.array(z.string()), masters: z.record(z.string(), z.object({})) });
const documentSchema = z.object({ testnet: listsSchema, mainnet: listsSchema });
export type KnownJettonsDocument = z.infer<typeof documentSchema>;

/** All addresses are in the network's friendly form. */
export interface KnownJettons {
  /** As `lookOf` gives them. */
  tickers: ReadonlySet<string>;
  masters: ReadonlySet<string>;
  /** The master of the dollar jetton that has a row of its own. */
  specialJetton: string;
}

/** What the maker adds to the built-in lists. */
export async function fetchKnownJettons(): Promise<KnownJettonsDocument> {
  const { body } = await sendRequest(
    { url: settings.KNOWN_JETTONS_URL, method: 'GET', headers: {} },
    { timeout: 5000 },
  );
  return readAnswer(documentSchema, body, 'Invalid list of jettons');
}

export const knownJettonsQuery = queryOptions({
  queryKey: queries.jettons.known(),
  queryFn: fetchKnownJettons,
  staleTime: 300_000,
  refetchOnMount: true,
  refetchOnWindowFocus: true,
});

const join = rememberLast(
  (
    document: KnownJettonsDocument | undefined,
    { minter, tsMinter }: EthenaConfig,
    isTestnet: boolean,
  ): KnownJettons => {
    const name = networkName({ isTestnet });
    const { tickers = [], masters = {} } = document?.[name] ?? {};
    const ofUsde = [minter, tsMinter].map((address) => address.toString({ testOnly: isTestnet }));
    return {
      tickers: new Set([...builtInTickers, ...tickers].map(lookOf).filter(Boolean)),
      masters: new Set([...builtInMasters[name], ...savingsMasters[name].keys(), ...ofUsde, ...Object.keys(masters)]),
      specialJetton: specialJetton[name],
    };
  },
);

export function useKnownJettons(isTestnet: boolean): KnownJettons {
  const { data } = useQuery(knownJettonsQuery);
  return join(data, ethenaConfig(isTestnet, useAppConfig().resources), isTestnet);
}

/** The same for code outside screens, from what is known already: it asks no server. */
export const getKnownJettons = (
  isTestnet: boolean,
  document: KnownJettonsDocument | undefined = queryClient.getQueryData(knownJettonsQuery.queryKey),
): KnownJettons => join(document, ethenaConfig(isTestnet, cachedAppConfig({ isTestnet })?.resources), isTestnet);

export const getSpecialJetton = (isTestnet: boolean): string => specialJetton[networkName({ isTestnet })];

interface OwnWords {
  symbol: string;
  decimals: number;
}

/** The tokens in which the app holds savings, by master. */
export const savingsTokens = rememberLast((isTestnet: boolean): ReadonlyMap<string, OwnWords> => {
  const { minter, tsMinter } = ethenaConfig(isTestnet);
  return new Map([
    [getSpecialJetton(isTestnet), { symbol: 'USDT', decimals: 6 }],
    [addressKey(getLiquidStakingAddress(isTestnet), { isTestnet }), { symbol: 'daROD', decimals: 9 }],
    [addressKey(minter, { isTestnet }), { symbol: 'USDe', decimals: 6 }],
    [addressKey(tsMinter, { isTestnet }), { symbol: 'tsUSDe', decimals: 6 }],
  ]);
});

/**
 * Puts the app's own symbol and decimals on the tokens in which it holds savings. They never change, and by those of a
 * server that lies, dollars would leave as a gift token, or a thousand times as many as the user reads.
 */
export function withOwnWords<Jetton extends { address: string; symbol: string | null; decimals?: number | null }>(
  jetton: Jetton,
  { isTestnet }: Network,
): Jetton {
  const own = savingsTokens(isTestnet).get(jetton.address);
  return own ? { ...jetton, ...own } : jetton;
}

interface Claim {
  ticker?: string | null;
  /** Where it is shown: a token of any symbol can be called "USDT". */
  name?: string | null;
  /** In the network's friendly form. */
  master?: string | null;
}

interface Verdict {
  verified: boolean;
  /** It bears a well-known ticker that isn't its own, or one that looks like it. */
  isSCAM: boolean;
}

export function judge({ ticker, name, master }: Claim, { masters, tickers }: KnownJettons): Verdict {
  const verified = !!master && masters.has(master);
  // Honest names have many words, and "TON" may be one of them.
  const isImitation = bearsTicker(ticker ?? '', tickers) || passesFor(name ?? '', tickers);
  return { verified, isSCAM: !verified && isImitation };
}

export const verifyJetton = (claim: Claim, isTestnet: boolean): Verdict => judge(claim, getKnownJettons(isTestnet));

/**
 * Whether a token's contracts do with the coins as an order says: only verified ones are sure to. The liquid pool takes no
 * shares back by a burn, and the coins stay with them. `master` is in the network's friendly form.
 */
export const passesCoinsOn = (
  { kind }: Pick<JettonSpending, 'kind'>,
  { master, isVerified }: { master: string; isVerified: boolean },
  { isTestnet }: Network,
): boolean =>
  isVerified && (kind !== 'burn' || master !== addressKey(getLiquidStakingAddress(isTestnet), { isTestnet }));

export const useVerifyJetton = (claim: Claim): Verdict => judge(claim, useKnownJettons(useNetwork().isTestnet));

const joinUsdeSavings = rememberLast((isTestnet: boolean, { minter, tsMinter }: EthenaConfig): SavingsMasters => {
  const text = (address: EthenaConfig['minter']) => address.toString({ testOnly: isTestnet });
  return new Map([
    ...savingsMasters[networkName({ isTestnet })],
    [text(minter), { description: 'Ethena USDe' }],
    [text(tsMinter), { description: 'Ethena tsUSDe' }],
  ]);
});

/** The jettons that stand for savings, by master, on the selected network. */
export const useSavingsMasters = (): SavingsMasters => joinUsdeSavings(useNetwork().isTestnet, useEthena());

/** The dollar jetton under its plain name. An imitation keeps the sign that it copied, for that gives it away. */
export function withPlainDollar<Jetton extends { address: string; symbol: string | null; name: string | null }>(
  jetton: Jetton,
  { isTestnet }: Network,
): Jetton {
  if (jetton.address !== getSpecialJetton(isTestnet)) return jetton;
  const plain = (text: string | null) => (text === 'USD₮' || text === 'TetherUSD₮' ? 'USDT' : text);
  return { ...jetton, symbol: plain(jetton.symbol), name: plain(jetton.name) };
}
