/*
 * Creates the shared port when first imported, from the configured service URL.
 */
import { settings } from '@/core/settings';
import { createLedgerPort } from '@/platform/ledgerLink';

export const ledgerPort = createLedgerPort(settings.SERVICE_URL);
