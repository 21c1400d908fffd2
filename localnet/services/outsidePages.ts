import { service } from '../service';
import { textPage } from './website';

const standIn = (title: string, text: string) => () =>
  textPage({
    title,
    sections: [
      [title, text],
      ['This page', 'The local network serves it in place of the real one.'],
    ],
  });

/** Other people's pages that the settings lead to. */
export const outsidePages = service({
  name: 'outsidePages',
  host: 'service',
  state: () => null,
  routes: {
    'GET /store/ios': standIn('Quillon for iPhone', 'Here people get the app, and write what they think of it.'),
    'GET /store/android': standIn('Quillon for Android', 'Here people get the app, and read what others think of it.'),
    'GET /channel': standIn('The Quillon channel', 'News of the wallet appear here.'),
    'GET /about': standIn('Veskar', 'The maker of Quillon.'),
    'GET /about/cards': standIn('Nuvela', 'Cards and accounts that are paid from your wallet.'),
    'GET /support-bot': standIn('Quillon support', 'Here a bot takes questions, in a messenger.'),
    'GET /addresses/announcement': standIn(
      'Wallets get a new address format',
      'An address that began with EQ now begins with UQ. Both lead to the same wallet.',
    ),
    'GET /addresses/proposal': standIn(
      'Non-bounceable addresses for wallets',
      'A wallet shows its address without the bounce flag, so that a first payment stays with it. Contracts keep the flag.',
    ),
  },
});
