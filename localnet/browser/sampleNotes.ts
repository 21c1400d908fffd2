/*
 * Serves a small web app whose single page can play two parts: a site that offers a sign-in link,
 * or an app inside the wallet with buttons for a payment and a signature. The page is built as one
 * string, with its data written just before its script in the same module, so that the script can
 * read `given`. Two session routes back the sign-in: POST opens a session, and the page polls GET
 * until an address appears there.
 */
import { readFileSync } from 'node:fs';
import { beginCell } from '@/ton/cell/Builder';
import { appOrigin } from '../hosts';
import { htmlPage, scriptValue } from '../pages/htmlPage';
import { people } from '../people';
import { service } from '../service';
import { openSession, sessionAt } from '../services/connect';
import { sampleNotes } from './catalogue';
import { iconPath } from './drawings';

/**
 * Read once, when the module loads, so an edit to the page's script shows only after a restart.
 */
const script = readFileSync(new URL('./sampleNotesPage.js', import.meta.url), 'utf8');

const textCell = (text: string) => beginCell().storeStringTail(text).endCell().toBase64();

const style = `
  header { margin: 32px 0 24px; text-align: center }
  header img { width: 88px; border-radius: 22px }
  header h2 { margin-top: 8px }
  p { margin: 12px 0 }
  button { width: 100%; margin: 6px 0; padding: 14px; border: 0; border-radius: 14px; font: inherit; font-weight: 600; color: white; background: #564ce2 }
`;

/** A web app of the older protocol: a site that people sign in to, and inside the wallet an extension. */
export const sampleNotesSite = service({
  name: 'sampleNotes',
  host: 'extension',
  state: () => null,
  routes: {
    'GET /': () => {
      const given = {
        to: people.alice.wallet.address.toString(),
        textCell: textCell('Publish the note "Groceries"'),
        payloadCell: textCell('note 1'),
      };
      // Both sections start hidden, and the script uncovers the one that suits where the page
      // runs.
      const body = `<header><img alt="" src="${appOrigin('service')}${iconPath('owl')}"><h2>${sampleNotes.name}</h2></header>
<p id="status" role="status"></p>
<p id="address"></p>
<div id="outside" hidden>
  <p><a id="link"></a></p>
  <p><a id="walletLink" target="_blank">Open it in the wallet's web version</a></p>
</div>
<div id="inside" hidden>
  <button id="tx">Pay for storage</button>
  <button id="sign">Sign a note</button>
  <ul id="answers" aria-label="Answers"></ul>
</div>
<script type="module">const given = ${scriptValue(given)};\n${script}</script>`;
      return htmlPage({ title: sampleNotes.name, style, body });
    },
    'POST /sessions': ({ world }) => openSession(world, sampleNotes.url),
    'GET /sessions': ({ world, query }) => ({ address: sessionAt(world, query.get('session') ?? '')?.address ?? null }),
  },
});
