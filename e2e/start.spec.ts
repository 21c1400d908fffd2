/*
 * Checks that the first screen comes up in both colour schemes, even from a deep link, and that a
 * failed load of a later screen isn't final.
 */
import { expect, test } from './support/test';

for (const colorScheme of ['light', 'dark'] as const) {
  test.describe(colorScheme, () => {
    test.use({ colorScheme });

    test('the app starts, also from a deep link', async ({ openApp }) => {
      const page = await openApp('/transfer/someone');
      await expect(page.getByText('Get a new wallet')).toBeVisible();
    });
  });
}

test('a screen whose file does not come says so, and opens at the next try', async ({ page, openApp }) => {
  // Set before the app opens, so that no request for the file slips through before the block.
  await page.route(/laterScreens-/, (request) => request.abort());
  await openApp();
  await page.getByText('Get a new wallet').click();
  await expect(page.getByText('Something went wrong')).toBeVisible();

  await page.unrouteAll();
  await page.getByRole('button', { name: 'Back' }).click();
  await page.getByText('Get a new wallet').click();
  await expect(page.getByRole('checkbox')).toBeVisible();
});
