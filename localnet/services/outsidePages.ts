/*
 * Serves fixed pages in place of the outside ones that links in the app open: stores, channel,
 * makers, support and two texts about addresses. Each route's page is set up by `standInPage` with
 * a title and a sentence, once, when the module loads.
 */
import { service } from '../service';
import { standInPage } from './website';

/** Other people's pages that the settings lead to. */
export const outsidePages = service({
  name: 'outsidePages',
  host: 'service',
  // The pages depend on nothing that a test could change, so there is no state and there are no
  // controls.
  state: () => null,
  routes: {
    'GET /store/ios': standInPage('Quillon for iPhone', 'Here people get the app, and write what they think of it.'),
    'GET /store/android': standInPage(
      'Quillon for Android',
      'Here people get the app, and read what others think of it.',
    ),
    'GET /channel': standInPage('The Quillon channel', 'News of the wallet appear here.'),
    'GET /about': standInPage('Veskar', 'The maker of Quillon.'),
    'GET /about/cards': standInPage('Nuvela', 'Cards and accounts that are paid from your wallet.'),
    'GET /support-bot': standInPage('Quillon support', 'Here a bot takes questions, in a messenger.'),
    'GET /addresses/announcement': standInPage(
      'Wallets get a new address format',
      'An address that began with EQ now begins with UQ. Both lead to the same wallet.',
    ),
    'GET /addresses/proposal': standInPage(
      'Non-bounceable addresses for wallets',
      'A wallet shows its address without the bounce flag, so that a first payment stays with it. Contracts keep the flag.',
    ),
  },
});
