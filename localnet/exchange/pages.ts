/*
 * Serves the web pages that stand for the exchange's site, a shop that sells coins for a card, and
 * a web app that swaps through a bridge in the page. The services keep no state of their own: the
 * tracking page reads and pays orders that the relay holds. The start pages print the query they
 * were opened with, so that it can be checked on the screen.
 */
import { appOrigin } from '../hosts';
import { escapeHtml, htmlPage, scriptValue } from '../pages/htmlPage';
import { people } from '../people';
import { type Call, service } from '../service';
import { textPage } from '../services/website';
import { hasChainHere } from './market';
import { isUnpaid } from './orders';
import { orderNamed, payElsewhere } from './relay';

const style = `
  body { background: light-dark(white, black) }
  h1 { margin: 64px 0 0; font-size: 28px; line-height: 32px }
  nav { display: flex; flex-wrap: wrap; gap: 8px; margin: 24px 0 8px }
  button, a { padding: 8px 14px; border: 0; border-radius: 12px; background: #8883; color: inherit; font: inherit }
  ul, output { display: block; margin: 0; padding: 0; list-style: none; font: 13px/18px monospace; overflow-wrap: anywhere }`;

/**
 * Both arguments go in as HTML, so text that comes from a request has to be escaped before, as
 * `parametersOf` does.
 */
const page = (title: string, body: string) => htmlPage({ title, style, body: `<h1>${title}</h1>${body}` });

const parametersOf = ({ query }: Call<null>) =>
  `<h2>Parameters</h2><ul>${[...query].map((pair) => `<li>${escapeHtml(pair.join('='))}</li>`).join('')}</ul>`;

/**
 * Gives back a handler, not a page. The two made from it are shared by the three services, and
 * each request builds its page anew.
 */
const paper = (title: string) => () =>
  textPage({ title, sections: [[title, "The local network serves this in place of the partner's document."]] });
const [terms, privacy] = [paper('Terms of Use'), paper('Privacy Policy')];

/**
 * The lookup reviews the deposits first, so the status shown is current, and an unknown id ends in
 * a 404. The button appears under the same two conditions that `payElsewhere` demands, so the form
 * isn't offered where its post would be refused.
 */
function tracking({ world, parameters }: Call<null>) {
  const order = orderNamed(world, parameters.id!);
  const pay = isUnpaid(order) && !hasChainHere(order.from);
  return page(
    `Order ${order.id}`,
    `<h2>Status</h2><p role="status">${order.status}</p>
<h2>Deposit</h2><p>${order.quote.amountFrom} ${order.from.name} to ${order.payinAddress}</p>
${pay ? '<form method="post"><nav><button>Pay the deposit</button></nav></form>' : ''}`,
  );
}

/** The exchange's own site. */
export const exchangeSite = service({
  name: 'exchangeSite',
  host: 'exchange',
  state: () => null,
  routes: {
    'GET /': (call) => page('Exchange widget', `${parametersOf(call)}<nav><a href="/rates">Rates</a></nav>`),
    'GET /rates': () => page('Rates', '<p>The second page of the widget.</p>'),
    'GET /terms-of-use': terms,
    'GET /privacy-policy': privacy,
    'GET /track/:id': tracking,
    'POST /track/:id': (call) => {
      // Only marks the deposit as paid. The lookup inside `tracking` then reviews the order, so
      // the answer already shows `confirming` and no button; while the exchange is paused it still
      // shows the old status.
      payElsewhere(orderNamed(call.world, call.parameters.id!));
      return tracking(call);
    },
  },
});

/** Sells coins for a bank card. */
export const buyPage = service({
  name: 'buyPage',
  host: 'buyPage',
  state: () => null,
  routes: {
    'GET /': (call) => page('Buy with a card', parametersOf(call)),
    'GET /policy/term-of-use.pdf': terms,
    'GET /policy/privacy.pdf': privacy,
  },
});

const pool = people.alice.wallet.address.toString({ bounceable: false });

/**
 * Without a bridge the configuration reads `null`, and with one it shows the data alone, since
 * `JSON.stringify` leaves functions out. The amount is in nanotons, so it is 1 TON, the same as in
 * the transfer link. `valid_until` is computed at the click, which gives the full 300 seconds
 * however long the page has been open.
 */
const swapScript = `
  const bridge = window['quillon-bridge'];
  const show = (id, value) => (document.getElementById(id).textContent = JSON.stringify(value));
  show('configuration', bridge ?? null);
  document.querySelector('button').onclick = () => {
    const messages = [{ address: ${scriptValue(pool)}, amount: '1000000000' }];
    bridge.call('send', { valid_until: Math.floor(Date.now() / 1000) + 300, messages }, (answer) => show('answer', answer));
  };`;

/** A web app that swaps on the chain. Its pool is Alice. */
export const swapPage = service({
  name: 'swapPage',
  host: 'swapPage',
  state: () => null,
  routes: {
    'GET /': (call) =>
      page(
        'Swap page',
        `${parametersOf(call)}
<h2>Bridge</h2><output id="configuration" aria-label="Configuration"></output>
<nav><button>Send</button><a href="${appOrigin('foreignPage')}/">Foreign link</a>
<a href="ton://transfer/${pool}?amount=1000000000">Transfer link</a><a href="/?closeApp=true">Close</a></nav>
<output id="answer" aria-label="Answer"></output><script>${swapScript}</script>`,
      ),
    'GET /docs/term-of-use.pdf': terms,
    'GET /docs/privacy.pdf': privacy,
  },
});
