export interface LegalParams {
  /** The wallet is made on the way to a hardware wallet. */
  ledger?: boolean;
}

export interface WalletCreateParams {
  /** Id of a phrase that waits in memory. Phrases never travel as parameters. */
  phraseId?: string;
  additionalWallet?: boolean;
  ledger?: boolean;
}

export interface WalletImportParams {
  additionalWallet?: boolean;
}

export interface WalletBackupParams {
  /** The screen was opened from another one and returns to it. */
  back?: boolean;
}
