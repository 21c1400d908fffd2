import type { Page } from '@playwright/test';
import { appOrigin, hosts } from '../../localnet/hosts';

const chains = [appOrigin('mainnet'), appOrigin('testnet')];
const services = hosts.map(appOrigin).filter((origin) => !chains.includes(origin));

const outages = {
  'status 503': { status: 503 },
  'a page of HTML': { status: 200, contentType: 'text/html', body: '<html>Back soon</html>' },
  silence: null,
};
export type Outage = keyof typeof outages;

/** From now on every server but the chains' own answers the phone like this. */
export function breakServices(page: Page, outage: Outage) {
  const answer = outages[outage];
  return page.route(
    ({ origin, pathname }) => services.includes(origin) && !pathname.startsWith('/solana-rpc/'),
    (route) => answer && route.fulfill({ ...answer, headers: { 'access-control-allow-origin': '*' } }),
  );
}
