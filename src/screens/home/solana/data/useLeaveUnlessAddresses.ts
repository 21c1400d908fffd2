import { useEffect } from 'react';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isSolanaAddress } from '@/solana/address';

/** Whether all are Solana addresses. If not, the screen closes. */
export function useLeaveUnlessAddresses(texts: string[]): boolean {
  const { goBack } = useTypedNavigation();
  const areValid = texts.every(isSolanaAddress);
  useEffect(() => {
    if (!areValid) goBack();
  }, [areValid, goBack]);
  return areValid;
}
