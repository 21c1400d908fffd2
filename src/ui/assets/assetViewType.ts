/** Where a row of an asset stands: in a choice of what to send or to receive, or on home and in its lists. */
export const AssetViewType = { Transfer: 'transfer', Receive: 'receive', Default: 'default' } as const;
export type AssetViewType = (typeof AssetViewType)[keyof typeof AssetViewType];
