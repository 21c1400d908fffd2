import { base58 } from '@scure/base';

export function isSolanaAddress(text: string): boolean {
  // The longest 32 bytes take 44 characters; decoding time grows with the square of the length.
  if (text.length > 44) return false;
  try {
    return base58.decode(text).length === 32;
  } catch {
    return false;
  }
}

export const shortenAddress = (address: string): string => `${address.slice(0, 4)}...${address.slice(-4)}`;
