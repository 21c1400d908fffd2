import { settings } from '@/core/settings';

/** Lists that every build knows. Addresses are in the network's friendly form. */

/** The dollar jetton. */
export const specialJetton = {
  mainnet: 'EQCxE6mUtQJKFnGfaROTKOt1lZbDiiX1kCixRv7Nw2Id_sDs',
  testnet: 'kQCSJnVYculwsyLUx_VT3qbIeYUs-nwfPsXjfo9VLYlIQuiD',
};

/** By master. */
export type SavingsMasters = ReadonlyMap<string, { description: string }>;

const mainnetSavings: [master: string, description: string][] = [
  ['EQDNhy-nxYFgUqzfUzImBEP67JqsyMIcyk2S5_RwNNEYku0k', 'Bemo liquid token'],
  ['EQC98_qAmNEptUtPc7W6xdHh_ZHrBUFpw5Ft_IzNU20QAJav', 'Tonstakers liquid token'],
  ['EQDPdq8xjAhytYqfGSX8KcFWIReCufsB9Wdg0pLlYSO_h76w', 'Hipo liquid token'],
  [settings.LIQUID_POOL_ADDRESS, 'Veskar liquid token'],
];

/** Shares in staking pools. */
export const savingsMasters: Record<'mainnet' | 'testnet', SavingsMasters> = {
  mainnet: new Map(mainnetSavings.map(([master, description]) => [master, { description }])),
  testnet: new Map(),
};

export const builtInMasters = {
  mainnet: [
    'EQCcLAW537KnRg_aSPrnQJoyYjOZkzqYp6FVmRUvN1crSazV',
    'EQB-ajMyi5-WKIgOHnbOGApfckUGbl6tDk3Qt8PKmb-xLAvp',
    'EQBynBO23ywHy_CgarY9NK9FTz0yDsG82PtcbSTQgGoXwiuA',
    'EQB-MPwrd1G6WKNkLz_VnV6WqBDd142KMQv-g1O-8QUA3728',
    'EQDo_ZJyQ_YqBzBwbVpMmhbhIddKtRP99HugZJ14aFscxi7B',
    'EQDcBkGHmC4pTf34x3Gm05XvepO5w60DNxZ-XT4I6-UGG5L5',
    'EQBCFwW8uFUh-amdRmNY9NyeDEaeDYXd9ggJGsicpqVcHq7B',
    'EQDCJL0iQHofcBBvFBHdVG233Ri2V4kCNFgfRT-gqAd3Oc86',
    'EQC-tdRjjoYMz3MXKW4pj95bNZgvRyWwZ23Jix3ph7guvHxJ',
    'EQBlqsm144Dq6SjbPI4jjZvA1hqTIP3CvHovbIfW_t-SCALE',
    'EQBjEw-SOe8yV2kIbGVZGrsPpLTaaoAOE87CGXI2ca4XdzXA',
    'EQAQXlWJvGbbFfE8F3oS8s87lIgdovS455IsWFaRdmJetTon',
    'EQD0vdSA_NedR9uvbgN9EikRX-suesDxGeFg69XQMavfLqIw',
    'EQD_KpO2-iFeHPT4dF0ur9E0iAFts2fwhpR2KjwAmYKpccvH',
    'EQCBdxpECfEPH2wUxi1a6QiOkSf-5qDjUWqLCUuKtD-GLINT',
    'EQC47093oX5Xhb0xuk2lCr2RhS8rj-vul61u4W2UH5ORmG_O',
    'EQCDkrpCu-FFVPQJnManjlf8XCN75wjX_AKrrEFFQ1mfJqZo',
    specialJetton.mainnet,
    'EQAvlWFDxGF2lXm67y4yzC17wYKD9A0guwPkMs1gOsM__NOT',
  ],
  // One account in two forms.
  testnet: ['EQCSJnVYculwsyLUx_VT3qbIeYUs-nwfPsXjfo9VLYlIQlMJ', specialJetton.testnet],
};

/** A jetton that bears one of these and isn't known is an imitation: tickers, and what the best known tokens are called. */
export const builtInTickers =
  `TetherUSD Tether Bitcoin Toncoin USDT USDC USDe tsUSDe BTC ETH BNB SOL XPR ADA AVAX DOGE DOT LINK MATIC DAI SHIB LTC EURt EURc TRX TON AMBR daROD jUSDT jUSDC jDAI jWBTC USD₮ TNX DHD FNZ SCALE MARGA JETTON BOLT LIFEYT GLINT REZA ${settings.COMMUNITY_TICKER}`
    .trim()
    .split(' ');
