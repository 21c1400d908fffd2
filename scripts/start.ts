import { spawn } from 'node:child_process';
import { createInterface } from 'node:readline';
import { people } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import './endWithParent';
import { needLocalnet } from './needLocalnet';
import { environment, root } from './run';

const urls = await needLocalnet();

const lunch = `ton://transfer/${people.alice.wallet.address}?amount=2000000000&text=Lunch`;

/** The first bundles take a while, so they are made before the browser asks: the start, then all later screens. */
async function bundleAhead(address: string): Promise<void> {
  const read = async (path: string) =>
    (await fetch(new URL(path, address), { headers: { accept: 'text/html' } })).text();
  const script = /<script src="([^"]+)"/.exec(await read('/'))?.[1];
  const later = script && /"([^"]+\/laterScreens\.bundle\?[^"]+)"/.exec(await read(script))?.[1];
  if (later) await read(later);
}

const bundler = spawn('expo', ['start', '--localhost', '--port', '8081'], {
  cwd: root,
  // Headless: no download of developer tools at each start.
  env: environment({ EXPO_UNSTABLE_HEADLESS: '1' }),
  stdio: ['ignore', 'pipe', 'pipe'],
});
process.once('exit', () => bundler.kill());

// The bundler greets with a page of its own. It is shown only when the start fails; from then on all lines matter.
const greeting: string[] = [];
let isReady = false;
for (const stream of [bundler.stdout, bundler.stderr]) {
  createInterface({ input: stream }).on('line', (line) => {
    if (isReady) {
      if (line.trim()) console.log(line);
    } else if (line.startsWith('Logs for your project')) {
      isReady = true;
      console.log(`
  Quillon          http://127.0.0.1:8081
  Sample web app   ${urls.webApp}
  Sample notes     ${urls.extension}
  Local network    ${[urls.service, urls.mainnet, urls.testnet].join('  ')}
  Test Ledger      ${urls.service}/hardware

  A wallet to try, with test money. Everybody knows these words: use them nowhere else.

  ${samplePhrase}

  Of its two wallets, W5 has the money and the tokens, and v4R2 the stakes. Tap the wallet's name to switch.
  Escape is the back key. Ctrl-C ends everything.

  A link that pays Alice:
  http://127.0.0.1:8081/?link=${encodeURIComponent(lunch)}

  A shop's bill on Solana:
  http://127.0.0.1:8081/?link=solana:${urls.service}/solana-shop/order

  The page is being built, which takes a minute or two the first time...
`);
      bundleAhead('http://127.0.0.1:8081').then(
        () => console.log('  The page is ready.'),
        () => {},
      );
    } else greeting.push(line);
  });
}
bundler.once('close', (code) => {
  if (!isReady) console.error(greeting.join('\n'));
  process.exit(code ?? 1);
});
