import type { KeyPair } from '@/ton/keys/sign';

/** What a wallet's sealed secret holds. */
export interface WalletKeys {
  keyPair: KeyPair;
  /** The recovery phrase, word by word. */
  mnemonics: string[];
}
