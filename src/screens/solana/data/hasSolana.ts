/** Whether the app has its Solana side yet. Without it no screen speaks of SOL. */
export const hasSolana: boolean = false;
