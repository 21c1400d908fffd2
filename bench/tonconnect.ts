/*
 * Measures TON Connect on a device with 10 wallets of 20 sessions each: open bridge streams, draws
 * caused by heartbeats, storage writes for a request, and key agreements for a run of messages.
 * The sessions are made here and planted in local storage before the app starts. The script
 * therefore holds the keys of both ends and can play the connected apps, sending encrypted
 * requests through `ask`. Draws, writes and calls add up between readings, so each is emptied
 * before the step it should measure.
 */
import { createHash } from 'node:crypto';
import { Address } from '@/ton/address';
import { SessionCrypto } from '@/tonconnect/sessionBox';
import { rememberWallets } from '../e2e/support/device';
import { noteCommits, takeDrawn } from './shared/commits';
import { row } from './shared/report';
import { countOf, openStage } from './shared/stage';

declare global {
  var writtenKeys: string[];
}

const count = (length: number) => Array.from({ length }, (_, index) => index);
const wallets = count(10).map((index) => `${new Address(0, new Uint8Array(32).fill(index + 1))}`);
/**
 * Each session has a key pair for either end. The device is given the wallet's pair and only the
 * session id of the app.
 */
const sessions = wallets.map(() => count(20).map(() => ({ wallet: new SessionCrypto(), app: new SessionCrypto() })));

/** As plain text, which the app reads too. */
const entries = wallets.flatMap((address, index) => {
  const records = sessions[index]!.map(({ wallet, app }, number) => {
    const url = `https://app${number}.test`;
    // The hash of the address ties the two entries together: the connection and the app's record
    // are stored under the same key.
    const key = createHash('sha256').update(url).digest('base64url');
    const remote = { type: 'remote', sessionKeyPair: wallet.keyPair(), clientSessionId: app.sessionId, replyItems: [] };
    const record = { url, name: `App ${number}`, iconUrl: '', manifestUrl: '', autoConnectDisabled: false, date: 0 };
    return { connections: [key, [remote]], app: [key, record] };
  });
  return [
    [`${address}/connectConnectedApps`, Object.fromEntries(records.map(({ connections }) => connections))],
    [`${address}/tonconnect.extensions`, Object.fromEntries(records.map(({ app }) => app))],
  ];
});

const stage = await openStage({ isDevelopment: true });
const { control, urls } = stage.localnet;
const page = await stage.newPage();
await rememberWallets(page, wallets);
await noteCommits(page);
// This function runs inside the page and cannot see the variables here, so the entries are passed
// as an argument.
await page.addInitScript((entries) => {
  for (const [key, value] of entries) localStorage.setItem(`quillon/persistence/${key}`, JSON.stringify(value));
  globalThis.writtenKeys = [];
  // The wrapper comes after the entries are planted, so these do not count as writes of the app.
  const { setItem } = Storage.prototype;
  Storage.prototype.setItem = function (key, text) {
    globalThis.writtenKeys.push(key);
    setItem.call(this, key, text);
  };
}, entries);
const profiler = await page.context().newCDPSession(page);
await profiler.send('Profiler.enable');
await profiler.send('Profiler.startPreciseCoverage', { callCount: true });

/** Since the last time that any were counted. */
async function callsOf(name: string): Promise<number> {
  const { result } = await profiler.send('Profiler.takePreciseCoverage');
  const found = result.flatMap(({ functions }) => functions.filter(({ functionName }) => functionName === name));
  // The first range spans the whole function, so its count is the number of calls. Functions that
  // share the name are added up.
  return found.reduce((sum, { ranges }) => sum + ranges[0]!.count, 0);
}

async function ask({ wallet, app }: (typeof sessions)[number][number], id: number): Promise<void> {
  const request = { method: 'signData', params: [JSON.stringify({ type: 'text', text: 'Hello' })], id };
  // The message is encrypted for the wallet's session id, and the query names the app as sender
  // and the wallet as receiver.
  const body = app.encrypt(JSON.stringify(request), wallet.sessionId);
  const query = `client_id=${app.sessionId}&to=${wallet.sessionId}&ttl=300`;
  await fetch(`${urls.service}/tonconnect/message?${query}`, { method: 'POST', body });
}

row('With 10 wallets of 20 sessions', 'measured', 'expected');
await stage.requestsAfter(async () => {
  await stage.open(page, 'app');
  await page.getByText('Wallet 1').waitFor();
});
const streams = await control.bridgeStreams();
row('Open streams', streams.length, 1);
// 20 of the 200 sessions are expected, as many as one wallet has.
row('  Sessions in them', streams.flat().length, 20);

await takeDrawn(page);
await stage.requestsAfter(async () => {
  for (const _ of count(100)) await control.heartbeat();
});
row('Components drawn for 100 heartbeats', (await takeDrawn(page)).length, 0);

await page.evaluate(() => globalThis.writtenKeys.splice(0));
await stage.requestsAfter(() => ask(sessions[0]![0]!, 0));
await page.getByText('Signature request').waitFor();
const written = await page.evaluate(() => globalThis.writtenKeys);
const eventIds = countOf(written, 'connect_last_event_id');
// Event ids are taken out of the total and get a row of their own: two writes, one of them an
// event id, give 1 and 1.
row('Entries written for one new request', written.length - eventIds, 1);
row('  And event ids', eventIds, 1);

// This call only resets the counts, so that agreements made for earlier messages stay out.
await callsOf('agreeOnKey');
const requests = await stage.requestsAfter(async () => {
  // It takes a session that has had no message yet, and sends one message after the other.
  for (const id of count(100)) await ask(sessions[0]![1]!, id);
});
row('Key agreements for 100 messages of one session', await callsOf('agreeOnKey'), 1);
// The 100 messages sent by `ask` go to the same path and are subtracted: 199 requests leave 99
// answers.
row('  Answers to them, while the first waits', countOf(requests, '/tonconnect/message') - 100, 99);

await stage.close();
