/*
 * Serves a page for trying out the wallet's bridges, under three hosts that differ in name and
 * origin. The HTML carries a first script that notes which injected objects exist, then the data
 * for the buttons, then the button script itself, which relies on both. Other routes supply what
 * those buttons and links ask for: Solana requests built on the chain's current blockhash, a
 * redirect, a plain page without the bootstrap, and a manifest that names the host it was asked
 * from.
 */
import { readFileSync } from 'node:fs';
import { getBase64EncodedWireTransaction } from '@solana/kit';
import { toBase64 } from '@/ton/bytes';
import { beginCell } from '@/ton/cell/Builder';
import { commentBody } from '@/ton/comment';
import { appOrigin, type Host } from '../hosts';
import { people } from '../people';
import { Refusal, Reply, service } from '../service';
import { signedBy, solTransfer, treasury, unsignedTransaction } from '../solana/payers';
import { solanaChain } from '../solana/SolanaChain';
import { solanaPeople } from '../solana/seed';
import type { World } from '../world';
import { htmlPage, scriptValue } from './htmlPage';

/**
 * Needs an entry for each host of the service below: the page's title and heading and the
 * manifest's name are read from here without a check.
 */
const names: Partial<Record<Host, string>> = {
  page: 'Test page',
  allowedPage: 'Allowed site',
  foreignPage: 'Foreign site',
};

const textCell = (text: string) => beginCell().storeStringTail(text).endCell().toBase64();

/** What the test page's buttons send. */
export const given = {
  recipient: people.alice.wallet.address.toString({ bounceable: false }),
  comment: commentBody('From the test page').toBase64(),
  toSign: { textCell: textCell('I have read the test page'), payloadCell: textCell('Its payload') },
  sites: Object.fromEntries(
    (['webApp', 'page', 'allowedPage', 'foreignPage'] as const).map((host) => [host, appOrigin(host)]),
  ),
};

/** The sample wallet pays Alice: 0.1 SOL in a bare message, or 0.2 SOL in a transaction that the page has signed as payer. */
function solanaRequests(world: World) {
  const { me, alice } = solanaPeople;
  const { blockhash } = solanaChain(world);
  const legacy = unsignedTransaction(me.address, blockhash, [solTransfer(me.address, alice.address, 100_000_000n)]);
  // The treasury pays the fee but the money leaves `me`, so two signatures are needed. `signedBy`
  // adds the treasury's, and the wallet's own is still to come.
  const sponsored = unsignedTransaction(
    treasury.address,
    blockhash,
    [solTransfer(me.address, alice.address, 200_000_000n)],
    0,
  );
  // The two differ in form: `message` is the message bytes alone, `transaction` is the wire form,
  // which has room for signatures before the message.
  return {
    message: toBase64(Uint8Array.from(legacy.messageBytes)),
    transaction: getBase64EncodedWireTransaction(signedBy(treasury, sponsored)),
  };
}

/**
 * Runs ahead of the page's other scripts, so it lists only what was injected before them. Its
 * top-level `found` is visible to the later script. An object `quillon` that holds `tonconnect`
 * gives both "quillon" and "quillon.tonconnect".
 */
const firstScript = `const found = [
  ...Object.keys(window).filter((name) => /^(quillon|dapp-|main-button$|status-bar$|toaster$)/.test(name)),
  ...Object.keys(window.quillon ?? {}).map((name) => 'quillon.' + name),
];`;

/**
 * Read once, when the module loads: an edit of the script shows after a restart.
 */
const script = readFileSync(new URL('./testPage.js', import.meta.url), 'utf8');

const style = `
  body { padding-bottom: 96px; background: light-dark(white, black) }
  h1 { margin: 16px 0 0; font-size: 28px; line-height: 32px }
  h2 { margin: 16px 0 6px; font-size: 15px; opacity: 0.6 }
  section div { display: flex; flex-wrap: wrap; gap: 8px }
  button, a { padding: 6px 12px; border: 0; border-radius: 12px; background: #8883; color: inherit; font: inherit }
  output:not(:empty) { display: block; margin-top: 6px; font: 13px/18px monospace; overflow-wrap: anywhere }`;

/** The same page on three origins: a web app's own, one that the wallet allows beside it, and a stranger's. */
export const testSites = service({
  name: 'testSites',
  host: ['page', 'allowedPage', 'foreignPage'],
  state: () => null,
  routes: {
    'GET /': ({ host }) =>
      htmlPage({
        title: names[host]!,
        style,
        body: `<script>${firstScript}</script><h1>${names[host]}</h1>
<script>const given = ${scriptValue(given)};\n${script}</script>`,
      }),
    'GET /plain': () => htmlPage({ title: 'Plain page', body: '<h2>Plain page</h2>', hasBootstrap: false }),
    'GET /solana-requests': ({ world }) => solanaRequests(world),
    'GET /redirect': ({ query }) => {
      // `URL.parse` gives null where the constructor would throw. A missing `to` and a relative
      // one such as "/plain" both end in the 400.
      const target = URL.parse(query.get('to') ?? '');
      if (!target) throw new Refusal(400, '"to" is no address');
      return new Reply(302, '', { Location: target.href });
    },
    'GET /tonconnect-manifest.json': ({ host, origin }) => ({
      url: origin,
      name: names[host],
      iconUrl: `${origin}/icon.svg`,
    }),
    'GET /icon.svg': () => new Reply(200, icon, { 'Content-Type': 'image/svg+xml' }),
  },
});

/**
 * Declared after the service that uses it, which works because the route reads it only when a
 * request comes.
 */
const icon = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64"><path fill="#0a7d4b" d="M0 0h64v64H0z"/>
<path fill="none" stroke="#fff" stroke-width="6" stroke-linecap="round" d="M20 21h24M32 21v24"/></svg>`;
