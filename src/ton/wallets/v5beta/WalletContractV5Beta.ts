/*
 * Builds the beta V5 wallet's initial data and requests, and reads its extensions and key setting
 * from the chain. The wallet id is written by one function into both the data and the signed
 * requests, so the two agree. Requests take one of two forms: signed, or for an extension without
 * a signature.
 */
import { Address } from '../../address';
import { fromHex } from '../../bytes';
import { type Builder, beginCell } from '../../cell/Builder';
import type { Cell } from '../../cell/Cell';
import type { ContractProvider } from '../../client/provider.types';
import { int, uintBig } from '../../tlb/codecs';
import { Dictionary } from '../../tlb/dictionary';
import { walletCode } from '../codes';
import {
  type Actions,
  checkActionCount,
  createSignedRequest,
  OpCodes,
  WalletContractV5,
  type WalletRequest,
} from '../WalletContractV5';
import { storeOutListExtendedV5Beta } from './actions';
import { storeWalletIdV5Beta, type WalletIdV5Beta } from './walletId';

/** The version before V5R1. Its code lives in a library of the masterchain, so the address comes from a library cell. */
export class WalletContractV5Beta extends WalletContractV5 {
  constructor(
    readonly walletId: WalletIdV5Beta,
    publicKey: Uint8Array,
  ) {
    // The address depends on this layout: 33 zero bits, 80 of wallet id, 256 of key and 1 for the
    // empty dictionary, 370 in all.
    const data = beginCell()
      .storeInt(0, 33)
      .storeWritable(storeWalletIdV5Beta(walletId))
      .storeBytes(publicKey)
      .storeBit(false) // no extensions
      .endCell();
    super(walletId.workchain, publicKey, { code: walletCode('v5Beta'), data });
  }

  static create(args: { publicKey: Uint8Array; walletId?: Partial<WalletIdV5Beta> }): WalletContractV5Beta {
    // Defaults fill single fields, so `{ subwalletNumber: 3 }` still means mainnet and workchain
    // 0.
    const { networkGlobalId = -239, workchain = 0, walletVersion = 'v5', subwalletNumber = 0 } = args.walletId ?? {};
    return new WalletContractV5Beta({ networkGlobalId, workchain, walletVersion, subwalletNumber }, args.publicKey);
  }

  createRequest(args: WalletRequest & Actions): Cell | Promise<Cell> {
    return createWalletTransferV5Beta({ ...args, walletId: storeWalletIdV5Beta(this.walletId) });
  }

  async sendActionsBatch(provider: ContractProvider, args: WalletRequest & Actions): Promise<void> {
    // With a signer the request is a promise, so it is awaited before sending.
    await this.send(provider, await this.createRequest(args));
  }

  /** The extensions' addresses. Each entry holds a workchain and the hash XOR (workchain + 1). */
  async getExtensionsArray(provider: ContractProvider): Promise<Address[]> {
    const extensions = new Dictionary(uintBig(256), int(8), await this.getExtensions(provider));
    return Array.from(extensions, ([key, workchain]) => {
      // For workchain 0 the last bit flips, so a key ending in 09 gives a hash ending in 08. For
      // -1 the key is the hash. `asUintN` keeps the result positive for workchains below -1.
      const hash = BigInt.asUintN(256, key ^ BigInt(workchain + 1));
      // Without the padding, a hash with leading zeros would give fewer than 32 bytes.
      return new Address(workchain, fromHex(hash.toString(16).padStart(64, '0')));
    });
  }

  async getIsSecretKeyAuthEnabled(provider: ContractProvider): Promise<boolean> {
    return (await provider.get('get_is_signature_auth_allowed', [])).stack.readNumber() !== 0;
  }
}

export function createWalletTransferV5Beta(
  args: WalletRequest & Actions & { walletId: (builder: Builder) => void },
): Cell | Promise<Cell> {
  checkActionCount(args.actions);

  // This form carries no wallet id, expiry, sequence number or signature, only the tag and the
  // actions.
  if (args.authType === 'extension') {
    return beginCell()
      .storeUint(OpCodes.auth_extension, 32)
      .storeWritable(storeOutListExtendedV5Beta(args.actions))
      .endCell();
  }

  return createSignedRequest(args, args.walletId, storeOutListExtendedV5Beta(args.actions));
}
