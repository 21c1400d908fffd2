/*
 * Passes on three support addresses from the settings, read once on import.
 */
import { settings } from '@/core/settings';

export const nuvelaSupportUrl = settings.NUVELA_SUPPORT_URL;
export const supportFormUrl = settings.NUVELA_SUPPORT_FORM_URL;
export const nuvelaSupportWebUrl = settings.NUVELA_HELP_URL;
