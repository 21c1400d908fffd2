/** Whether the app can talk to hardware wallets yet. Without it no screen offers to connect one. */
export const hasLedger: boolean = false;
