/*
 * Checks, under two worker names, that a page served from this machine reaches the worker's
 * network at the port written into it, over both HTTP and a WebSocket. The page notes the latest
 * block and waits for the next announcement, then the test makes one block and compares the two
 * numbers.
 */
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { expect, test } from './support/localnet';

for (const name of ['one', 'another']) {
  test(`the pages of ${name} worker read and follow its own chain`, async ({ localnet, page }) => {
    const { control } = localnet;
    await control.pace({ ms: 0 });
    // Not a routed answer: Chromium lets only pages from this machine talk to it.
    const site = createServer((_, response) => {
      response.setHeader('Content-Type', 'text/html').end('<title>Waiting</title>');
    }).listen(0, '127.0.0.1');
    await once(site, 'listening');
    await page.goto(`http://localhost:${(site.address() as AddressInfo).port}`);

    const followed = page.evaluate(async () => {
      const socket = new WebSocket('ws://127.0.0.1:4401/block/watch/changed');
      await new Promise((opened) => socket.addEventListener('open', opened));
      const frame = new Promise<MessageEvent>((got) => socket.addEventListener('message', got));
      const latest = await fetch('http://127.0.0.1:4401/block/latest');
      document.title = 'Listening';
      return { before: (await latest.json()).last.seqno, named: JSON.parse((await frame).data).seqno };
    });
    // The page's promise can't be awaited yet: it settles only with a frame, and that needs the
    // block made below. The title tells that the listener is in place and the latest block is
    // fetched.
    await expect(page).toHaveTitle('Listening');
    const { seqno } = await control.blocks({ count: 1 });
    expect(await followed).toEqual({ before: seqno - 1, named: seqno });
    site.close();
  });
}
