/*
 * Gives a screen its buttons into the support chat and the count of unread conversations. A press
 * is first reported to analytics and then opens something in the chat. Writing to support also
 * needs a wallet and a signed-in user, which hasUser in signIn.ts waits for; articles and the help
 * centre open without either.
 */
import { useEffect, useState } from 'react';
import { type EventProperties, MixpanelEvent } from '@/core/analytics/events';
import { trackEvent } from '@/core/analytics/mixpanel';
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { warn } from '@/core/log';
import { supportChat } from '@/platform/outside/supportChat';
import { hasUser, isLoggedIn } from './signIn';

/** Ways into the support chat. Each ends when the chat has been asked to open. */
export interface SupportActions {
  onSupport: () => Promise<void>;
  onSupportNew: () => Promise<void>;
  onSupportWithMessage: (options: { message?: string }) => Promise<void>;
  onHelpCenter: () => Promise<void>;
  onAboutSeed: () => Promise<void>;
  /** Unread conversations. */
  notifications: number;
}

type Button = EventProperties['button_press']['button'];

export function useSupport(): SupportActions {
  const hasWallet = useScreenAccount() !== null;
  const [unread, setUnread] = useState(0);
  // The function that onUnread returns becomes the effect's cleanup, so the subscription ends with
  // the component.
  useEffect(() => supportChat.onUnread(setUnread), []);

  /** A conversation needs a wallet, and somebody to write as. Whom the chat doesn't take gets the help centre. */
  const converse = async (button: Button, open: () => Promise<void>) => {
    // Without a wallet the press does nothing, not even an event.
    if (hasWallet) await press(button, async () => ((await hasUser()) ? open() : openHelpCenter()));
  };
  return {
    onSupport: () => converse('support', () => supportChat.open('messages')),
    onSupportNew: () => converse('support_new', () => supportChat.openComposer()),
    onSupportWithMessage: ({ message }) => converse('support_with_message', () => supportChat.openComposer(message)),
    onHelpCenter: () => press('help_center', openHelpCenter),
    onAboutSeed: () => press('about_seed', () => supportChat.openArticle('about-recovery-phrase')),
    notifications: hasWallet ? unread : 0,
  };
}

const openHelpCenter = () => supportChat.open('home');

async function press(button: Button, open: () => Promise<void>): Promise<void> {
  // Read before hasUser has waited or tried again, so the event tells how things stood at the
  // press.
  trackEvent(MixpanelEvent.ButtonPress, { button, isLoggedIn: isLoggedIn.get() });
  await open().catch(() => warn('Failed to open the support chat'));
}
