import { findLocalnet, type Localnet, startLocalnet } from '../localnet/start';

/** Starts the local network, unless one runs already. Ends the process if it can't. */
export const needLocalnet = (): Promise<Localnet['urls']> =>
  findLocalnet()
    .then(async (running) => running ?? (await startLocalnet({ byHand: true })).urls)
    .catch((error) => {
      console.error(error.message);
      process.exit(1);
    });
