/** Where a key lies in the device's tree. Each element is sent hardened. */
export type LedgerPath = readonly number[];

/** The device has other keys for testnet. */
export const pathFromAccountNumber = (account: number, testnet: boolean): LedgerPath => [
  44,
  607,
  testnet ? 2 : 0,
  0,
  account,
  0,
];
