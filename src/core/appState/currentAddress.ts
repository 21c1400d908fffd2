import { useState } from 'react';
import { Address, parseAddress } from '@/ton/address';
import { WalletVersions } from '@/ton/wallets/versions';
import { useNetwork } from '../network';
import { useAppState, useSelectedAccount } from './appStateAtom';
import { getLedgerSelected } from './ledgerRecords';
import { solanaAddressFromPublicKey } from './solanaAddress';

export interface CurrentAddress {
  /** Absent while the device has no wallet. */
  tonAddress: Address | undefined;
  /** In friendly form for the current network. */
  tonAddressString: string | undefined;
  /** Absent for hardware wallets. */
  solanaAddress: string | undefined;
  isLedger: boolean;
}

/** The wallet that a screen works on: the hardware-wallet account that was selected when it opened, else the selected account. */
export function useCurrentAddress(): CurrentAddress {
  const { isTestnet } = useNetwork();
  const account = useSelectedAccount();
  const [ledgerAddress] = useState(getLedgerSelected);
  const isLedger = ledgerAddress !== undefined;

  const hardware = isLedger ? parseAddress(ledgerAddress) : null;
  if (hardware) {
    const tonAddressString = hardware.toString({ testOnly: isTestnet });
    return { tonAddress: hardware, tonAddressString, solanaAddress: undefined, isLedger };
  }
  return {
    tonAddress: account?.address,
    tonAddressString: account?.addressString,
    solanaAddress: account && !isLedger ? solanaAddressFromPublicKey(account.publicKey) : undefined,
    isLedger,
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
