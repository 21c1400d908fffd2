/*
 * Holds two fixed lists of web apps and turns them into answers in the form that the service
 * sends. `answerOf` fills in the pictures, dates and addresses that an entry leaves out. An entry
 * without an address of its own leads to a page that `listedPages` makes from the same lists. Some
 * entries are expired, switched off, or limited to a region or to testnet, so that a reader of the
 * list has something to leave out.
 */
import { appOrigin } from '../hosts';
import { escapeHtml, htmlPage } from '../pages/htmlPage';
import { Refusal, service } from '../service';
import { bannerPath, iconPath } from './drawings';

const DAY = 86_400_000;

interface Shown {
  title: string;
  description: string;
  /** The avatar of its icon. Also names its page. */
  icon: string;
  /** Makes it a banner. */
  scene?: string;
  /** In place of a page that only presents it. */
  url?: string;
  weight?: number;
  /**
   * Sent as JSON text inside the answer, not as an object, and as null when there is none.
   */
  category?: object;
  /** Fields as the service sends them. */
  sent?: object;
  /**
   * Moves the end date to yesterday instead of a year ahead.
   */
  hasExpired?: boolean;
}

const defi = { id: 'defi', description: 'Swap, lend and earn', weight: 20 };
/**
 * This weight is text while the others are numbers. It is sent as it stands, so a reader has to
 * take both.
 */
const games = { id: 'games', description: 'For a minute or an evening', weight: '10' };
const samples = { id: 'samples', title: 'Try the wallet', description: 'These apps really connect', weight: 30 };

/**
 * `more` is spread last; with an empty object the app has neither banner nor category.
 */
const app = (icon: string, title: string, description: string, more: Partial<Shown>): Shown => ({
  icon,
  title,
  description,
  ...more,
});

// Not in the order in which the wallet shows them.
const own = [
  app('boat', 'Harbour Swap', 'Trade at the best tide', { scene: 'sea', weight: 2 }),
  app('rocket', 'Orbit', 'Chart the stars', { scene: 'space', weight: 3 }),
  app('sunflower', 'Seedling', 'Watch your coins grow', { scene: 'garden', weight: 1 }),

  app('fox', 'Fox Run', 'Outwit the hounds', { category: games, weight: 2 }),
  app('penguin', 'Ice Slide', 'A new puzzle every day', { category: games, weight: 1 }),
  app('frog', 'Lily Hop', 'Race your friends across the pond', { category: games, weight: 3 }),
  app('octopus', 'Eight Arms', 'The deep-sea card game', { category: games, weight: 4 }),
  app('snail', 'Slow Derby', 'Races that take a week', { category: games, weight: 5 }),
  app('rabbit', 'Burrow', 'Dig, build, trade', { category: games, weight: 6 }),
  app('planet', 'Tiny Worlds', 'A planet in your pocket', { category: games, weight: 7 }),

  app('bee', 'Hive', 'Pool your tokens with others', { category: defi, weight: 1 }),
  app('turtle', 'Shell Vault', 'Save slowly and surely', { category: defi, weight: 2 }),
  app('cactus', 'Desert Dollar', 'Only in the United States', {
    category: defi,
    weight: 3,
    sent: { regions_to_include: '["US","USA"]' },
  }),
  app('tulip', 'Tulpenmarkt', 'Only in Germany', {
    category: defi,
    weight: 3,
    sent: { regions_to_include: '["DE","DEU"]' },
  }),
  app('pineapple', 'Test Faucet', 'Only on testnet', { category: defi, weight: 4, sent: { is_test: true } }),
  app('iceCream', 'Summer Yield', 'Its time is over', { category: defi, hasExpired: true }),
  app('koala', 'Sleepy Loans', 'Switched off', { category: defi, sent: { enabled: false } }),

  app('flamingo', 'Sample app', 'Connects over TON Connect', { category: samples, url: `${appOrigin('webApp')}/` }),
  app('owl', 'Sample notes', 'Signs in with the older protocol', {
    category: samples,
    url: `${appOrigin('extension')}/`,
  }),

  app('cup', 'Tip Jar', 'Buy someone a coffee', {}),
];

/**
 * These share the pages of the list above, which are found by icon, so an icon must not occur in
 * both.
 */
const ofCardService = [
  app('balloon', 'Nuvela card', 'Pay with your coins anywhere', { scene: 'garden' }),
  app('cherries', 'Nuvela accounts', 'For everyday spending', { category: { id: 'services', weight: 5 } }),
];

/** Dates go by the real clock, as the app's do. */
function answerOf(list: Shown[], origin: string) {
  // Read once, so all the dates in one answer count from the same moment.
  const now = Date.now();
  // Ids count from 1 within each list, so they are unique in one answer but not across the two. A
  // scene gives a banner with the icon apart; without one, the icon is the main picture and
  // `icon_url` is null. `sent` comes last so that it can overrule a field, as `enabled: false`
  // does. A missing weight is left out once this becomes JSON.
  const banners = list.map(({ title, description, icon, scene, url, weight, category, sent, hasExpired }, index) => ({
    id: index + 1,
    weight,
    image_url: origin + (scene ? bannerPath(scene) : iconPath(icon)),
    icon_url: scene ? origin + iconPath(icon) : null,
    title,
    description,
    banner_type: scene ? 'bannerItem' : 'listItem',
    product_url: url ?? `${appOrigin('page')}/listed/${icon}`,
    start_date: now - 30 * DAY,
    expiration_date: hasExpired ? now - DAY : now + 365 * DAY,
    enabled: true,
    category: category ? JSON.stringify(category) : null,
    ...sent,
  }));
  return { banners };
}

/**
 * `origin` is the host for the pictures. It comes from the caller, while the addresses of pages
 * come from `appOrigin`.
 */
export const browserListings = (origin: string) => answerOf(own, origin);
export const nuvelaBrowserListings = (origin: string) => answerOf(ofCardService, origin);

/** Where the listings lead. */
export const listedPages = service({
  name: 'listedPages',
  host: 'page',
  state: () => null,
  routes: {
    'GET /listed/:icon': ({ parameters }) => {
      // Looks in both lists and doesn't check dates or switches, so an expired or disabled app
      // still has its page. `/listed/fox` finds Fox Run.
      const shown = [...own, ...ofCardService].find(({ icon }) => icon === parameters.icon);
      if (!shown) throw new Refusal(404, 'There is no such app');
      // The body is put together as markup, so the texts are escaped before they go into it.
      return htmlPage({
        title: shown.title,
        style: 'body { padding-top: 64px; text-align: center } img { width: 128px; border-radius: 32px }',
        body: `<img alt="" src="${appOrigin('service')}${iconPath(shown.icon)}">
<h2>${escapeHtml(shown.title)}</h2><p>${escapeHtml(shown.description)}</p>`,
      });
    },
  },
});
