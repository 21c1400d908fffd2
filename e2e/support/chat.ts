/*
 * Finds the parts of the AI chat, and sends messages in it the way a user does.
 */
import { expect, type Page } from '@playwright/test';

export const chatTab = (page: Page) => page.getByRole('tab', { name: 'AI Assistant' });

/** Of the chat in front. */
export const conversation = (page: Page) => page.getByRole('log').last();

export const chatField = (page: Page) => page.getByRole('textbox', { name: 'Type a message...' }).last();

export const expectGreeting = (page: Page): Promise<void> =>
  expect(conversation(page).getByText('Welcome to AI Chat!')).toBeVisible();

/** Until the session has come, a message stays in the field. */
export async function say(page: Page, text: string): Promise<void> {
  await chatField(page).fill(text);
  // Each round presses Send only while text is left, then expects an empty field. So a press that
  // came too early is repeated, and a message that has gone isn't sent twice.
  await expect(async () => {
    if (await chatField(page).inputValue())
      await page.getByRole('button', { name: 'Send', exact: true }).last().click();
    expect(await chatField(page).inputValue()).toBe('');
  }).toPass();
}
