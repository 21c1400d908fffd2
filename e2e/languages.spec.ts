/*
 * Checks that language tables are fetched on demand, that the choice is stored, and that neither a
 * failed nor a late table spoils it. The tests open the language list through the settings, pick a
 * radio and recognise German by three words of the home screen. Requests for table files are
 * counted, aborted or held back by their file names, and reloads show what was stored. One test
 * measures the brightness of the drawn frames, and the last ones start under other device locales.
 */
import type { Page } from '@playwright/test';
import { sampleWallets } from '../localnet/people';
import { rememberWallets } from './support/device';
import { expect, test } from './support/localnet';
import { button, press } from './support/screen';

// Only the published build has a file for each table.
const tableFile = /\/(ru|es|de|fr|it|pt|uk)-\w+\.js$/;

const withWallet = (page: Page) => rememberWallets(page, [sampleWallets.v5R1.wallet.address.toString()]);
const language = (page: Page, name: string) => page.getByRole('radio', { name, exact: true });

async function openLanguages(page: Page) {
  await page.getByText('Settings', { exact: true }).click();
  await button(page, /^Language/).click();
}

async function expectGermanHome(page: Page) {
  for (const text of ['Startseite', 'Verlauf', 'Empfangen']) {
    await expect(page.getByText(text, { exact: true }).first()).toBeVisible();
  }
}

test('a chosen language is fetched, and the next start draws no English first', async ({ page, openApp }) => {
  const fetched: string[] = [];
  // For a table the slice leaves just the captured code, and for other requests the fallback
  // spreads an empty array, so nothing is pushed.
  page.on('request', (request) => fetched.push(...(tableFile.exec(request.url())?.slice(1) ?? [])));
  await withWallet(page);
  await openApp();
  await openLanguages(page);
  await expect(page.getByRole('radio')).toHaveCount(8);
  expect(fetched).toEqual([]);
  await language(page, 'Deutsch').click();
  await expectGermanHome(page);

  // An init script runs before the page's own scripts at the next load, so the observer sees the
  // first drawing too. Its note goes to sessionStorage, which survives the reload.
  await page.addInitScript(() => {
    const note = () => document.body?.textContent.includes('Receive') && sessionStorage.setItem('sawEnglish', 'yes');
    new MutationObserver(note).observe(document, { childList: true, subtree: true });
  });
  await page.reload();
  await expectGermanHome(page);
  expect(await page.evaluate(() => sessionStorage.getItem('sawEnglish'))).toBeNull();
  // One fetch belongs to the choice and one to the reload.
  expect(fetched).toEqual(['de', 'de']);

  await page.getByRole('tab', { name: 'Verlauf' }).click();
  // German dates put a full stop after the day, as in "3. Mai", so the dates in the history follow
  // the language as well.
  await expect(page.getByRole('heading', { name: /^\d+\. [A-Z]/ }).first()).toBeVisible();
});

test('a table that cannot be fetched changes nothing, and the choice outlives an English start', async ({
  page,
  openApp,
}) => {
  await withWallet(page);
  await openApp();
  await openLanguages(page);
  // The route serves a single request, so the first click fails and the second one below gets its
  // table.
  await page.route(tableFile, (route) => route.abort(), { times: 1 });
  await language(page, 'Deutsch').click();
  await expect(page.getByText('Something went wrong')).toBeVisible();
  await expect(language(page, 'English')).toBeChecked();
  await language(page, 'Deutsch').click();
  await expectGermanHome(page);

  // The start falls back to English when its table fails, but the stored choice must stay German
  // for the last reload.
  await page.route(tableFile, (route) => route.abort(), { times: 1 });
  await page.reload();
  await expect(button(page, 'Receive')).toBeVisible();

  // This time it never comes.
  await page.route(tableFile, () => {}, { times: 1 });
  // Waits just for the navigation to commit, because a table request that hangs could keep the
  // load event from coming. The longer timeout below leaves the app time to go on without the
  // table.
  await page.reload({ waitUntil: 'commit' });
  await expect(button(page, 'Receive')).toBeVisible({ timeout: 30_000 });

  await page.reload();
  await expectGermanHome(page);
});

