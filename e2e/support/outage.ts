import type { Page } from '@playwright/test';
import { appOrigin, hosts } from '../../localnet/hosts';

const chains = [appOrigin('mainnet'), appOrigin('testnet')];

/** Whether it is an address of any server but the chains' own. */
export const isOfServices = ({ origin, pathname }: URL) =>
  hosts.some((host) => appOrigin(host) === origin) && !chains.includes(origin) && !pathname.startsWith('/solana-rpc/');

/** From now on the chains alone answer the phone. */
export const breakServices = (page: Page) =>
  page.route(isOfServices, (route) => route.fulfill({ status: 503, headers: { 'access-control-allow-origin': '*' } }));
