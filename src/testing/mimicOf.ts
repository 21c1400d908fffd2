import { Address } from '@/ton/address';

/** Another one that reads the same in short, down to its checksum, which these bits leave as it is. */
export const mimicOf = ({ workChain, hash }: Address) =>
  new Address(
    workChain,
    hash.map((byte, at) => byte ^ ([0x01, 0x10, 0x21][at - 10] ?? 0)),
  );

/** The same for a Solana address. */
export const solanaMimicOf = (address: string) =>
  address.slice(0, 20) + (address[20] === 'x' ? 'y' : 'x') + address.slice(21);
