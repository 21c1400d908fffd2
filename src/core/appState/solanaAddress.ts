import { base58 } from '@scure/base';

/** A wallet's key also serves its Solana companion: the address is the public key itself, in Base58. */
export const solanaAddressFromPublicKey = (publicKey: Uint8Array): string => base58.encode(publicKey);
