/** Whether the partner sells coins in the device's country. */
export const isNeocryptoAvailable = (): boolean => false;
