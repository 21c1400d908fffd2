import { chromium, type Page } from '@playwright/test';
import { fillDevice, phrase } from '../e2e/device';
import { APP_PORT, startLocalnet } from '../localnet/start';
import { needChromium } from '../scripts/chromium';
import { servePages } from '../scripts/servePages';

const localnet = await startLocalnet({ port: 0, pace: 0 });
const { control } = localnet;
// React counts renders in development builds alone.
const pages = await servePages({ isDevelopment: true });
const rules = Object.values(localnet.urls).map(
  (url, index) => `MAP 127.0.0.1:${APP_PORT + index} ${new URL(url).host}`,
);
const browser = await chromium.launch({
  executablePath: needChromium(),
  args: ['--no-sandbox', '--disable-dev-shm-usage', `--host-resolver-rules=${rules.join(', ')}`],
});
const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
const openPage = async (name: string): Promise<Page> => {
  await page.goto(`${pages.url}/${name}`, { timeout: 0 });
  return page;
};

const row = (name: string, value: string | number, expected: string | number) =>
  console.log(`${name.padEnd(62)}${`${value}`.padStart(10)}${`${expected}`.padStart(14)}`);

interface Cost {
  requests: string[];
  renders: Record<string, number>;
}

/** What the app does because of `cause`, until it has been quiet for a second. */
async function cost(cause: () => Promise<unknown>): Promise<Cost> {
  await control.requests();
  await page.evaluate(() => {
    globalThis.renders = {};
  });
  await cause();
  const requests: string[] = [];
  for (let quiet = 0; quiet < 10; quiet++) {
    await page.waitForTimeout(100);
    const paths = Object.entries(await control.requests()).flatMap(([path, count]) => Array<string>(count).fill(path));
    if (paths.length > 0) quiet = 0;
    requests.push(...paths);
  }
  return { requests, renders: await page.evaluate(() => globalThis.renders) };
}

const balance = () => page.getByRole('status', { name: 'Balance' }).textContent();
const countOf = (requests: string[], part: string) => requests.filter((path) => path.includes(part)).length;

try {
  await fillDevice(openPage, { wallets: [{ phrase }] });
  await openPage('sync');
  const address = (await page.getByText(/^EQ/).textContent())!;
  const stranger = 'EQCD39VS5jcptHL8vMjEXrzGaRcCVYto7HUn4bpAOg8xqB2N';
  while ((await balance())?.startsWith('–')) {
    await control.blocks({ count: 1 });
    await page.waitForTimeout(100);
  }

  console.log(`${''.padEnd(62)}${'measured'.padStart(10)}${'expected'.padStart(14)}`);
  const payment = await cost(async () => {
    await control.fund({ address, amount: '12500000000' });
    await control.blocks();
  });
  if (!(await balance())?.startsWith('12.5')) throw new Error(`The payment did not arrive: ${await balance()}`);
  row('Payment: requests for the balance', countOf(payment.requests, '/lite'), 1);
  row('Payment: all requests', payment.requests.length, 'at most 2');
  row('Payment: renders of the balance', payment.renders.balance ?? 0, 1);

  const strangers = await cost(async () => {
    await control.fund({ address: stranger, amount: '1' });
    await control.blocks();
  });
  row('Payment among strangers: requests', strangers.requests.length, 0);
  row('Payment among strangers: renders', Object.keys(strangers.renders).length, 0);
} finally {
  await browser.close();
  await pages.close();
  await localnet.close();
}
