/*
 * Asks the two kinds of jetton contract: the master for the jetton's data and an owner's wallet
 * address, and a wallet for its balance. The objects hold just an address, and requests go through
 * the provider handed to the method. `readJettonData` and `ownerArgument` need no provider, so the
 * same stack layout can serve other ways of calling. Stack reads follow the order of the
 * contract's answer and must stay in it.
 */
import type { Address } from '../address';
import { beginCell } from '../cell/Builder';
import type { Cell } from '../cell/Cell';
import type { Contract, ContractProvider } from '../client/provider.types';
import type { TupleItem, TupleReader } from '../tlb/stack';

export interface JettonData {
  totalSupply: bigint;
  mintable: boolean;
  /** Null once nobody governs the jetton any more. */
  adminAddress: Address | null;
  content: Cell;
  walletCode: Cell;
}

/** What `get_jetton_data` gives. */
export const readJettonData = (stack: TupleReader): JettonData => ({
  totalSupply: stack.readBigNumber(),
  mintable: stack.readBoolean(),
  adminAddress: stack.readAddressOpt(),
  content: stack.readCell(),
  walletCode: stack.readCell(),
});

/** What `get_wallet_address` takes. */
export const ownerArgument = (owner: Address): TupleItem => ({
  type: 'slice',
  cell: beginCell().storeAddress(owner).endCell(),
});

export class JettonMaster implements Contract {
  static create(address: Address): JettonMaster {
    return new JettonMaster(address);
  }

  constructor(readonly address: Address) {}

  async getWalletAddress(provider: ContractProvider, owner: Address): Promise<Address> {
    const { stack } = await provider.get('get_wallet_address', [ownerArgument(owner)]);
    return stack.readAddress();
  }

  async getJettonData(provider: ContractProvider): Promise<JettonData> {
    return readJettonData((await provider.get('get_jetton_data', [])).stack);
  }
}

export class JettonWallet implements Contract {
  static create(address: Address): JettonWallet {
    return new JettonWallet(address);
  }

  constructor(readonly address: Address) {}

  /** In the jetton's smallest unit. 0 until the wallet is deployed. */
  async getBalance(provider: ContractProvider): Promise<bigint> {
    // A get method needs deployed code to run, so the state is asked first; an active wallet
    // therefore costs two requests.
    if ((await provider.getState()).state.type !== 'active') {
      return 0n;
    }
    const { stack } = await provider.get('get_wallet_data', []);
    // The balance is the first item of the answer; the others are left unread.
    return stack.readBigNumber();
  }
}
