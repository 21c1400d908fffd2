import { gzipSync } from 'node:zlib';
import { openBrowser, phone } from '../../scripts/browser';
import { buildWeb } from '../../scripts/bundle';
import { serveApp } from '../../scripts/serve';

/** The scripts that the published build fetches until a new user sees `text`. */
export async function firstScreenScripts(locale = 'en-US', text = 'Get a new wallet') {
  const folder = await buildWeb();
  const [app, browser] = await Promise.all([serveApp(async () => folder), openBrowser()]);
  const page = await browser.newPage({ viewport: phone, locale });
  const fetched: Promise<{ url: string; source: string }>[] = [];
  page.on('response', (response) => {
    const url = response.url();
    if (url.endsWith('.js')) fetched.push(response.text().then((source) => ({ url, source })));
  });
  // Asked for once the first screen is drawn. It never comes here, so that screen can't have needed it.
  await page.route(/laterScreens-/, () => {});
  await page.goto(app.url);
  await page.getByText(text).waitFor();
  const scripts = await Promise.all(fetched);
  await Promise.all([browser.close(), app.close()]);
  return scripts;
}

/** Gzipped. */
export const kilobytes = (scripts: readonly { source: string }[]) =>
  Math.round(scripts.reduce((sum, { source }) => sum + gzipSync(source).length, 0) / 1024);
