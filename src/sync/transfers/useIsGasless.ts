import { useWalletVersion } from '@/core/appState/currentAddress';
import { type Address, parseAddress } from '@/ton/address';
import { WalletVersions } from '@/ton/wallets/versions';
import { useGaslessConfig } from './gasless';

/** Whether transfers of a jetton from one of the app's accounts can pay the network's fee in that jetton. */
export function useIsGasless(owner: Address, master: Address | null | undefined): boolean {
  const version = useWalletVersion(owner);
  const config = useGaslessConfig();
  if (version !== WalletVersions.v5R1 || !master || !config) return false;
  return config.gas_jettons.some(({ master_id }) => parseAddress(master_id)?.equals(master));
}
