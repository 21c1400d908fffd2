/** The network's yield less a usual pool's share, in percent. Without a yield, what it has been in the long run. */
export const offeredApy = (apy: number | undefined): string => (apy ? (apy * 0.95).toFixed(2) : '8');
