/**
 * Holds in any browser, one on an iPhone included.
 */
export const isLatestIos = false;
