import { findLocalnet, type Localnet, startLocalnet } from '../localnet/start';

/** Starts the local network, unless one runs already. Ends the process if it can't. */
export async function needLocalnet(): Promise<Localnet['urls']> {
  const running = await findLocalnet();
  if (running) {
    console.log(`The local network of ${running.folder} runs already, and is used.`);
    return running.urls;
  }
  const started = await startLocalnet({ byHand: true }).catch((error) => {
    console.error(error.message);
    process.exit(1);
  });
  return started.urls;
}
