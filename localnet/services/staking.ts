import { networkInPath } from '../requests';
import { service } from '../service';

/** What stakes earn. */
export const staking = service({
  name: 'staking',
  host: 'service',
  state: () => null,
  routes: {
    'GET /usde/:network/apy': ({ parameters }) => ({ apy: networkInPath(parameters) === 'mainnet' ? 8.52 : 5 }),
  },
});
