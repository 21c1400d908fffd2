import { Address } from '@/ton/address';
import { WalletVersions } from '@/ton/wallets/versions';
import { useAppState, useSelectedAccount } from './appStateAtom';
import { solanaAddressFromPublicKey } from './solanaAddress';
import { useScreenAccount } from './useScreenAccount';

export interface CurrentAddress {
  /** Absent while the device has no wallet. */
  tonAddress: Address | undefined;
  /** In friendly form for the current network. */
  tonAddressString: string | undefined;
  /** Absent for hardware wallets. */
  solanaAddress: string | undefined;
  isLedger: boolean;
}

/** The addresses of `useScreenAccount`. */
export function useCurrentAddress(): CurrentAddress {
  const account = useScreenAccount();
  return {
    tonAddress: account?.address,
    tonAddressString: account?.addressString,
    solanaAddress: account?.solanaAddress,
    isLedger: account?.isLedger ?? false,
  };
}

export function useSolanaSelectedAccount(): string | null {
  const account = useSelectedAccount();
  return account && solanaAddressFromPublicKey(account.publicKey);
}

/** The contract version of one of the app's accounts, by default the selected one. Addresses of others read V4R2. */
export function useWalletVersion(address?: Address | string): WalletVersions {
  const { addresses, selected } = useAppState();
  const wanted = typeof address === 'string' ? Address.parse(address) : address;
  const account = wanted ? addresses.find((other) => other.address.equals(wanted)) : addresses[selected];
  return account?.version ?? WalletVersions.v4R2;
}
