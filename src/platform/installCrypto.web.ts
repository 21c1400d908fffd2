/**
 * Does nothing: a browser has the global `crypto` already.
 */
export function installCrypto(): void {}
