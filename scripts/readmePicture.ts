import { join } from 'node:path';
import { chromium } from '@playwright/test';
import { toBase64 } from '@/ton/bytes';
import { sampleWallets } from '../localnet/people';
import { hostRules, startLocalnet } from '../localnet/start';
import { buildWeb } from './bundle';
import { needChromium } from './chromium';
import { root } from './run';
import { serveApp } from './serve';

/** `npx tsx scripts/readmePicture.ts` takes the picture of the README anew: the sample wallet, light and dark. */
const file = join(root, 'assets/readme.png');
const viewport = { width: 390, height: 844 };

const address = sampleWallets.v5R1.wallet.address.toString();
const secret = toBase64(Uint8Array.of(1));
const account = { address, publicKey: toBase64(new Uint8Array(32)), secretKeyEnc: secret, utilityKey: secret };
const stored = {
  app_state: JSON.stringify({ version: 2, selected: 0, addresses: [account] }),
  'passcode-state': 'set',
  [`backup_${address}`]: 'true',
};

const localnet = await startLocalnet({ port: 0 });
const served = await serveApp(buildWeb);
const browser = await chromium.launch({
  executablePath: needChromium(),
  args: ['--no-sandbox', hostRules(localnet.urls)],
});
try {
  const pictures: string[] = [];
  for (const colorScheme of ['light', 'dark'] as const) {
    const context = await browser.newContext({ viewport, deviceScaleFactor: 2, colorScheme });
    await context.addInitScript((stored) => {
      for (const [key, value] of Object.entries(stored)) localStorage.setItem(`quillon/default/${key}`, value);
    }, stored);
    const page = await context.newPage();
    await page.goto(served.url, { timeout: 0 });
    await page
      .getByText(/^1 988/)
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
