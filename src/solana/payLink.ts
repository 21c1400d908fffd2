import { isSolanaAddress } from './address';

interface Described {
  label?: string;
  message?: string;
}

/** Addresses are in Base58. */
export interface SolanaTransferRequest extends Described {
  recipient: string;
  /** Decimal text, in whole SOL or tokens. */
  amount?: string;
  /** The token's mint; SOL when absent. */
  splToken?: string;
  reference?: string[];
  memo?: string;
}

interface SolanaTransactionRequest extends Described {
  /** Where to ask for the transaction. Any text: the caller decides whom it talks to. */
  link: string;
}

export type SolanaPayRequest = SolanaTransferRequest | SolanaTransactionRequest;

const LONGEST_LINK = 2048;

/** Reads a Solana Pay link. Null when anything is wrong with it. */
export function parsePayLink(text: string): SolanaPayRequest | null {
  if (text.length > LONGEST_LINK) return null;
  try {
    const { protocol, pathname: target, searchParams } = new URL(text);
    if (protocol !== 'solana:') return null;
    const value = (name: string) => searchParams.getAll(name).at(-1);
    const described = { label: value('label'), message: value('message') };
    if (/[:%]/.test(target)) return { link: decodeURIComponent(target), ...described };

    // A shop's template may write keys that it has nothing for. Without its token, though, an amount would be one of SOL.
    const [amount, splToken] = [value('amount') || undefined, value('spl-token')];
    const references = searchParams.getAll('reference').filter(Boolean);
    if (amount !== undefined && !/^\d+(\.\d+)?$/.test(amount)) return null;
    if (![target, splToken ?? target, ...references].every(isSolanaAddress)) return null;
    const reference = references.length > 0 ? references : undefined;
    return { recipient: target, amount, splToken, reference, memo: value('memo'), ...described };
  } catch {
    return null;
  }
}
