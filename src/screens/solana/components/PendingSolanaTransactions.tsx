/** The Solana transfers of a wallet that are under way, as a block of home. */
export const PendingSolanaTransactions = (_props: { solanaAddress: string }) => null;
