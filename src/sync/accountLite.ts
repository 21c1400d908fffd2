import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { type Network, useNetwork } from '@/core/network';
import { settings } from '@/core/settings';
import { Address } from '@/ton/address';
import { TonClient4 } from '@/ton/client/TonClient4';
import { queries } from './queries';

/** The balance of a friendly address at the newest block, in nanotons. */
const accountLiteQuery = (address: string | undefined, { isTestnet }: Network) =>
  queryOptions({
    queryKey: [...queries.account(address ?? '').all, 'lite'],
    queryFn: address
      ? async () => {
          const client = new TonClient4({ endpoint: isTestnet ? settings.TON_TESTNET_URL : settings.TON_MAINNET_URL });
          const { last } = await client.getLastBlock();
          const { account } = await client.getAccountLite(last.seqno, Address.parse(address));
          return { balance: BigInt(account.balance.coins) };
        }
      : skipToken,
    // Until the app follows the chain block by block.
    refetchInterval: 5000,
    refetchOnMount: 'always',
  });

/** Null until it is known. */
export const useAccountLite = (address: string | undefined) =>
  useQuery(accountLiteQuery(address, useNetwork())).data ?? null;
