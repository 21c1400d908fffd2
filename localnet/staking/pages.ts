/*
 * Serves one small page for each of two outside sites, without any state. The swap page names
 * daROD if that is the token swapped from, and tsUSDe for anything else.
 */
import { service } from '../service';
import { standInPage } from '../services/website';

/** The exchange on which shares are sold without a wait. */
export const dedustSite = service({
  name: 'dedustSite',
  host: 'dedust',
  state: () => null,
  routes: {
    'GET /swap/:from/:to': ({ parameters }) =>
      standInPage('DeDust.io', `Here ${parameters.from === 'daROD' ? 'daROD' : 'tsUSDe'} is swapped at once.`)(),
  },
});

export const ethenaSite = service({
  name: 'ethenaSite',
  host: 'ethena',
  state: () => null,
  routes: { 'GET /': standInPage('Ethena', 'The issuer of USDe tells how its staking vault earns.') },
});