/** How light each picture is that the browser draws while `act` runs, from 0 to 1. */
async function lightOfFrames(page: Page, act: () => Promise<void>): Promise<number[]> {
  const frames: string[] = [];
  const session = await page.context().newCDPSession(page);
  session.on('Page.screencastFrame', ({ data, sessionId }) => {
    frames.push(data);
    // The browser holds back further frames until earlier ones are acknowledged. An
    // acknowledgement may still be under way when the session detaches, so its failure is ignored.
    session.send('Page.screencastFrameAck', { sessionId }).catch(() => {});
  });
  await session.send('Page.startScreencast', { format: 'jpeg', maxWidth: 195 });
  await act();
  await session.detach();
  return page.evaluate(async (frames) => {
    // Drawing a whole picture onto a single pixel blends it into one colour. The green value then
    // stands for its lightness: 51 of 255 gives 0.2.
    const canvas = new OffscreenCanvas(1, 1).getContext('2d', { willReadFrequently: true })!;
    canvas.imageSmoothingQuality = 'high';
    const lights: number[] = [];
    for (const frame of frames) {
      const image = new Image();
      image.src = `data:image/jpeg;base64,${frame}`;
      await image.decode();
      canvas.drawImage(image, 0, 0, 1, 1);
      lights.push(canvas.getImageData(0, 0, 1, 1).data[1]! / 255);
    }
    return lights;
  }, frames);
}

test('in the dark, no moment of a change is lighter than the screens before and after it', async ({
  page,
  openApp,
}) => {
  await withWallet(page);
  await openApp();
  await page.getByText('Settings', { exact: true }).click();
  await button(page, /^Theme/).click();
  await page.getByRole('radio', { name: 'Dark' }).click();
  await press(page, 'Close');
  await button(page, /^Language/).click();
  await expect(page.getByRole('radio')).toHaveCount(8);
  const lights = await lightOfFrames(page, async () => {
    // The pauses before and after the change let the recording hold the old and the new screen at
    // rest, which the comparison takes from its first and last frames.
    await page.waitForTimeout(500);
    await language(page, 'Deutsch').click();
    await expectGermanHome(page);
    await page.waitForTimeout(1000);
  });
  // Two frames could be just the start and the end, so at least one more is needed to say anything
  // about the change between them.
  expect(lights.length).toBeGreaterThan(2);
  // With ends of 0.08 and 0.10, a frame has to stay below 0.15, and a white flash near 1 fails.
  expect(Math.max(...lights)).toBeLessThan(Math.max(lights[0]!, lights.at(-1)!) + 0.05);
});

test('of two quick choices the last wins, also when its table comes first', async ({ page, openApp }) => {
  await withWallet(page);
  await openApp();
  await openLanguages(page);
  const held = Promise.withResolvers<void>();
  // The French table is held until the promise resolves, so German, chosen second, arrives first.
  await page.route(/\/fr-\w+\.js$/, (route) => held.promise.then(() => route.continue()));
  await language(page, 'Français').click();
  await language(page, 'Deutsch').click();
  await expectGermanHome(page);
  // Listening starts before the table is let go, otherwise its response could pass unnoticed.
  const late = page.waitForResponse(/\/fr-\w+\.js$/);
  held.resolve();
  await (await late).finished();
  // A second on the page's clock lets the late table have its effect, if it has one, before the
  // reload shows which choice was stored.
  await page.clock.runFor(1000);
  await page.reload();
  await expectGermanHome(page);
});

for (const [locale, text] of [
  ['pt-BR', 'Já tenho uma'],
  ['uk-UA', 'Створити новий гаманець'],
] as const) {
  test.describe(locale, () => {
    test.use({ locale });
    test('a new profile starts in the language of its device, until another is stored', async ({ openApp }) => {
      const page = await openApp();
      await expect(button(page, text)).toBeVisible();
      // The stored language must win over the device's locale, which stays the same across the
      // reload.
      await page.evaluate(() => localStorage.setItem('quillon/persistence/languageState', 'ru'));
      await page.reload();
      await press(page, 'Создать новый кошелек');
      await expect(page.getByText(/с нашими Политикой конфиденциальности и Условиями использования$/)).toBeVisible();
    });
  });
}

test.describe('zh-CN', () => {
  test.use({ locale: 'zh-CN' });
  test('a language without a table is English, and no row is ticked', async ({ page, openApp }) => {
    await withWallet(page);
    await openApp();
    await openLanguages(page);
    // Eight unticked rows are the full list, so not even English is marked. That the screen is in
    // English follows from openLanguages, which finds its way by English labels.
    await expect(page.getByRole('radio', { checked: false })).toHaveCount(8);
  });
});
