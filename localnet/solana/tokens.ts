/*
 * Names the mints that the localnet knows, and reads and writes token program accounts straight in
 * the machine. Reading gives null for anything that isn't an account of the expected kind. Writing
 * goes through `place`, which skips transactions and their signatures and so can fill addresses
 * whose keys are unknown. `tokenAccountOf` touches no machine: it computes an address, whether or
 * not an account is there.
 */
import { createHash } from 'node:crypto';
import { base58 } from '@scure/base';
import { type Address, type EncodedAccount, isOffCurveAddress, lamports } from '@solana/kit';
import {
  AccountState,
  ASSOCIATED_TOKEN_PROGRAM_ADDRESS,
  getMintDecoder,
  getMintEncoder,
  getMintSize,
  getTokenDecoder,
  getTokenEncoder,
  getTokenSize,
  TOKEN_PROGRAM_ADDRESS,
} from '@solana-program/token';
import type { LiteSVM } from 'litesvm';
import type { NetworkName } from '../world';

/** At their real addresses. */
export const mints = {
  usdc: 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v' as Address,
  devnetUsdc: 'Gh9ZwEmdLJ8DscKNTkTqPbNwLNNBjuSzaG9Vp2KGtKJr' as Address,
  usdy: 'A1KLoBrKBde8Ty9qtNQUtq3C2ortoC3u7twggz7sEto6' as Address,
  xaut0: 'AymATz4TCL9sWNEEV9Kvyz45CHVhDZ6kUgjTJPzLpU9P' as Address,
};

/**
 * The airdropped mint of the seed isn't listed and has 4, so this doesn't fit it.
 */
export const LISTED_DECIMALS = 6;

/** The service's token list. USDC comes first. */
export const listedTokens: Record<NetworkName, { address: Address; symbol: string; name: string }[]> = {
  mainnet: [
    { address: mints.usdc, symbol: 'USDC', name: 'USD Coin' },
    { address: mints.usdy, symbol: 'USDY', name: 'US Dollar Yield' },
    { address: mints.xaut0, symbol: 'XAUt0', name: 'Gold' },
  ],
  testnet: [{ address: mints.devnetUsdc, symbol: 'USDC', name: 'USD Coin' }],
};

/** The associated one. The library's own derivation is asynchronous. */
export function tokenAccountOf(owner: string, mint: string): Address {
  // Tries bumps from 255 downwards and takes the first hash that is no point on the curve, so that
  // no private key can belong to it. About half of all hashes qualify, so it soon ends. Starting
  // elsewhere could give a valid address, but not the one that wallets use.
  for (let bump = 255; ; bump--) {
    const hash = createHash('sha256');
    // The order of the seeds is part of the address: owner, token program, mint, then the bump,
    // the deriving program and the marker.
    for (const key of [owner, TOKEN_PROGRAM_ADDRESS, mint]) hash.update(base58.decode(key));
    hash.update(Uint8Array.of(bump)).update(base58.decode(ASSOCIATED_TOKEN_PROGRAM_ADDRESS));
    const address = base58.encode(hash.update('ProgramDerivedAddress').digest()) as Address;
    if (isOffCurveAddress(address)) return address;
  }
}

function tokenProgramData(machine: LiteSVM, address: Address, size: number) {
  // The size tells the two kinds apart, as a mint has 82 bytes and a token account 165. A missing
  // account, another program's account and a wrong size all give null.
  const account = machine.getAccount(address);
  return account.exists && account.programAddress === TOKEN_PROGRAM_ADDRESS && account.data.length === size
    ? account.data
    : null;
}

export function readTokenAccount(machine: LiteSVM, address: Address) {
  const data = tokenProgramData(machine, address, getTokenSize());
  return data && getTokenDecoder().decode(data);
}

export function readMint(machine: LiteSVM, address: Address) {
  const data = tokenProgramData(machine, address, getMintSize());
  return data && getMintDecoder().decode(data);
}

/** Puts an account on the chain that no transaction could make. */
export function place(machine: LiteSVM, address: Address, data: EncodedAccount['data'], program: string): void {
  // The account gets just the balance that makes its size exempt from rent.
  const space = BigInt(data.length);
  const rent = lamports(machine.minimumBalanceForRentExemption(space));
  machine.setAccount({
    address,
    data,
    space,
    lamports: rent,
    programAddress: program as Address,
    executable: false,
  });
}

/** At a real mint's address, whose key nobody here has. */
export function placeMint(
  machine: LiteSVM,
  address: Address,
  mintAuthority: Address,
  decimals: number,
  program: string = TOKEN_PROGRAM_ADDRESS,
): void {
  // The supply starts at 0, and only `mintAuthority` can raise it. Under another `program` than
  // the default, `readMint` gives null for this mint.
  const mint = { mintAuthority, supply: 0, decimals, isInitialized: true, freezeAuthority: null };
  place(machine, address, getMintEncoder().encode(mint), program);
}

/** An empty one, at an address that isn't derived from its owner. */
export function placeTokenAccount(machine: LiteSVM, address: Address, mint: Address, owner: Address): void {
  // Nobody else may spend from it or close it, and it doesn't hold wrapped SOL.
  const none = { delegate: null, delegatedAmount: 0, isNative: null, closeAuthority: null };
  const account = { mint, owner, amount: 0, state: AccountState.Initialized, ...none };
  place(machine, address, getTokenEncoder().encode(account), TOKEN_PROGRAM_ADDRESS);
}
