/** Of every row that shows an asset: a picture of 46 with 20 above and below it. */
export const ASSET_ITEM_HEIGHT = 86;
