/*
 * Opens a test page in the app's browser and measures two things: how many components its messages
 * make the app draw, and whether it is loaded just once while the user connects a wallet and sends
 * a transaction. Each answer of the page is awaited before the next step, since sending needs the
 * connection.
 */
import { fillDevice } from '../e2e/support/device';
import { answerIn, openBrowserScreen, pressOnSite, siteFrame } from '../e2e/support/pages';
import { button } from '../e2e/support/screen';
import { confirmPayment } from '../e2e/support/send';
import { approve } from '../e2e/support/webApp';
import { samplePhrase } from '../localnet/sample';
import { appOrigin } from '../localnet/service';
import { noteCommits, takeDrawn } from './shared/commits';
import { row } from './shared/report';
import { openStage } from './shared/stage';

const stage = await openStage();
const page = await stage.newPage();
// Typing a PIN code moves the clock, which would else begin in 1970.
await page.clock.install({ time: new Date() });
const openPage = (name: string) => stage.open(page, name);
await fillDevice(openPage, { wallets: [{ phrase: samplePhrase }] });
await noteCommits(page);
await openPage('app');

let documents = 0;
page.on('request', (request) => {
  // Counts only documents of the test page, not the app's own.
  if (request.resourceType() === 'document' && request.url().startsWith(appOrigin('page'))) documents++;
});
const answer = (text: string) => answerIn(page, 'TON Connect').getByText(text).waitFor({ state: 'attached' });

row('', 'measured', 'expected');

await openBrowserScreen(page, { engine: 'ton-connect', useMainButton: true });
await button(page, 'Press me').waitFor();
// Lets the opening come to rest, so that its drawing isn't counted for the messages.
await stage.requestsAfter(() => page.waitForTimeout(2000));

/** The components that are drawn for so many messages of the page. */
async function drawnFor(script: string): Promise<number> {
  await takeDrawn(page);
  // The braces give each script a scope of its own. Without them the second call would declare
  // `button` again and throw.
  await stage.requestsAfter(() => siteFrame(page).evaluate(`{ const button = window['main-button']; ${script} }`));
  return (await takeDrawn(page)).length;
}
/**
 * Twenty rounds of five calls make 100 messages. They repeat the text that the button already
 * shows.
 */
const repetitions = `for (let round = 0; round < 20; round++) {
  button.show();
  button.setText('Press me');
  button.setParams({ text: 'Press me', textColor: '#ffffff', color: '#0a7d4b', isVisible: true, isActive: true });
  ReactNativeWebView.postMessage('{"data":{"name":"backPolicy","args":{"backPolicy":"back"}}}');
  ReactNativeWebView.postMessage('Nobody knows this one');
}`;
row('Components drawn for 100 page messages that change nothing', await drawnFor(repetitions), 0);
row("  For one that changes the button's text", await drawnFor(`button.setText('Pay')`));

await stage.localnet.control.pace({ ms: 300 });
await pressOnSite(page, 'Connect');
await approve(page, 'Connect');
await button(page, 'Go back to Test page').click();
await answer('"event":"connect"');
await pressOnSite(page, 'Send transaction');
await confirmPayment(page);
await answer('"result"');
// The one is the opening itself. A second would mean that the page lost its state on the way.
row('Documents loaded while opening, connecting and sending', documents, 1);

await stage.close();
