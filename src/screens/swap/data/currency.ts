/** The exchange's codes of the assets that the app deals in. Bitcoin is known by name and picture alone. */
export const Currency = { UsdTon: 'usdton', Ton: 'ton', Sol: 'sol', UsdcSol: 'usdcsol', Btc: 'btc' } as const;
export type Currency = (typeof Currency)[keyof typeof Currency];
