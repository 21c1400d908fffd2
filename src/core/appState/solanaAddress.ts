import { base58 } from '@scure/base';

/** A wallet's key also serves its Solana companion: the address is the public key itself, in Base58. */
export const solanaAddressFromPublicKey = (publicKey: Uint8Array): string => base58.encode(publicKey);

export function isSolanaAddress(text: string): boolean {
  // The longest 32 bytes take 44 characters; decoding time grows with the square of the length.
  if (text.length > 44) return false;
  try {
    return base58.decode(text).length === 32;
  } catch {
    return false;
  }
}
