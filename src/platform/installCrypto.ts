import { install } from 'react-native-quick-crypto';

/** Gives the phone's engine the global `crypto` that browsers have; keys and nonces take their random bytes from it. */
export function installCrypto(): void {
  install();
}
