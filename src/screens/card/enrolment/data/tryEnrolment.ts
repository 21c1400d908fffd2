/*
 * Runs one enrolment for a screen and turns its outcome into a boolean, with an alert where the
 * user has something to learn. The manifest is fetched first, so the user isn't asked for keys
 * when it can't be had; then the caller's `enrol` runs under a fresh agreement. Every alert goes
 * through `fail`, which is silent after an abort.
 */
import { captureError } from '@/core/log';
import { settings } from '@/core/settings';
import { type TextKey, t } from '@/i18n/t';
import { openWithInApp } from '@/navigation/links/openWithInApp';
import { type Agreement, agree } from '@/security/lock/agreement';
import { showAlert } from '@/ui/feedback/showAlert';
import { fetchOwnManifest, type NuvelaEnrollErrorType, type NuvelaEnrollResult } from './enrolment';

/**
 * An error without an entry here, such as ManifestFailed, shows the title alone.
 */
const reasons: Partial<Record<NuvelaEnrollErrorType, TextKey>> = {
  NoDomainKey: 'products.nuvela.enroll.failed.noDomainKey',
  CreateSignatureFailed: 'products.nuvela.enroll.failed.createSignature',
  DomainKeyFailed: 'products.nuvela.enroll.failed.createDomainKey',
  FetchTokenFailed: 'products.nuvela.enroll.failed.fetchToken',
};

/** Whether the wallet is signed in now. If not, the user has been told. False and silent once `signal` aborts. */
export async function tryEnrolment(
  isTestnet: boolean,
  enrol: (agreement: Agreement) => Promise<NuvelaEnrollResult>,
  signal: AbortSignal,
): Promise<boolean> {
  const agreement = agree();
  const fail = (reason?: TextKey) => {
    if (!signal.aborted) showFailure(reason);
    return false;
  };
  try {
    // A rejected fetch is kept apart from null, an unfit manifest, because the two get different
    // texts.
    const manifest = await fetchOwnManifest(isTestnet).catch(() => 'unreachable' as const);
    if (manifest === 'unreachable') return fail('common.checkInternetConnection');
    if (!manifest || signal.aborted) return fail('products.nuvela.enroll.failed.noAppData');
    const result = await enrol(agreement);
    // A success after the abort counts as false, though the token may be stored by then.
    if (result.type === 'success') return !signal.aborted;
    // Whoever comes back late is asked nothing, and may begin again.
    const isLate = result.error === 'SignFailed' && !agreement.holds();
    // The order matters: `fail` shows the alert, so it must come last, after the two silent cases.
    return result.error !== 'LedgerHandled' && !isLate && fail(reasons[result.error]);
  } catch (error) {
    captureError(error, 'NuvelaLanding:enrol');
    return fail();
  }
}

function showFailure(reason: TextKey | undefined): void {
  showAlert(t('products.nuvela.enroll.failed.title'), reason && t(reason), [
    { text: t('common.cancel'), style: 'cancel' },
    { text: t('webView.contactSupport'), onPress: () => openWithInApp(settings.SUPPORT_BOT_URL) },
  ]);
}
