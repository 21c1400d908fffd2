import { base58 } from '@scure/base';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import { t } from '@/i18n/t';
import type { Kit } from '@/solana/loadKit';
import type { WireTransaction } from '@/solana/order';
import { type KeyPair, sign } from '@/ton/keys/sign';
import { SendSolanaTransactionError } from './solanaErrors';

export interface SignedSolanaTransaction {
  wire: WireTransaction;
  /** The first one, in Base58: the transaction's id. It is another party's where that pays the fee. */
  signature: string;
}

/** Fills the key's slot. Raises when it has none, and when another signature is missing: no node would take that. */
export function signTransaction(kit: Kit, unsigned: WireTransaction, keyPair: KeyPair): SignedSolanaTransaction {
  const { publicKey, secretKey } = keyPair;
  try {
    const signer = solanaAddressFromPublicKey(publicKey);
    const wire = kit.withSignature(unsigned, signer, sign(kit.readTransaction(unsigned).message, secretKey));
    const { slots } = kit.readTransaction(wire);
    const first = slots[0]?.signature;
    if (!first || slots.some(({ signature }) => !signature)) throw new Error('A signature is missing');
    return { wire, signature: base58.encode(first) };
  } catch {
    throw new SendSolanaTransactionError(t('transfer.solana.error.signingFailed'));
  }
}
