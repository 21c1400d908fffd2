/*
 * Takes a picture of the card, then opens the share dialog with the link and that picture. A
 * failure to share is logged and shown as a toast, so the caller gets no rejection from it.
 */
import type { HostInstance } from 'react-native';
import { captureError } from '@/core/log';
import { t } from '@/i18n/t';
import { pictureOfView } from '@/platform/pictureOfView';
import { share } from '@/ui/feedback/share';
import type { Toaster } from '@/ui/feedback/toastStack';

const PICTURE_HEIGHT = 440;

/** Shares the link with a picture of the card, or without if that fails. */
export async function shareAddress(link: string, card: HostInstance | null, toaster: Toaster): Promise<void> {
  const file = card ? await onScreenCapture(card) : undefined;
  try {
    await share({ title: t('receive.share.title'), message: link, file });
  } catch (error) {
    captureError(error, 'receive:share');
    toaster.show({ message: t('receive.share.error'), type: 'error' });
  }
}

/**
 * `void` makes a failed picture undefined after logging it, so the link is still shared.
 */
const onScreenCapture = (card: HostInstance) =>
  pictureOfView(card, PICTURE_HEIGHT).catch((error) => void captureError(error, 'receive:picture'));
