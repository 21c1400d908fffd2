import { useQuery } from '@tanstack/react-query';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { useNetwork } from '@/core/network';
import type { Address } from '@/ton/address';
import { hintsFullQuery } from './hints';

interface HintsPrefetcherProps {
  /** The selected account's if absent. */
  address?: Address | string;
}

/** Keeps an account's list of jettons loaded and up to date. Draws nothing. */
export function HintsPrefetcher({ address }: HintsPrefetcherProps): null {
  const selected = useSelectedAccount()?.addressString;
  // One who reads nothing of a result is told of every change, even of its going stale.
  useQuery({ ...hintsFullQuery(address ?? selected ?? '', useNetwork()), notifyOnChangeProps: [] });
  return null;
}
