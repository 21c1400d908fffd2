/*
 * Starts the local network for use by hand, prints its addresses and the sample phrase through the
 * `onListening` callback, and ends the process with code 1 if starting fails.
 */
import { samplePhrase } from './sample';
import { type Localnet, startLocalnet } from './start';

const greet = (urls: Localnet['urls']) =>
  console.log(`Local network

  Service API    ${urls.service}
  Mainnet        ${urls.mainnet}
  Testnet        ${urls.testnet}
  Test Ledger    ${urls.service}/hardware

Sample wallet. Never use these words anywhere else: everybody knows them.

  ${samplePhrase}

For development and tests only. Listens on 127.0.0.1.`);

await startLocalnet({ byHand: true, onListening: greet }).catch((error) => {
  console.error(error instanceof Error ? error.message : error);
  process.exit(1);
});
