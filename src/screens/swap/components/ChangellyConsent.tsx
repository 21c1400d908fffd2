import { settings } from '@/core/settings';
import { t } from '@/i18n/t';
import { ChangellyLogo } from '@/ui/logos/drawings';
import { ConfirmLegal } from './ConfirmLegal';

/** One consent for the app's own exchange screens and for the partner's widget. */
export const ChangellyConsent = ({ onConfirmed }: { onConfirmed: () => void }) => (
  <ConfirmLegal
    onConfirmed={onConfirmed}
    skipKey="skip_legal_changelly"
    title={t('changelly.title')}
    description={t('changelly.description')}
    termsAndPrivacy={t('swap.termsAndPrivacy')}
    termsUrl={settings.CHANGELLY_TERMS_URL}
    privacyUrl={settings.CHANGELLY_PRIVACY_URL}
    dontShowTitle={t('changelly.dontShowTitle')}
    iconSvg={<ChangellyLogo width={100} height={100} />}
  />
);
