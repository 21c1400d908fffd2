/*
 * Measures what the stickers and their player cost. A page on the published build first gathers
 * the scripts that arrive on the way to home, and the rows tell whether the player or a sticker's
 * document is among them. A second page opens the gallery and counts frames and drawn components,
 * once for a player in sight and once for one out of sight. The gzipped size of each document
 * comes last and needs no page.
 */
import { gzipSync } from 'node:zlib';
import { SupportedStickers } from '@/ui/animations/stickers/SupportedStickers';
import { animations } from '../e2e/support/animations';
import { rememberWallets } from '../e2e/support/device';
import { openSection } from '../e2e/support/screen';
import { sampleWallets } from '../localnet/people';
import { buildWeb } from '../scripts/bundle';
import { serveApp } from '../scripts/serve';
import { noteCommits, takeDrawn } from './shared/commits';
import { row } from './shared/report';
import { openStage } from './shared/stage';

const stage = await openStage();

// Only the published build is split into files.
const app = await serveApp(buildWeb);
const home = await stage.newPage();
await rememberWallets(home, [sampleWallets.v5R1.wallet.address.toString()]);
const scripts: Promise<{ url: string; text: string }>[] = [];
// This must hear responses before `goto`, or the first scripts are missed. The texts arrive later,
// so their promises are kept and awaited together.
home.on('response', (answer) => {
  if (answer.request().resourceType() === 'script')
    scripts.push(answer.text().then((text) => ({ url: answer.url(), text })));
});
await home.goto(app.url, { timeout: 0 });
await home.getByText('Wallet 1').first().waitFor();
const loaded = await Promise.all(scripts);
const isLoaded = (name: string) =>
  loaded.some(({ text }) => new RegExp(`lottieDocument\\)\\(\\{name:["']${name}["']`).test(text));
// The proof that the pattern still fits the bundle: without one known match, the zero expected for
// stickers would mean nothing.
if (!isLoaded('sand clock')) throw new Error('Documents are not recognised in the scripts');
row('Requests for the player on the way to home', loaded.filter(({ url }) => url.includes('lottie')).length, 0);
row(
  "Stickers in the first screen's scripts",
  [...SupportedStickers.values()].filter(({ nm }) => isLoaded(nm)).length,
  0,
);
await home.close();
await app.close();

const page = await stage.newPage();
await noteCommits(page);
await stage.open(page, 'gallery');
await openSection(page, 'Animations');
await page.getByTestId('stake').locator('svg').waitFor();
await page.waitForTimeout(4000);

const framesInASecond = (name: string) =>
  page.getByTestId(name).evaluate(async (player) => {
    let frames = 0;
    // The observer calls back once for a batch of changes, so a frame that sets many attributes
    // counts as one.
    new MutationObserver(() => frames++).observe(player, { attributes: true, subtree: true });
    await new Promise((done) => setTimeout(done, 1000));
    return frames;
  });

// Empties the list, so that the next call returns what was drawn during the measured second alone.
await takeDrawn(page);
row('Frames in a second, of a player in sight', await framesInASecond('sand clock'));
row('Components drawn in that second', (await takeDrawn(page)).length, 0);
row('Frames in a second, of a player out of sight', await framesInASecond('stake'), 0);
await stage.close();

for (const { source } of animations) row(`Gzipped bytes of "${source.nm}"`, gzipSync(JSON.stringify(source)).length);
