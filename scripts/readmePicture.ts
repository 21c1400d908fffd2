import { join } from 'node:path';
import { openStage } from '../bench/shared/stage';
import { switchMode } from '../e2e/support/card';
import { openFullPhone } from '../e2e/support/fullPhone';
import { root } from './run';

// `npx tsx scripts/readmePicture.ts` takes the picture of the README anew: a phone with every feature in use, light and dark.

const file = join(root, 'assets/readme.png');
const tab = (name: string) => () => page.getByRole('tab', { name, exact: true }).click();
const screens = [
  { colorScheme: 'light', open: async () => {} },
  { colorScheme: 'light', open: tab('History') },
  { colorScheme: 'dark', open: tab('Browser') },
  { colorScheme: 'dark', open: () => tab('Home')().then(() => switchMode(page)) },
] as const;

const stage = await openStage();
const page = await stage.newPage();
// The PIN pad's helper turns the clock on, which would begin in 1970.
await page.clock.install();
try {
  await stage.localnet.control.pace({ ms: 1000 });
  await openFullPhone(stage.localnet, (name) => stage.open(page, name));
  await page.evaluate(() => testHook.selectWallet(1));
  await page
    .getByText(/REZA saving account|Show more/)
    .first()
    .waitFor();
  await page.waitForTimeout(8000);
  const pictures: string[] = [];
  for (const { colorScheme, open } of screens) {
    await page.emulateMedia({ colorScheme });
    await open();
    // Pictures come in, and rows settle.
    await page.waitForTimeout(4000);
    pictures.push((await page.screenshot()).toString('base64'));
  }
  await page.setViewportSize({ width: 1220, height: 620 });
  await page.setContent(`<style>
    body { margin: 0; padding: 20px; display: flex; gap: 20px; background: none }
    img { width: 280px; border-radius: 24px; box-shadow: 0 0 0 1px #8886, 0 4px 16px #0003 }
  </style>${pictures.map((picture) => `<img src="data:image/png;base64,${picture}">`).join('')}`);
  await page.screenshot({ path: file, omitBackground: true });
  console.log(file);
} finally {
  await stage.close();
}
