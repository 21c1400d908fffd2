import { t } from '@/i18n/t';
import type { NuvelaAIChatParams } from '@/navigation/params/chat';

export type InitMessage = NonNullable<NuvelaAIChatParams['initMessage']>;

/** What the card site has the user ask first. */
export function firstMessageText(first: InitMessage): string {
  if (first.type === 'message') return first.message;
  return t('aiChat.initMessage.nuvelaTx', { tx: typeof first.tx === 'string' ? first.tx : JSON.stringify(first.tx) });
}
