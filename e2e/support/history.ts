import { expect, type Page } from '@playwright/test';
import { button } from './screen';

export const historyList = (page: Page) => page.getByTestId('history').filter({ visible: true });

export const openHistory = (page: Page): Promise<void> => page.getByRole('tab', { name: 'History' }).click();

/** From home to the screen of the real dollars. */
export async function openDollars(page: Page): Promise<void> {
  await button(page, 'Savings').first().click();
  // Beside the button that explains "Gasless", also while the rows unfold.
  await button(page, /^USDT/).click({ position: { x: 40, y: 40 } });
}

export interface Row {
  /** Without line breaks. */
  text: string;
  /** From the upper end of the list's content, and of the window. */
  offset: number;
  y: number;
}

/** The rows in sight, from top to bottom. The page holds them in any order, and old ones out of sight. */
export const rowsInSight = (page: Page): Promise<Row[]> =>
  historyList(page).evaluate((list) => {
    const frame = list.getBoundingClientRect();
    return [...list.querySelectorAll('[data-testid="transfer"]')]
      .map((row) => ({ text: row.textContent.replaceAll('\u00a0', ' '), box: row.getBoundingClientRect() }))
      .filter(({ box }) => box.bottom > frame.top && box.top < frame.bottom)
      .map(({ text, box }) => ({ text, y: box.top, offset: box.top - frame.top + list.scrollTop }))
      .sort((one, other) => one.y - other.y);
  });

export const textsInSight = async (page: Page): Promise<string[]> => (await rowsInSight(page)).map(({ text }) => text);

/** Lets the phone's time run ahead until the list begins with these rows. */
export const expectTop = (page: Page, ...rows: RegExp[]) =>
  expect(async () => {
    await page.clock.fastForward(500);
    expect((await textsInSight(page)).slice(0, rows.length)).toEqual(rows.map((row) => expect.stringMatching(row)));
  }).toPass({ intervals: [200], timeout: 40_000 });

/** Gives whether the list has moved, once it has been drawn there. */
export const scrollBy = (page: Page, distance: number): Promise<boolean> =>
  historyList(page).evaluate(async (list, distance) => {
    const before = list.scrollTop;
    list.scrollTop += distance;
    const hasMoved = list.scrollTop !== before;
    for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame);
    return hasMoved;
  }, distance);

/** Scrolls from the top until the list has no more pages, and gives the texts of all its rows. */
export async function readAll(page: Page): Promise<string[]> {
  await expect.poll(() => rowsInSight(page)).not.toEqual([]);
  await scrollBy(page, -1e9);
  const seen: Row[] = [];
  for (;;) {
    const isWhole = (await historyList(page).getByRole('progressbar').count()) === 0;
    const rows = await rowsInSight(page);
    // By its neighbour: rows move when those above them are measured.
    const last = seen.at(-1);
    const known = rows.findLastIndex(({ text }) => text === last?.text);
    seen.push(...rows.slice(known + 1));
    if (!(await scrollBy(page, 400)) && isWhole) return seen.map(({ text }) => text);
  }
}

/** Scrolls from the top to the first row with this text. */
export async function findRow(page: Page, text: string | RegExp) {
  await scrollBy(page, -1e9);
  const row = historyList(page).getByTestId('transfer').filter({ hasText: text }).first();
  await expect(async () => {
    if ((await textsInSight(page)).some((shown) => shown.match(text))) return;
    await scrollBy(page, 400);
    throw new Error(`No row with "${text}"`);
  }).toPass({ intervals: [20] });
  return row;
}
