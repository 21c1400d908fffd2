import { join } from 'node:path';
import { rememberWallets } from '../e2e/support/device';
import { sampleWallets } from '../localnet/people';
import { hostRules, startLocalnet } from '../localnet/start';
import { openBrowser, phone } from './browser';
import { buildWeb } from './bundle';
import { root } from './run';
import { serveApp } from './serve';

// `npx tsx scripts/readmePicture.ts` takes the picture of the README anew: the sample wallet, light and dark.

const file = join(root, 'assets/readme.png');
const address = sampleWallets.v5R1.wallet.address.toString();

const localnet = await startLocalnet({ port: 0 });
const served = await serveApp(buildWeb);
const browser = await openBrowser(hostRules(localnet.urls));
try {
  const pictures: string[] = [];
  for (const colorScheme of ['light', 'dark'] as const) {
    const page = await browser.newPage({ viewport: phone, deviceScaleFactor: 2, colorScheme });
    await rememberWallets(page, [address], sampleWallets.v5R1.keys.publicKey);
    await page.goto(served.url, { timeout: 0 });
    await page
      .getByText(/^2 413/)
      .first()
      .waitFor();
    await page
      .getByRole('button', { name: /^Savings/ })
      .first()
      .click();
    // Pictures come in, and rows settle.
    await page.waitForTimeout(2000);
    pictures.push((await page.screenshot()).toString('base64'));
  }
  const sheet = await browser.newPage({ viewport: { width: 860, height: 892 } });
  await sheet.setContent(`<style>
    body { margin: 0; padding: 24px; display: flex; gap: 32px }
    img { width: 390px; border-radius: 32px; box-shadow: 0 0 0 1px #8886, 0 4px 16px #0003 }
  </style>${pictures.map((picture) => `<img src="data:image/png;base64,${picture}">`).join('')}`);
  await sheet.screenshot({ path: file, omitBackground: true });
  console.log(file);
} finally {
  await browser.close();
  await Promise.all([served.close(), localnet.close()]);
}
