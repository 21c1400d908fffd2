/*
 * Fetches a wallet's requests from the service and repeats that on an interval through the query
 * cache. The hook passes the same three values to the cache key and to the call, so each choice of
 * them has its own entry.
 */
import { useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { networkName } from '@/core/network';
import { getFromService } from '@/core/service/serviceApi';
import { queries } from '@/sync/cache/queries';
import { readRequests, type WalletRequest } from './walletRequest';

type Direction = 'pending-incoming' | 'pending-outgoing';

/** Those of both directions without `type`. */
export function getWalletRequests(address: string, isTestnet: boolean, type?: Direction): Promise<WalletRequest[]> {
  const path = `/wallet-request/${encodeURIComponent(address)}/${networkName({ isTestnet })}/list`;
  // An answer that isn't a list fails the call, while a bad record within one is merely left out.
  return getFromService(type ? `${path}?type=${type}` : path, z.array(z.unknown()).transform(readRequests));
}

interface Options {
  address: string;
  isTestnet: boolean;
  type?: Direction;
  /**
   * Also how long an answer counts as fresh: by default, a screen that mounts 4 seconds after the
   * last one asks nothing yet.
   */
  refetchInterval?: number;
  enabled?: boolean;
}

/** A wallet's requests as the service lists them, for a screen that has no stream. */
export const useWalletRequestsQuery = ({ address, isTestnet, type, refetchInterval = 10_000, enabled }: Options) =>
  useQuery({
    queryKey: queries.walletRequests(address, isTestnet, type),
    queryFn: () => getWalletRequests(address, isTestnet, type),
    refetchInterval,
    staleTime: refetchInterval,
    refetchOnMount: true,
    retry: false,
    enabled: enabled ?? true,
  });
