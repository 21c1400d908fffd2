/*
 * Measures how the contact list and a change of address format cope with 1,000 contacts. The
 * contacts go in through the page's test hook, and `cost` then runs one action at a time and
 * counts the rows drawn and the contract requests made. The page is shared, so the steps depend on
 * their order: the requests of the first opening are added to those of the format change at the
 * end.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import { Address } from '@/ton/address';
import { utf8 } from '@/ton/bytes';
import { button, press } from '../e2e/support/screen';
import { close, openSettings } from '../e2e/support/settings';
import { noteCommits, takeDrawn } from './shared/commits';
import { row } from './shared/report';
import { countOf, openStage } from './shared/stage';

const CONTACTS = 1000;
const CONTRACT_INFO = '/contract/info';

const stage = await openStage({ isDevelopment: true });
const page = await stage.newPage();
page.setDefaultTimeout(120_000);
await noteCommits(page);
await openSettings((name) => stage.open(page, name));

/**
 * Hashing the index gives the 32 bytes of an address, the same ones on each run.
 */
const addressOf = (index: number) => new Address(0, sha256(utf8.encode(`${index}`))).toString();
const contacts = Array.from({ length: CONTACTS }, (_, index) => [addressOf(index), { name: `Person ${index}` }]);
await page.evaluate((contacts) => testHook.addContacts(contacts), Object.fromEntries(contacts));

async function cost(cause: () => Promise<unknown>) {
  // Throws away what was drawn before, so that the second call returns only what `cause` drew.
  await takeDrawn(page);
  const requests = countOf(await stage.requestsAfter(cause), CONTRACT_INFO);
  return { requests, rows: (await takeDrawn(page)).filter((name) => name === 'PartyRow').length };
}

const opening = await cost(async () => {
  await press(page, 'Contacts');
  await button(page, /^Person/)
    .first()
    .waitFor();
});
row('Rows of 1,000 contacts drawn when the list opens', opening.rows, 'under 100');
row('Contract requests when it opens', opening.requests, 'under 100');

const search = page.getByRole('textbox', { name: 'Name or wallet address' });
// The names all begin with Person, so going from "perso" to "person" should leave the matches as
// they are.
await cost(() => search.fill('perso'));
row('Rows drawn again for a letter that keeps them', (await cost(() => search.press('n'))).rows, 0);
await close(page);

let [inFlight, most] = [0, 0];
/**
 * A request adds one and its response or failure takes one off; `most` keeps the peak.
 */
const count = (step: number) => (request: { url(): string }) => {
  if (request.url().includes(CONTRACT_INFO)) inFlight += step;
  most = Math.max(most, inFlight);
};
page.on('request', count(1)).on('response', count(-1)).on('requestfailed', count(-1));
await press(page, 'Address format EQ');
const change = await cost(() => press(page, 'Use new address'));
row('Requests in flight after a change of address format', most, 'at most 4');
row('Contract requests, with those of the list', opening.requests + change.requests, CONTACTS);
await stage.close();
