import { openTable } from './indexedTable';

const items = openTable<string>('device-legacy', 'items');

export const readLegacyVault = (name: string): Promise<string | undefined> => items.get(name);

export const deleteFromLegacyVault = (name: string): Promise<void> => items.delete(name);

/** Nothing of the app writes there: this is for tests of what comes from earlier releases. */
export const fillLegacyVault = (name: string, value: string): Promise<void> => items.set(name, value);
