/*
 * Three separate checks of QR codes and their libraries. The first draws random receiving links
 * and reads them back, the second counts how often the encoder runs in a browser page, and the
 * third searches the scripts named in the built index page for two heavy libraries. Each prints
 * its own rows, and they share no state.
 */
import { randomBytes } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { base58 } from '@scure/base';
import { receivingOnSolana, receivingOnTon } from '@/screens/links/receive/data/receiving';
import { Address } from '@/ton/address';
import { openSection, press } from '../../e2e/support/screen';
import { buildWeb } from '../../scripts/bundle';
import { drawCode, readCode } from '../../src/testing/codes';
import { row } from './report';
import { openPages } from './stage';

const anyAddress = () => new Address(0, new Uint8Array(randomBytes(32)));
/**
 * Without `master` the link asks for the coin itself, with it for the token at that address.
 */
const onTon = (master?: Address) => {
  const asset = master && { address: master.toString(), content: { icon: null, name: '' } };
  return receivingOnTon({ asset }, { address: anyAddress(), isBounceable: false }, { isTestnet: false })!.link;
};
const kinds = {
  coin: () => onTon(),
  token: () => onTon(anyAddress()),
  comment: () => `${onTon()}?text=Top%20Up`,
  Solana: () => receivingOnSolana(base58.encode(randomBytes(32)))!.link,
};

export async function codesReadBack(): Promise<void> {
  for (const [kind, anyLink] of Object.entries(kinds)) {
    for (const size of [262, 230, 209.6, 184]) {
      let read = 0;
      // Array.from calls `anyLink` for each place, so the hundred links differ. Four kinds at four
      // sizes make 1,600 codes in all.
      for (const link of Array.from({ length: 100 }, anyLink)) {
        if ((await readCode(await drawCode(link, size))) === link) read++;
      }
      row(`Codes read back, of 100: ${kind}, ${size} pixels`, read, 100);
    }
  }
}

/** Counted by the browser's own coverage, in the gallery. */
export async function encodings(): Promise<void> {
  const pages = await openPages();
  const page = await pages.newPage();
  const session = await page.context().newCDPSession(page);
  await session.send('Profiler.enable');
  await session.send('Profiler.startPreciseCoverage', { callCount: true });
  // Taking the coverage also sets the counters back to zero, so each call reports what ran since
  // the one before. The second's wait lets drawing finish first.
  const callsSince = async () => {
    await page.waitForTimeout(1000);
    const { result } = await session.send('Profiler.takePreciseCoverage');
    const encoder = result.flatMap(({ functions }) => functions).find((each) => each.functionName === 'createQRMatrix');
    // The first range spans the whole function, so its count is the number of calls. A function
    // that isn't in the result counts as 0.
    return encoder?.ranges[0]?.count ?? 0;
  };
  await openSection(await pages.open(page, 'gallery'), 'Codes');
  row('Encodings when four codes are first drawn', await callsSince(), 4);
  await press(page, 'Other colour and size');
  row('Encodings when only colour and size change', await callsSince(), 0);
  await pages.close();
}

export async function firstScripts(): Promise<void> {
  const folder = await buildWeb();
  // Without a match the list is empty, and both rows below then show 0.
  const names = (await readFile(join(folder, 'index.html'), 'utf8')).match(/_expo\/static\/js\/[^"'`]+\.js/g) ?? [];
  const scripts = await Promise.all(names.map((name) => readFile(join(folder, name), 'utf8')));
  row('Scripts of the first screen', scripts.length);
  // A text from inside each library.
  const heavy = scripts.filter((script) => /inversionAttempts|html2canvas-container/.test(script));
  row('Those that hold jsqr or html2canvas', heavy.length, 0);
}
