import { Address } from '../../address';
import { type Builder, beginCell } from '../../cell/Builder';
import type { Cell } from '../../cell/Cell';
import type { ContractProvider } from '../../client/provider.types';
import { bytes, int } from '../../tlb/codecs';
import { Dictionary } from '../../tlb/dictionary';
import { walletCode } from '../codes';
import type { OutActionV5 } from '../outActions';
import { packSignatureToTail, signPayload, validUntil } from '../transfer';
import { OpCodes, WalletContractV5, type WalletRequest } from '../WalletContractV5';
import { patchV5R1ActionsSendMode, storeOutListExtendedV5R1 } from './actions';
import { isWalletIdV5R1ClientContext, storeWalletIdV5R1, type WalletIdV5R1 } from './walletId';

type Actions = { actions: readonly OutActionV5[] };

export class WalletContractV5R1 extends WalletContractV5 {
  constructor(
    workchain: number,
    publicKey: Uint8Array,
    readonly walletId: WalletIdV5R1,
  ) {
    const data = beginCell()
      .storeBit(true) // the key may sign requests
      .storeUint(0, 32)
      .storeWritable(storeWalletIdV5R1(walletId))
      .storeBytes(publicKey)
      .storeBit(false) // no extensions
      .endCell();
    super(workchain, publicKey, { code: walletCode('v5R1'), data });
  }

  /** On mainnet's basechain unless told otherwise. The workchain of a client context wins over `workchain`. */
  static create(args: {
    workchain?: number;
    publicKey: Uint8Array;
    walletId?: Partial<WalletIdV5R1>;
  }): WalletContractV5R1 {
    const { networkGlobalId = -239, context = { workchain: 0, walletVersion: 'v5r1', subwalletNumber: 0 } } =
      args.walletId ?? {};
    const workchain = isWalletIdV5R1ClientContext(context) ? context.workchain : (args.workchain ?? 0);
    return new WalletContractV5R1(workchain, args.publicKey, { networkGlobalId, context });
  }

  createRequest(args: WalletRequest & Actions): Cell | Promise<Cell> {
    return createWalletTransferV5R1({ ...args, walletId: storeWalletIdV5R1(this.walletId) });
  }

  /** The extensions' addresses. */
  async getExtensionsArray(provider: ContractProvider): Promise<Address[]> {
    const extensions = new Dictionary(bytes(32), int(1), await this.getExtensions(provider));
    return extensions.keys().map((hash) => new Address(this.address.workChain, hash));
  }

  async getIsSecretKeyAuthEnabled(provider: ContractProvider): Promise<boolean> {
    return (await provider.get('is_signature_allowed', [])).stack.readBoolean();
  }
}

export function createWalletTransferV5R1(
  args: WalletRequest & Actions & { walletId: (builder: Builder) => void },
): Cell | Promise<Cell> {
  if (args.actions.length > 255) throw new Error('Maximum number of OutActions in a single request is 255');

  if (args.authType === 'extension') {
    return beginCell()
      .storeUint(OpCodes.auth_extension, 32)
      .storeUint(args.queryId ?? 0, 64)
      .storeWritable(storeOutListExtendedV5R1(args.actions))
      .endCell();
  }

  const request = beginCell()
    .storeUint(args.authType === 'internal' ? OpCodes.auth_signed_internal : OpCodes.auth_signed_external, 32)
    .storeWritable(args.walletId)
    .storeUint(validUntil(args), 32)
    .storeUint(args.seqno, 32)
    .storeWritable(storeOutListExtendedV5R1(patchV5R1ActionsSendMode(args.actions, args.authType)));
  return signPayload(args, request, packSignatureToTail);
}
