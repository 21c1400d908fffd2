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
