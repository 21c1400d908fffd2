/*
 * Reads one block's configuration, turns its raw parameters into fee prices and the root DNS
 * address, and hands them to screens through a cached query. The network picks the client, the
 * block and the cache key together, so the answers of mainnet and testnet stay apart.
 */
import { queryOptions, useQuery } from '@tanstack/react-query';
import { type Network, networkName, useNetwork } from '@/core/network';
import type { TonClient4 } from '@/ton/client/TonClient4';
import { configParseGasLimitsPrices } from '@/ton/config/gasPrices';
import { configParseMasterAddress } from '@/ton/config/masterAddress';
import { configParseMsgPrices } from '@/ton/config/messagePrices';
import { loadConfigParamsAsSlice } from '@/ton/config/params';
import { configParse18, type StoragePrices } from '@/ton/config/storagePrices';
import { lastBlock } from '../blocks/lastBlock';
import { queries } from '../cache/queries';
import { tonClient } from './clients';

/** Units are those of the parameters that `@/ton/config` reads. */
interface WorkchainPrices {
  gas: { flatLimit: bigint; flatGasPrice: bigint; price: bigint };
  message: { lumpPrice: bigint; bitPrice: bigint; cellPrice: bigint; firstFrac: number };
}

/** What fees and domain names depend on. */
export interface ChainConfig {
  storage: StoragePrices[];
  /** In the network's friendly form. */
  rootDnsAddress: string;
  workchain: WorkchainPrices;
  masterchain: WorkchainPrices;
}

/** Where the configuration names none. */
const ROOT_DNS = 'Ef_lZ1T4NCb2mwkme9h2rJfESCE0W34ma9lWp7-_uY3zXDvq';

/** Reads the configuration at the newest block. */
export const fetchConfigQueryFn =
  (client: Pick<TonClient4, 'getConfig'>, isTestnet: boolean) => async (): Promise<ChainConfig> => {
    // Each id read below has to be in this list: 4 for the root DNS address, 18 for storage, 20
    // and 24 for the masterchain, 21 and 25 for the workchain.
    const { config } = await client.getConfig(await lastBlock({ isTestnet }), [4, 18, 20, 21, 24, 25]);
    const params = loadConfigParamsAsSlice(config.cell);
    // Pairs a gas parameter with a message one, so both ids must belong to the same chain:
    // `prices(21, 25)` takes gas from 21 and forwarding from 25.
    const prices = (gasId: number, messageId: number): WorkchainPrices => {
      const { flatLimit, flatGasPrice, other } = configParseGasLimitsPrices(params.get(gasId));
      const { lumpPrice, bitPrice, cellPrice, firstFrac } = configParseMsgPrices(params.get(messageId));
      return {
        gas: { flatLimit, flatGasPrice, price: other.gasPrice },
        message: { lumpPrice, bitPrice, cellPrice, firstFrac },
      };
    };
    return {
      storage: configParse18(params.get(18)),
      rootDnsAddress: configParseMasterAddress(params.get(4))?.toString({ testOnly: isTestnet }) ?? ROOT_DNS,
      workchain: prices(21, 25),
      masterchain: prices(20, 24),
    };
  };

/**
 * Opening a screen or coming back to the app asks again only once the answer is an hour old; until
 * then the cached one serves.
 */
export const chainConfigQuery = (network: Network) =>
  queryOptions({
    queryKey: queries.chainConfig(networkName(network)),
    queryFn: fetchConfigQueryFn(tonClient(network), network.isTestnet),
    staleTime: 3_600_000,
    refetchOnMount: true,
    refetchOnWindowFocus: true,
  });

/** The selected network's; null until it is known. */
export const useConfig = (): ChainConfig | null => useQuery(chainConfigQuery(useNetwork())).data ?? null;
