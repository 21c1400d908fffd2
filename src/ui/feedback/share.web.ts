/*
 * Offers to copy the text or save the file in an action sheet, each only where there is something
 * for it, and answers whether one of them was chosen.
 */
import { t } from '@/i18n/t';
import { copyText } from './copyText';
import type { ShareContent } from './share';
import { showActionSheet } from './showActionSheet';

/** Stands for the system's share sheet: shows what is shared, and lets the user copy or save it. */
export async function share({ title, link, message, file }: ShareContent): Promise<boolean> {
  const text = [message, link].filter(Boolean).join('\n');
  const choices = [
    { title: t('common.copy'), isOffered: text !== '', run: () => copyText(text) },
    { title: t('common.save'), isOffered: !!file, run: () => save(file!, title) },
  ].filter(({ isOffered }) => isOffered);

  const chosen = await showActionSheet({
    title,
    message: text,
    options: [...choices.map((choice) => choice.title), t('common.cancel')],
    cancelIndex: choices.length,
  });
  // Cancel stands one past the last choice, so there is nothing to run for it and the answer is
  // false. With a text and no file, 0 copies and 1 cancels.
  choices[chosen]?.run();
  return chosen < choices.length;
}

function save(file: string, name: string) {
  const link = document.createElement('a');
  link.href = file;
  // Asks the browser to save the address under this name instead of opening it.
  link.download = name;
  link.click();
}
