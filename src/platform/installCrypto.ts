import { install } from 'react-native-quick-crypto';

/** Gives the phone's engine the global `crypto` that browsers have; keys and nonces take their random bytes from it. */
export function installCrypto(): void {
  install();
  // openpgp searches this text before it uses AES-GCM. An empty one leaves all others who ask as they were.
  if (!('userAgent' in navigator)) Object.assign(navigator, { userAgent: '' });
}
