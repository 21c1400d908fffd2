/** The contract versions that an account can have. Stored in records. */
export enum WalletVersions {
  v4R2 = 'v4R2',
  v5R1 = 'v5R1',
}
