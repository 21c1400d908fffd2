/*
 * Measures the support chat: whether its code stays out of the way to home, what one chunk or one
 * typed letter draws in a long conversation, and whether closing the modal closes its connection.
 * The first part uses the published build in a browser of its own, the rest the stage's page.
 * There the conversation is filled first and the profiler started after it, and `callsFor` then
 * counts calls by function name around a single action.
 */
import { openEnrolledHome, switchMode } from '../e2e/support/card';
import { chatField, chatTab, conversation, expectGreeting, say } from '../e2e/support/chat';
import { rememberWallets } from '../e2e/support/device';
import { press } from '../e2e/support/screen';
import { sampleWallets } from '../localnet/people';
import { hostRules } from '../localnet/start';
import { openBrowser, phone } from '../scripts/browser';
import { buildWeb } from '../scripts/bundle';
import { serveApp } from '../scripts/serve';
import { row } from './shared/report';
import { openStage } from './shared/stage';

const stage = await openStage();
const { control, urls } = stage.localnet;
const { wallet, keys } = sampleWallets.v5R1;

row('', 'measured', 'expected');

// Only the published build has files that load on demand.
const folder = await buildWeb();
const [app, browser] = await Promise.all([serveApp(async () => folder), openBrowser(hostRules(urls))]);
const home = await browser.newPage({ viewport: phone });
const scripts: Promise<string>[] = [];
// Listens before the page loads. The bodies are read later, so promises are collected.
home.on('response', (response) => response.url().endsWith('.js') && scripts.push(response.text()));
await rememberWallets(home, [wallet.address.toString()], keys.publicKey);
await home.goto(app.url);
await home.getByText('Wallet 1').waitFor();
// Three more seconds, so that a script fetched soon after home appears is counted as well.
await stage.requestsAfter(() => home.waitForTimeout(3000));
const ofChat = (await Promise.all(scripts)).filter((source) => /tryAllTransports|veskar_not_bad/.test(source));
row('Scripts with the socket client or the stickers, up to home', ofChat.length, 0);
await Promise.all([browser.close(), app.close()]);

const page = await stage.newPage();
// An answer's end follows its last chunk at once, and must not be counted with it.
await page.addInitScript(() => {
  // Wraps the browser's own setter, so each handler that is assigned to `onmessage` gets a filter
  // in front. For a frame with "stream_end" the left side is true and `hear` isn't called; other
  // frames go through. It has to be in place before the app opens its socket.
  const { set } = Object.getOwnPropertyDescriptor(WebSocket.prototype, 'onmessage')!;
  Object.defineProperty(WebSocket.prototype, 'onmessage', {
    set(hear: (event: MessageEvent) => void) {
      set!.call(this, (event: MessageEvent) => String(event.data).includes('"stream_end"') || hear(event));
    },
  });
});
await page.clock.install({ time: new Date() });
await openEnrolledHome((name) => stage.open(page, name));
await switchMode(page);
await chatTab(page).click();
await expectGreeting(page);
// Rounds 1 to 49 add a question and an answer each, 98 messages. The greeting and the later "Why?"
// come on top.
for (let round = 1; round < 50; round++) {
  // The answer is laid ready before the question goes out, and the next round waits until it
  // shows, so answers can't overtake each other.
  await control.chatAnswer({ text: `**Answer ${round}** <tx amount="1" currency="EUR"/>`, whole: true });
  await say(page, `Question ${round}`);
  await conversation(page).getByText(`Answer ${round}`, { exact: true }).waitFor();
}

const profiler = await page.context().newCDPSession(page);
await profiler.send('Profiler.enable');
await profiler.send('Profiler.startPreciseCoverage', { callCount: true });

/** Memoized components have no name in a commit, so the engine counts the calls. */
async function callsFor(cause: () => Promise<unknown>) {
  // Late drawings of earlier steps end in this pause, and the coverage taken next is thrown away,
  // which sets the counters to zero.
  await page.waitForTimeout(1500);
  await profiler.send('Profiler.takePreciseCoverage');
  await cause();
  await page.waitForTimeout(500);
  const { result } = await profiler.send('Profiler.takePreciseCoverage');
  const functions = result.flatMap(({ functions }) => functions);
  // Returns a lookup and not a number, so that one measurement can answer for several functions,
  // as `forChunk` does. Functions of the same name are added up.
  return (name: string) =>
    functions.reduce((sum, { functionName, ranges }) => sum + (functionName === name ? ranges[0]!.count : 0), 0);
}

// Two letters are there already, so the measured one is an ordinary letter and not the first in an
// empty field.
await chatField(page).fill('Wh');
const forLetter = await callsFor(() => page.keyboard.type('y'));
// The answer stops after "The first tw" until `chatRelease`. Only the rest, "and the next",
// arrives while calls are counted.
await control.chatAnswer({ text: 'The first twand the next', holdAfter: 2 });
await say(page, 'Why?');
await conversation(page).getByText('The first tw').waitFor();
const forChunk = await callsFor(async () => {
  await control.chatRelease();
  await conversation(page).getByText('and the next').waitFor();
});
row('Among 100 messages: bubbles drawn for one chunk', forChunk('AIChatMessageBubble'), 1);
row('  Texts parsed for it', forChunk('parseAIMarkupWithOrder'), 1);
row('Bubbles drawn for a typed letter', forLetter('AIChatMessageBubble'), 0);

for (let round = 0; round < 10; round++) {
  await page.evaluate(() => testHook.open('NuvelaAIChat'));
  // The tab holds one connection, and the modal must have its own before it is closed. Otherwise a
  // round could end with nothing to close.
  while ((await control.chatLog()).connections.length < 2) await page.waitForTimeout(50);
  await press(page, 'Close');
  await page.waitForTimeout(500);
}
// One is left, the tab's. If each modal left its connection open, there would be eleven.
row('Open connections after the modal has closed ten times', (await control.chatLog()).connections.length, 1);

await stage.close();
