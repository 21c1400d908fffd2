/*
 * Measures the layout on narrow screens instead of comparing pictures. One test walks through
 * languages and screen sizes and checks that important texts are not cut off; the other lowers the
 * screen as a keyboard would and checks that the focused field stays uncovered. Both return to
 * Home after each form, so that the next one starts from the same place.
 */
import type { Locator } from '@playwright/test';
import { openForm } from './support/everyScreen';
import { openHome } from './support/home';
import { expect, test } from './support/localnet';
import { appStarted } from './support/screen';

const expectWhole = (text: Locator) =>
  expect.poll(() => text.evaluate(({ scrollWidth, clientWidth }) => scrollWidth - clientWidth)).toBe(0);

test('small phones show what matters, in languages with long words too', async ({ openPage }) => {
  test.slow();
  const page = await openHome(openPage);
  for (const [language, recipient] of [
    ['en', 'Wallet address or domain'],
    ['es', undefined],
    ['ru', 'Адрес кошелька или домен'],
  ] as const) {
    // Stored before the reload, because the app has to start in this language.
    await page.evaluate((language) => localStorage.setItem('quillon/persistence/languageState', language), language);
    await page.reload();
    await appStarted(page);
    for (const [width, height] of [
      [320, 568],
      [360, 640],
    ] as const) {
      await page.setViewportSize({ width, height });
      // The number at its end tells a wallet from the next.
      const wallet = page.getByRole('button', { name: /^\S+ 1$/ });
      await expectWhole(wallet.getByText(/1$/).last());
      const [name, price] = [wallet.locator('svg'), page.getByRole('button', { name: '2.50 $' })];
      const edges = async () => [(await name.boundingBox())!, (await price.boundingBox())!] as const;
      // The icon must end before the price begins: one at 100 with a width of 16 needs a price
      // beyond 116.
      await expect.poll(async () => edges().then(([left, right]) => left.x + left.width < right.x)).toBe(true);

      await openForm(page, ['More', 'plain']);
      for (const value of ['USD', 'EQ']) await expectWhole(page.getByText(value, { exact: true }).last());
      await openForm(page, ['MandatoryAuthSetup', 'plain']);
      // Found by its digits, which are the same in all three languages.
      const warning = page.getByText(/24/).first();
      for (const part of [warning, page.getByRole('checkbox')]) await expect(part).toBeInViewport({ ratio: 1 });
      await openForm(page, ['SimpleTransfer', 'empty']);
      // Skipped at a width of 320, and for Spanish, which has no text listed.
      if (recipient && width > 320) await expectWhole(page.getByText(recipient).last());
      await page.evaluate(() => testHook.replaceAll('Home'));
    }
  }
});

test('the keyboard covers no field that is typed in', async ({ openPage }) => {
  const page = await openHome(openPage);
  for (const form of [
    ['DeleteAccount', 'plain'],
    ['Review', 'review'],
    ['ContactNew', 'empty'],
    ['SpamFilter', 'plain'],
    ['LiquidUSDeStakingTransfer', 'deposit'],
  ] as const) {
    // The round before ended with the low screen, so the full height is restored first.
    await page.setViewportSize({ width: 320, height: 568 });
    await openForm(page, [...form]);
    const field = page.getByRole('textbox').last();
    await field.focus();
    // The keyboard makes the screen lower.
    await page.setViewportSize({ width: 320, height: 340 });
    const isInSight = () =>
      field.evaluate((element) => {
        const { left, top, bottom } = element.getBoundingClientRect();
        // Tests two points just inside the field. With a top of 290 and a bottom of 350 the lower
        // point is 348, outside a height of 340; there `elementFromPoint` gives null and the check
        // fails. Anything lying over the field fails it too.
        return [top + 2, bottom - 2].every((y) => element.contains(document.elementFromPoint(left + 2, y)));
      });
    // The form's name is the message, so a failure tells which form it was.
    await expect.poll(isInSight, form[0]).toBe(true);
    await page.evaluate(() => testHook.replaceAll('Home'));
  }
});
