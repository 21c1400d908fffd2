import { ConfigStore } from './ConfigStore';
import { WalletContractV5R1 } from './v5r1/WalletContractV5R1';
import { isWalletIdV5R1ClientContext, packWalletIdV5R1 } from './v5r1/walletId';

export const walletContractTypeV4 = 'org.ton.wallets.v4';
export const walletContractTypeV5 = 'org.ton.wallets.v5';

type ClassicWallet = { workchain: number; publicKey: Uint8Array; walletId: number };

/** Describes a wallet to web apps: a line of text, and the name of the contract's type. */
export function walletConfigFromContract(contract: ClassicWallet | WalletContractV5R1): {
  walletConfig: string;
  type: string;
} {
  const isV5 = contract instanceof WalletContractV5R1;
  const { workchain, walletId } = isV5 ? getWalletIdV5R1(contract) : contract;
  const store = new ConfigStore();
  store.setInt('wc', workchain);
  store.setBuffer('pk', contract.publicKey);
  store.setInt('walletId', walletId);
  return { walletConfig: store.save(), type: isV5 ? walletContractTypeV5 : walletContractTypeV4 };
}

/** The wallet id as the contract stores it. */
export function getWalletIdV5R1({ walletId }: Pick<WalletContractV5R1, 'walletId'>): {
  workchain: number;
  walletId: number;
} {
  const { context } = walletId;
  return {
    workchain: isWalletIdV5R1ClientContext(context) ? context.workchain : 0,
    walletId: packWalletIdV5R1(walletId),
  };
}
