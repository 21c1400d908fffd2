import { settings } from '@/core/settings';

/** Where the card service's web app is. */
export const nuvelaUrl = (isTestnet: boolean): string => (isTestnet ? settings.NUVELA_STAGE_URL : settings.NUVELA_URL);
