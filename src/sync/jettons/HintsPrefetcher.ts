import { useSelectedAccount } from '@/core/appState/appStateAtom';
import type { Address } from '@/ton/address';
import { useHintsFull } from './hints';

interface HintsPrefetcherProps {
  /** The selected account's if absent. */
  address?: Address | string;
}

/** Keeps an account's list of jettons loaded and up to date. Draws nothing. */
export function HintsPrefetcher({ address }: HintsPrefetcherProps): null {
  const selected = useSelectedAccount()?.addressString;
  useHintsFull(address ?? selected);
  return null;
}
