/*
 * Drives the `ton` page through its phrase box: a known phrase must give fixed addresses for the
 * wallet versions listed, and a drawn one must fill the box with 24 words.
 */
import { phrase } from './support/phrase';
import { expect, test } from './support/test';

test('a typed recovery phrase opens its wallets', async ({ openPage }) => {
  const page = await openPage('ton');
  const input = page.getByRole('textbox', { name: 'Recovery phrase' });

  // Swapping two neighbours keeps the same words and the same count, so their order alone has to
  // make the phrase fail.
  await input.fill(phrase.replace('hospital stove', 'stove hospital'));
  await expect(page.getByText('Not a recovery phrase')).toBeVisible();

  await input.fill(phrase);
  await expect(page.getByText('V3R1: EQC3uSXD0pvNY0lnw28J0k3YdobSHyozu91GS4wPQd-xeRBF')).toBeVisible();
  await expect(page.getByText('V3R2: EQDbuMbjSKj1IkoMU-whUDd5v2Om4G6tVwrwBxlrBmBtqwBO')).toBeVisible();
  await expect(page.getByText('V4R2: EQAYZ-rchbaHK4IUkCvcyl3V8spcAnO8IBRCNvS3are-CeFV')).toBeVisible();
  await expect(page.getByText('V5R1: EQDSLOFVamNZzdy4LulclcCBEFkRReZ7WscBCLAw3Pg53kAk')).toBeVisible();
  await expect(page.getByText('V5R1 on testnet: kQC2w3H-ofk4DSeQynfr5fUiDdiVjxYoi8PGzW9Zd7X-s2Do')).toBeVisible();
});

test('draws a new phrase', async ({ openPage }) => {
  const page = await openPage('ton');
  await page.getByRole('button', { name: 'Draw a new phrase' }).click();
  // The address is awaited first because `inputValue` below reads the box once, without retrying.
  await expect(page.getByText(/^V5R1: EQ/)).toBeVisible();
  expect((await page.getByRole('textbox').inputValue()).split(' ')).toHaveLength(24);
});
