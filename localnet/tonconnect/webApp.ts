/*
 * Serves a sample shop page that connects to a wallet, together with its icon and its manifests.
 * The page is one HTML text put together when the module loads: markup, the values in `given`,
 * then the scripts, all inline. The manifest chosen on the page decides what the wallet is told
 * about the app, and several of them are wrong on purpose, to show how a wallet takes that.
 */
import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { beginCell } from '@/ton/cell/Builder';
import { commentBody } from '@/ton/comment';
import { appOrigin } from '../hosts';
import { htmlPage, scriptValue } from '../pages/htmlPage';
import { people } from '../people';
import { Reply, service } from '../service';
import { drawIcon } from './icon';

const NAME = 'Sample app';

/** What the buttons send. */
const given = {
  bridge: `${appOrigin('service')}/tonconnect`,
  wallet: 'http://127.0.0.1:8081',
  alice: people.alice.wallet.address.toString({ bounceable: false }),
  boris: people.boris.wallet.address.toString({ bounceable: false }),
  comment: commentBody('Sample order').toBase64(),
  cell: beginCell().storeUint(0, 32).storeStringTail('Sample cell').endCell().toBase64(),
};

/**
 * The order matters: the transports use `nacl`, and app.js calls `window.openTransport` as it
 * loads. As plain scripts they share one global scope, so top-level names must not clash between
 * them. The files are read once, so a change to them shows only after this module is loaded again.
 */
const scripts = [
  createRequire(import.meta.url).resolve('tweetnacl/nacl-fast.min.js'),
  new URL('./page/transports.js', import.meta.url),
  new URL('./page/app.js', import.meta.url),
].map((path) => `<script>${readFileSync(path, 'utf8')}</script>`);

/**
 * The ids are what app.js looks up, and "connecting", "requests" and "rawButton" are also the keys
 * of its `buttons`; rename them in both places. The scripts stand last because app.js needs the
 * elements at once, and `given` comes before them because a restored session reads the bridge's
 * address while loading.
 */
const body = `<h1><img src="/icon.png" alt="">${NAME}</h1>
<p id="status" role="status">Not connected</p><p id="address"></p><p id="limit"></p><p id="proof"></p>
<h2>Connection</h2>
<div>
  <label>Manifest <select id="manifest">
    <option value="/tonconnect-manifest.json">good</option>
    <option value="/manifests/missing.json">missing</option>
    <option value="/manifests/wrong-shape.json">wrong shape</option>
    <option value="/manifests/no-scheme.json">no scheme</option>
    <option value="/manifests/card.json">in the name of the card service</option>
  </select></label>
  <label>Return to <input id="ret" value="back"></label>
</div>
<div id="connecting"></div>
<p><a id="open" target="_blank" hidden>Open in Quillon</a></p><code id="link"></code>
<h2>Requests</h2>
<div id="requests"></div>
<div>
  <label><input type="checkbox" id="overBridge" checked> Over the bridge</label>
  <label><input type="checkbox" id="follow"> Send upon the next answer</label>
</div>
<textarea id="raw" aria-label="Raw request" rows="2">{"method": "signData", "params": ["{}"]}</textarea>
<div id="rawButton"></div>
<h2>Answers</h2>
<ol id="answers" aria-label="Answers"></ol>
<script>const given = ${scriptValue(given)};</script>
${scripts.join('\n')}`;

const style = `
  h1 { display: flex; gap: 12px; align-items: center; margin: 16px 0 8px; font-size: 28px }
  h1 img { width: 40px; border-radius: 10px }
  h2 { margin: 20px 0 0; font-size: 15px; opacity: 0.6 }
  div { display: flex; flex-wrap: wrap; gap: 8px 12px; margin: 8px 0 }
  button { padding: 8px 14px; border: 0; border-radius: 12px; background: #7a48ea; color: white; font: inherit }
  input, select { font: inherit }
  #ret { width: 7em }
  textarea { box-sizing: border-box; width: 100% }
  code, ol, #address { font: 13px/18px monospace; overflow-wrap: anywhere }
  ol { padding-left: 24px }`;

/** A web app that speaks TON Connect as the usual library does, over the bridge or inside the wallet. */
export const webApp = service({
  name: 'webApp',
  host: 'webApp',
  // Nothing to remember here: the session and the waiting requests live in the browser's
  // `localStorage`.
  state: () => null,
  routes: {
    'GET /': () => htmlPage({ title: NAME, body, style }),
    'GET /icon.png': () => new Reply(200, drawIcon(), { 'Content-Type': 'image/png' }),
    'GET /tonconnect-manifest.json': ({ origin }) => ({ url: origin, name: NAME, iconUrl: `${origin}/icon.png` }),
    'GET /manifests/wrong-shape.json': () => ({ title: NAME }),
    'GET /manifests/card.json': () => ({
      url: appOrigin('card'),
      name: 'Nuvela',
      iconUrl: `${appOrigin('card')}/icon.svg`,
    }),
    'GET /manifests/no-scheme.json': ({ origin }) => ({
      url: new URL(origin).host,
      name: NAME,
      iconUrl: `${origin}/icon.png`,
    }),
  },
});
