/*
 * Serves the gallery, opens its sections one after another in a browser and saves each as
 * `<name>-<style>.png` in `dist/gallery`. Names given as arguments limit the sections. The list of
 * names is read once from the start screen, so each round has to end there.
 */
import { rm } from 'node:fs/promises';
import { join } from 'node:path';
import { openBrowser, phone } from './browser';
import { servePage } from './servePages';

// Takes a picture of each section of the gallery in both palettes, as a phone shows it but in full length.

const only = process.argv.slice(2);
const folder = join(import.meta.dirname, '../dist/gallery');
// Clears all earlier pictures, even when only some sections are asked for.
await rm(folder, { recursive: true, force: true });

const served = await servePage('gallery', 0);
const browser = await openBrowser();
try {
  const page = await browser.newPage({ viewport: phone, deviceScaleFactor: 2, reducedMotion: 'reduce' });
  // Zero switches the time limit off, however long the first answer takes.
  await page.goto(`${served.url}/gallery`, { timeout: 0 });
  await page.getByRole('heading', { name: 'Gallery' }).waitFor();
  const names = await page.getByRole('button').allTextContents();

  for (const style of ['Light', 'Dark']) {
    await page.getByRole('tab', { name: style }).click();
    for (const name of names.filter((name) => only.length === 0 || only.includes(name))) {
      await page.getByRole('button', { name, exact: true }).click();
      const heading = page.getByRole('heading', { name, exact: true });
      await heading.waitFor();
      // Pictures and fonts come in, and the screen has slid into its place.
      await page.waitForTimeout(500);

      // The content scrolls in boxes inside the page. A box with 2000 pixels of content and 744
      // visible hides 1256, so the window grows from 844 to 2100 and shows it whole.
      const hidden = await page.evaluate(() => {
        const scrolled = [...document.querySelectorAll('div')].map((box) => box.scrollHeight - box.clientHeight);
        return Math.max(0, ...scrolled);
      });
      await page.setViewportSize({ ...phone, height: phone.height + hidden });
      await page.screenshot({ path: join(folder, `${name}-${style}.png`) });
      // The next section must be measured at the phone's height again.
      await page.setViewportSize(phone);
      await page.getByRole('button', { name: 'Back' }).first().click();
      await page.getByRole('heading', { name: 'Gallery' }).waitFor();
    }
  }
  console.log(folder);
} finally {
  await browser.close();
  await served.close();
}
