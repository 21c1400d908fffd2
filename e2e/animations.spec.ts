/*
 * Checks the Lottie pictures in two ways. `measureFrames` draws each document by itself in the
 * browser and counts pixels, which tells whether it is empty, cut off, still or jumps when it
 * repeats. The other tests look at the players inside the app, compare the drawn paths and move a
 * stopped clock by hand, so that playing, standing and the report of a finished run can be told
 * apart. They also cover a player that fails to load and a wish for less motion.
 */
import type { Locator, Page } from '@playwright/test';
import type { LottiePlayer } from 'lottie-web';
import { animations } from './support/animations';
import { button, openSection, press } from './support/screen';
import { expect, test } from './support/test';

/** For every fourth frame and the last: the share of the canvas that is covered, changed since the first, and at its edge. */
async function measureFrames(text: string) {
  // Playwright sends this function to the page as text, so it can use nothing from the module
  // around it. `SIDE` therefore stands inside, and `lottie` comes from the script tag.
  const SIDE = 128;
  const { lottie } = globalThis as unknown as { lottie: LottiePlayer };
  const container = document.createElement('div');
  const animation = lottie.loadAnimation({ container, animationData: JSON.parse(text), autoplay: false });
  const canvas = new OffscreenCanvas(SIDE, SIDE).getContext('2d', { willReadFrequently: true })!;
  let hasFailed = false;
  animation.addEventListener('error', () => {
    hasFailed = true;
  });

  let first: Uint8ClampedArray | undefined;
  const frames = [];
  // The bound lies four past the end, so that the last frame is measured too. With 10 frames the
  // steps are 0, 4, 8 and 12, and the frames 0, 4, 8 and 9.99.
  for (let step = 0; step < animation.totalFrames + 4; step += 4) {
    const frame = Math.min(step, animation.totalFrames - 0.01);
    // `true` makes the value a frame number; otherwise it would be taken as milliseconds.
    animation.goToAndStop(frame, true);
    const image = new Image();
    image.src = `data:image/svg+xml,${encodeURIComponent(new XMLSerializer().serializeToString(container.firstChild!))}`;
    // An image that isn't decoded yet would draw nothing, and the frame would pass for an empty
    // one.
    await image.decode();
    // The canvas is shared by all frames, so without this the earlier ones would shine through and
    // hide an empty picture.
    canvas.clearRect(0, 0, SIDE, SIDE);
    canvas.drawImage(image, 0, 0, SIDE, SIDE);
    const { data } = canvas.getImageData(0, 0, SIDE, SIDE);
    first ??= data;

    const counts = { frame, covered: 0, changed: 0, isCut: false };
    for (let pixel = 0; pixel < SIDE ** 2; pixel++) {
      // The fourth byte of a pixel is its opacity. Above 200 of 255 it counts as covered, which
      // leaves soft edges and shadows out.
      const isCovered = data[pixel * 4 + 3]! > 200;
      // Pixel 127 is at column 127 of row 0 and so at the edge; pixel 130 is at column 2 of row 1
      // and is not.
      const isAtEdge = [pixel % SIDE, Math.floor(pixel / SIDE)].some((place) => place === 0 || place === SIDE - 1);
      const differs = [0, 1, 2, 3].some((part) => Math.abs(data[pixel * 4 + part]! - first![pixel * 4 + part]!) > 30);
      if (isCovered) counts.covered += 1 / SIDE ** 2;
      if (differs) counts.changed += 1 / SIDE ** 2;
      counts.isCut ||= isCovered && isAtEdge;
    }
    frames.push(counts);
  }
  return { frames, hasFailed };
}

test('every document is a picture at each frame, moves, stays on its canvas and ends as it began', async ({ page }) => {
  test.slow();
  await page.addScriptTag({ path: 'node_modules/lottie-web/build/player/lottie_light.min.js' });
  for (const { source } of animations) {
    const { frames, hasFailed } = await page.evaluate(measureFrames, JSON.stringify(source));
    // Gives the numbers of the frames that fit, so a failure names the frames to look at. The soft
    // checks go on through the remaining documents.
    const where = (holds: (frame: (typeof frames)[0]) => boolean) => frames.filter(holds).map(({ frame }) => frame);
    expect.soft(hasFailed, `${source.nm} fails`).toBe(false);
    expect
      .soft(
        where(({ covered }) => covered < 0.12),
        `${source.nm} is empty`,
      )
      .toEqual([]);
    expect
      .soft(
        where(({ isCut }) => isCut),
        `${source.nm} is cut`,
      )
      .toEqual([]);
    expect.soft(where(({ changed }) => changed > 0.03).length, `${source.nm} moves`).toBeGreaterThan(8);
    // The last frame has to match the first almost fully, or the picture would jump when it starts
    // over.
    expect.soft(frames.at(-1)!.changed, `${source.nm} jumps`).toBeLessThan(0.001);
  }
});

/** What a player shows, without the ids that it makes up and the layers that it has hidden. */
const drawn = (player: Locator) =>
  player.evaluate((svg) =>
    [...svg.querySelectorAll('path')]
      .filter((path) => !path.closest('[style*="display: none"]'))
      .map((path) => path.getAttribute('d') + (path.closest('g[style]')?.getAttribute('transform') ?? ''))
      .join(),
  );

