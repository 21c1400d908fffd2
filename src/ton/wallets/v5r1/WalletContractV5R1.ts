/*
 * Builds the V5R1 wallet's initial data and requests, and reads its extensions and key setting
 * from the chain. `createRequest` passes the wallet id on as a writer, and the request is either
 * signed or, for an extension, sent without a signature. The order of messages matters here:
 * `signTransfer` turns the list round before it reaches `createTransfer`.
 */
import { Address } from '../../address';
import { type Builder, beginCell } from '../../cell/Builder';
import type { Cell } from '../../cell/Cell';
import type { ContractProvider } from '../../client/provider.types';
import { bytes, int } from '../../tlb/codecs';
import { Dictionary } from '../../tlb/dictionary';
import { walletCode } from '../codes';
import type { TransferToSign } from '../WalletContract';
import {
  type Actions,
  checkActionCount,
  createSignedRequest,
  OpCodes,
  WalletContractV5,
  type WalletRequest,
} from '../WalletContractV5';
import { patchV5R1ActionsSendMode, storeOutListExtendedV5R1 } from './actions';
import { isWalletIdV5R1ClientContext, storeWalletIdV5R1, type WalletIdV5R1 } from './walletId';

export class WalletContractV5R1 extends WalletContractV5 {
  constructor(
    workchain: number,
    publicKey: Uint8Array,
    readonly walletId: WalletIdV5R1,
  ) {
    // The address depends on this layout. The wallet id in it holds the network, so one key has
    // different addresses on mainnet and testnet.
    const data = beginCell()
      .storeBit(true) // the key may sign requests
      .storeUint(0, 32)
      .storeWritable(storeWalletIdV5R1(walletId))
      .storeBytes(publicKey)
      .storeBit(false) // no extensions
      .endCell();
    super(workchain, publicKey, { code: walletCode('v5R1'), data });
  }

  /** On mainnet's basechain unless told otherwise. The workchain of a given client context wins over `workchain`. */
  static create(args: {
    workchain?: number;
    publicKey: Uint8Array;
    walletId?: Partial<WalletIdV5R1>;
  }): WalletContractV5R1 {
    const { networkGlobalId = -239, context } = args.walletId ?? {};
    // With -1 in a client context and 0 in `workchain`, the result is -1. Any other context leaves
    // the choice to `workchain`, and 0 is used if that is missing too.
    const given = context !== undefined && isWalletIdV5R1ClientContext(context) ? context.workchain : args.workchain;
    return new WalletContractV5R1(given ?? 0, args.publicKey, {
      networkGlobalId,
      context: context ?? { workchain: 0, walletVersion: 'v5r1', subwalletNumber: 0 },
    });
  }

  createRequest(args: WalletRequest & Actions): Cell | Promise<Cell> {
    return createWalletTransferV5R1({ ...args, walletId: storeWalletIdV5R1(this.walletId) });
  }

  /** `createTransfer` of this version has the last message sent first. */
  override signTransfer(transfer: TransferToSign): Cell {
    // `reverse` works in place, so a copy keeps the caller's list as it was. Messages A and B are
    // passed as B, A and leave as A, B.
    return this.createTransfer({ ...transfer, messages: [...transfer.messages].reverse() });
  }

  /** The extensions' addresses. */
  async getExtensionsArray(provider: ContractProvider): Promise<Address[]> {
    const extensions = new Dictionary(bytes(32), int(1), await this.getExtensions(provider));
    // The keys hold only hashes, so the workchain is taken from the wallet's own address.
    return extensions.keys().map((hash) => new Address(this.address.workChain, hash));
  }

  async getIsSecretKeyAuthEnabled(provider: ContractProvider): Promise<boolean> {
    return (await provider.get('is_signature_allowed', [])).stack.readBoolean();
  }
}

export function createWalletTransferV5R1(
  args: WalletRequest & Actions & { walletId: (builder: Builder) => void },
): Cell | Promise<Cell> {
  checkActionCount(args.actions);

  // An extension's request has a query id, 0 unless given, but no wallet id, expiry or signature.
  // Its actions are stored with their send modes as given.
  if (args.authType === 'extension') {
    return beginCell()
      .storeUint(OpCodes.auth_extension, 32)
      .storeUint(args.queryId ?? 0, 64)
      .storeWritable(storeOutListExtendedV5R1(args.actions))
      .endCell();
  }

  // Only this path puts the actions through `patchV5R1ActionsSendMode` before they are written, so
  // the signature covers the patched modes.
  return createSignedRequest(
    args,
    args.walletId,
    storeOutListExtendedV5R1(patchV5R1ActionsSendMode(args.actions, args.authType)),
  );
}
