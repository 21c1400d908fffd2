import { getStringAsync, setStringAsync } from 'expo-clipboard';
import { warn } from '@/core/log';
import { runInBackgroundAfter } from '@/platform/backgroundTimer';
import { isIos } from '@/platform/os';

const KEPT_MS = 60_000;

let copies = 0;

/** Puts a secret on the clipboard for a minute, hidden from previews and from other devices. Tells whether it is there. */
export async function copySecret(secret: string): Promise<boolean> {
  const isCopied = await setStringAsync(secret, {
    android: { isSensitive: true },
    ios: { localOnly: true, expiresAt: new Date(Date.now() + KEPT_MS) },
  }).catch(() => false);
  if (isCopied && !isIos) {
    const copy = ++copies;
    runInBackgroundAfter(KEPT_MS, () => {
      // A later secret has a minute of its own.
      if (copy === copies) takeBack(secret).catch(() => warn("The clipboard can't be emptied"));
    });
  }
  return isCopied;
}

/** An app in the background reads nothing from the clipboard, so only another text proves that the secret is gone. */
async function takeBack(secret: string): Promise<void> {
  const held = await getStringAsync().catch(() => '');
  if (!held || held === secret) await setStringAsync('');
}