const playerIn = (page: Page, name: string) => page.getByTestId(name).locator('svg');
const reports = (page: Page, count: number) => expect(page.getByText(`Single runs reported: ${count}`)).toBeVisible();

/** Moves a stopped clock on, in a few large frames. */
async function pass(page: Page, seconds: number) {
  // Half seconds are counted, so 1.5 seconds are three jumps of 500 ms. A due timer fires at most
  // once in each.
  for (let half = 0; half < seconds * 2; half++) await page.clock.fastForward(500);
}

async function openAnimations(page: Page) {
  await openSection(page, 'Animations');
  await expect(playerIn(page, 'standing')).toHaveCount(3);
  // The players have to be there before the clock stops, or what loads them might wait for time
  // that no longer passes.
  await page.clock.pauseAt(await page.evaluate(() => Date.now() + 30_000));
}

test('a single run reports once at its end, and not when it is left', async ({ openPage }) => {
  const page = await openPage('gallery');
  await openAnimations(page);
  const check = playerIn(page, 'single run');
  const start = async () => {
    await press(page, 'Run once');
    await check.waitFor({ state: 'attached' });
    // It slides in from out of sight, by the browser's own time.
    await page.clock.runFor(48);
    // An animation that is cancelled rejects its promise, and `allSettled` waits for the rest all
    // the same.
    await page.evaluate(() => Promise.allSettled(document.getAnimations().map(({ finished }) => finished)));
    const first = await drawn(check);
    // Time moves by 32 ms at each try until the drawing changes, so the start is over only when
    // the picture really plays.
    await expect.poll(() => page.clock.runFor(32).then(() => drawn(check))).not.toBe(first);
  };

  await start();
  // The run is left after a second, before its end. Four more seconds would be enough for a report
  // that had not been called off.
  await pass(page, 1);
  await press(page, 'Leave');
  await pass(page, 4);
  await reports(page, 0);

  await expect(check).toHaveCount(0);
  await start();
  await pass(page, 1.5);
  await reports(page, 0);
  // It began at frame 36, so it is over before three seconds are.
  await pass(page, 1);
  await page.clock.runFor(100);
  await reports(page, 1);
  const last = await drawn(check);
  await pass(page, 4);
  // The picture rests on its last frame and doesn't begin again, and the count stays at one.
  expect(await drawn(check)).toBe(last);
  await reports(page, 1);
});

test('a player stands without autoplay, draws the same when opened again, and rests out of sight', async ({
  openPage,
}) => {
  const page = await openPage('gallery');
  await openAnimations(page);
  const standing = playerIn(page, 'standing');
  // Two players that stand and one that lies out of sight. All three have to be unchanged after a
  // second.
  const watched = [standing.nth(0), standing.nth(2), playerIn(page, 'stake')];
  const look = () => Promise.all(watched.map(drawn));
  const before = await look();
  expect(before[0]).not.toBe(before[1]);
  await pass(page, 1);
  expect(await look()).toEqual(before);

  // The clock has to run again before the section is left, since `openSection` and the players
  // need time that passes.
  await page.clock.resume();
  await page.getByRole('button', { name: 'Back' }).click();
  await expect(standing).toHaveCount(0);
  await openSection(page, 'Animations');
  await expect.poll(look).toEqual(before);

  // Once scrolled into view the third picture plays, so it had been at rest because of its place,
  // not for lack of autoplay.
  await watched[2]!.scrollIntoViewIfNeeded();
  await expect.poll(() => drawn(watched[2]!)).not.toBe(before[2]);
});

// Only the published build has a file for the player.
test('without its player a screen works and keeps the place of its picture', async ({ openApp, page }) => {
  const firstRecord = JSON.stringify({ version: 1, selected: 0, addresses: [] });
  // An init script runs in frames as well; the condition keeps the record to the top window.
  await page.addInitScript(
    (record) => window === top && localStorage.setItem('quillon/default/app_state', record),
    firstRecord,
  );
  // The first request for the player fails and later ones would pass. The wait for the failure is
  // set up before the app opens, as it could otherwise be missed.
  await page.route(/lottie_light/, (route) => route.abort(), { times: 1 });
  await page.setViewportSize({ width: 390, height: 600 });
  const failed = page.waitForEvent('requestfailed', {
    predicate: (request) => request.url().includes('lottie'),
    timeout: 0,
  });
  await openApp();
  await failed;
  const box = page.getByRole('heading', { name: 'Upgrade needed' }).locator('xpath=preceding-sibling::div');
  // The place keeps its 90 by 90 pixels without a picture, so the text below doesn't shift.
  expect(await box.boundingBox()).toMatchObject({ width: 90, height: 90 });
  await expect(box.locator('svg')).toHaveCount(0);
  await expect(button(page, 'Allow upgrade')).toBeEnabled();
});

test('when less motion is asked for, a picture stands and a single run reports at once', async ({ openPage, page }) => {
  // The wish is set before the page opens, so the players find it from the start.
  await page.emulateMedia({ reducedMotion: 'reduce' });
  await openPage('gallery');
  await openAnimations(page);
  const clock = playerIn(page, 'sand clock');
  const before = await drawn(clock);
  await pass(page, 1);
  expect(await drawn(clock)).toBe(before);
  await press(page, 'Run once');
  // The clock stands still after the press, so the report can't come from a run that was played to
  // its end.
  await reports(page, 1);
});
