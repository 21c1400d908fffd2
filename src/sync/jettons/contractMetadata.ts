import { queryOptions, skipToken, type UseQueryResult, useQueries, useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { type Network, useNetwork } from '@/core/network';
import { getFromService } from '@/core/service/serviceApi';
import { type Address, parseAddress } from '@/ton/address';
import type { TonClient4 } from '@/ton/client/TonClient4';
import {
  type JettonContentRef,
  type JettonMasterData,
  type JettonWalletData,
  tryFetchJettonMaster,
  tryFetchJettonWallet,
  tryGetJettonWallet,
} from '@/ton/jettonMethods';
import { addressKey } from '../cache/addressKey';
import { queries } from '../cache/queries';
import { tonClient } from '../chain/clients';
import { batched } from './batch';
import { addressSchema, amountSchema } from './fields';

/** What a contract is to jettons at a block: one's wallet, one's master, or neither. */
export interface FetchedMetadata {
  seqno: number;
  /** Null unless the master confirms the wallet. */
  jettonWallet: JettonWalletData | null;
  jettonMaster: JettonMasterData | null;
}

const bigAmountSchema = amountSchema.transform(BigInt);
const metadataSchema = z.object({
  seqno: z.number(),
  jettonWallet: z
    .object({ balance: bigAmountSchema, owner: addressSchema, master: addressSchema, address: addressSchema })
    .nullable()
    .default(null),
  jettonMaster: z
    .object({
      totalSupply: bigAmountSchema,
      mintalbe: z.boolean(),
      owner: addressSchema.nullable(),
      content: z.discriminatedUnion('type', [
        z.object({ type: z.literal('offchain'), link: z.string() }),
        z.object({ type: z.literal('onchain') }),
      ]),
    })
    .nullable()
    .default(null),
});

export const fetchContractMetadata = (address: Address, isTestnet: boolean): Promise<FetchedMetadata> =>
  getFromService(`/metadata/${addressKey(address, { isTestnet })}`, metadataSchema);

/** Asks the service and, if that fails, the chain at the given block. `chainOnly` asks the chain alone. */
export async function fetchMetadata(
  client: Pick<TonClient4, 'runMethod'>,
  seqno: number,
  address: Address,
  isTestnet: boolean,
  chainOnly = false,
): Promise<FetchedMetadata> {
  if (!chainOnly) {
    try {
      return await fetchContractMetadata(address, isTestnet);
    } catch {
      // The chain knows as well.
    }
  }
  const [claimed, jettonMaster] = await Promise.all([
    tryFetchJettonWallet(client, seqno, address),
    tryFetchJettonMaster(client, seqno, address),
  ]);
  // Any contract can call itself a wallet of a well-known jetton.
  const confirmed =
    claimed && (await tryGetJettonWallet(client, seqno, { master: claimed.master, address: claimed.owner }));
  return { seqno, jettonWallet: claimed && confirmed?.equals(address) ? claimed : null, jettonMaster };
}

/** Addresses are in the network's friendly form, amounts in base units. */
export interface ContractMetadataEntry {
  address: string;
  seqno: number;
  jettonWallet: { balance: string; master: string; owner: string; address: string } | null;
  jettonMaster: { content: JettonContentRef; mintable: boolean; owner: string | null; totalSupply: string } | null;
}

const read = batched({
  name: 'contract-metadata',
  limit: 50,
  read: async (text: string, network, block): Promise<ContractMetadataEntry | null> => {
    const parsed = parseAddress(text);
    if (!parsed) return null;
    const metadata = await fetchMetadata(tonClient(network), block, parsed, network.isTestnet);
    const { seqno, jettonWallet: wallet, jettonMaster: master } = metadata;
    const address = addressKey(parsed, network);
    return {
      address,
      seqno,
      jettonWallet: wallet && {
        balance: `${wallet.balance}`,
        master: addressKey(wallet.master, network),
        owner: addressKey(wallet.owner, network),
        address,
      },
      jettonMaster: master && {
        content: master.content,
        mintable: master.mintalbe,
        owner: master.owner && addressKey(master.owner, network),
        totalSupply: `${master.totalSupply}`,
      },
    };
  },
});

export const contractMetadataQueryFn = (isTestnet: boolean, address: string) => () => read(address, { isTestnet });

/** What a contract is to jettons. */
export const contractMetadataQuery = (address: Address | string, network: Network) => {
  const key = addressKey(address, network);
  return queryOptions({
    queryKey: queries.contractMetadata(key),
    queryFn: key ? contractMetadataQueryFn(network.isTestnet, key) : skipToken,
  });
};

/** Null until it is known, and without an address. */
export const useContractMetadata = (address: string | null | undefined): ContractMetadataEntry | null =>
  useQuery(contractMetadataQuery(address ?? '', useNetwork())).data ?? null;

/** The state of one query for each address, in the given order. */
export function useContractMetadatas(addresses: string[]): UseQueryResult<ContractMetadataEntry | null>[] {
  const network = useNetwork();
  return useQueries({ queries: addresses.map((address) => contractMetadataQuery(address, network)) });
}
