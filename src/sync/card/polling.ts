import { useNetwork } from '@/core/network';
import type { Address } from '@/ton/address';
import { addressKey } from '../cache/addressKey';

/** No block says when the card service's answers change. In milliseconds. */
export const polled = (refetchInterval: number, staleTime: number) =>
  ({ refetchInterval, staleTime, refetchOnMount: true }) as const;

/** A wallet as tokens and keys name it. Empty without one. */
export function useOwner(address: Address | string | null | undefined): string {
  const network = useNetwork();
  return address ? addressKey(address, network) : '';
}
