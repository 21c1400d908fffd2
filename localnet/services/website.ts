/*
 * Serves fixed pages of text as HTML. A route picks a title and sections from the constants here,
 * `textPage` joins them into a body, and `htmlPage` makes the reply. The Ledger and legal pages
 * have texts of their own, while the other routes get a short placeholder from `standInPage`. The
 * only input from a request is the name of the legal page.
 */
import { htmlPage } from '../pages/htmlPage';
import { Refusal, type Reply, service } from '../service';

/**
 * Sections appear in the order of the array.
 */
interface Page {
  title: string;
  sections: [heading: string, text: string][];
}

/**
 * Each key is the last part of the path, as in /legal/terms, so a new entry needs no new route.
 */
const legal: Record<string, Page> = {
  privacy: {
    title: 'Privacy Policy',
    sections: [
      [
        'Your keys',
        'Your recovery phrase is made on your phone and never leaves it. Nobody else can read or restore it.',
      ],
      [
        'What the chain shows',
        'Addresses, balances and transfers stand on a public chain, where anyone can read them.',
      ],
      ['This page', 'The local network serves it in place of the published policy.'],
    ],
  },
  terms: {
    title: 'Terms of Service',
    sections: [
      ['Your wallet', 'You alone hold your keys. Keep the recovery phrase safe: without it a lost wallet stays lost.'],
      ['Transfers', 'A transfer that has reached the chain can not be taken back.'],
      ['This page', 'The local network serves it in place of the published terms.'],
    ],
  },
};

/**
 * The step numbers are part of the headings, because `textPage` adds none.
 */
const ledgerGuide: Page = {
  title: 'Connect a Ledger',
  sections: [
    ['1. Install the TON app', 'Install it on your Ledger with Ledger Live. Quillon needs version 2.4.1 or later.'],
    ['2. Connect', 'Unlock the device and open the TON app. Use Bluetooth, or on Android a USB cable.'],
    ['3. Choose an account', 'Compare its address with the one on the device, and approve it there.'],
    ['4. Read before you sign', 'The device shows each payment as it will be signed. Your keys never leave it.'],
  ],
};

/**
 * Gives a handler, not a reply, so that it can stand directly in the route table. The title serves
 * twice, for the page and for its first heading.
 */
export const standInPage = (title: string, text: string) => (): Reply =>
  textPage({
    title,
    sections: [
      [title, text],
      ['This page', 'The local network serves it in place of the real one.'],
    ],
  });

/** What the maker publishes for people to read. */
export const website = service({
  name: 'website',
  host: 'service',
  state: () => null,
  routes: {
    'GET /ledger': () => textPage(ledgerGuide),
    'GET /staking/pool/nominators': standInPage('Nominators', 'Pools that are open to everyone.'),
    'GET /staking/pool/zadaduriz': standInPage('Zadaduriz', 'Pools that a partner runs, open to everyone.'),
    'GET /staking/pool/club': standInPage('Club pools', 'Pools for the members of the club.'),
    'GET /staking/pool/team': standInPage('Team pools', 'Pools without a fee, for the team.'),
    'GET /staking/liquid': standInPage('Liquid staking', 'Stake REZA, and hold daROD that you can pass on.'),
    'GET /club': standInPage('The club', 'Here people become members.'),
    'GET /jobs': standInPage('Work with us', 'Here the maker lists its job offers.'),
    'GET /legal/:page': ({ parameters }) => {
      // A Map finds only the object's own keys. Indexing `legal` directly with "constructor" would
      // find an inherited member instead of leading to the 404.
      const page = new Map(Object.entries(legal)).get(parameters.page!);
      if (!page) throw new Refusal(404, 'There is no such page');
      return textPage(page);
    },
  },
});

/** The texts go in as they stand: none may come from outside. */
export function textPage({ title, sections }: Page): Reply {
  // Nothing is escaped, so a text with "<" or "&" has to be written as HTML already. The empty
  // separator keeps the commas of a joined array out of the page.
  const body = sections.map(([heading, text]) => `<h2>${heading}</h2><p>${text}</p>`).join('');
  return htmlPage({ title, body });
}
