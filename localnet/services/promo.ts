/*
 * Offers a banner for a newsletter and serves the page that the banner opens. The two are separate
 * services on different hosts, and both take title, description and image from `product`, so they
 * agree. The banner is off until the control `promo` switches it on.
 */
import { z } from 'zod';
import { iconPath } from '../browser/drawings';
import { appOrigin } from '../hosts';
import { htmlPage } from '../pages/htmlPage';
import { readBody } from '../requests';
import { type Call, Refusal, service } from '../service';

const switching = z.object({ on: z.boolean() });
type State = z.infer<typeof switching>;

const product = {
  id: 'owl-letter',
  image: appOrigin('service') + iconPath('owl'),
  title: 'The Owl Letter',
  description: 'News of the wallet, once a month',
  url: `${appOrigin('page')}/promo`,
};

/** What the maker advertises on home. */
export const promo = service({
  name: 'promo',
  host: 'service',
  state: (): State => ({ on: false }),
  routes: {
    'GET /ads/banners': ({ state, query }) => {
      // Finds the first parameter that is absent or empty, and the refusal names that one. The
      // check comes before the switch, so an incomplete request fails even while the banner is
      // off.
      const missing = ['version', 'buildNumber', 'platform', 'language'].find((name) => !query.get(name));
      if (missing) throw new Refusal(400, `"${missing}" is missing`);
      return { product: state.on ? product : null };
    },
  },
  controls: { promo: (call: Call<State, State>) => Object.assign(call.state, readBody(switching, call)) },
});

/**
 * The button is looked up on `window`, and `?.` leaves the page working without it. The address
 * given to `assign` is just a query, so the path stays /promo.
 */
const script = `const button = window['main-button'];
button?.setParams({ text: 'Subscribe', textColor: '#ffffff', color: '#564ce2', isVisible: true, isActive: true });
// The app gives this page no interface to report by, and reads its address instead.
button?.onClick(() => location.assign('?subscribed=true&closeApp=true'));`;

export const promoPage = service({
  name: 'promoPage',
  host: 'page',
  state: () => null,
  routes: {
    'GET /promo': () =>
      htmlPage({
        title: product.title,
        style: 'body { padding-top: 96px; text-align: center } img { border-radius: 32px }',
        body: `<img src="${product.image}" width="128" alt=""><h2>${product.title}</h2><p>${product.description}</p>
<script>${script}</script>`,
      }),
  },
});
