export interface LegalParams {
  /** The wallet is made on the way to a hardware wallet. */
  ledger?: boolean;
}

export interface WalletCreateParams {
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
