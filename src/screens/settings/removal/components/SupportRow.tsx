/*
 * A settings row that opens support, shared by the screens that remove a wallet.
 */
import { t } from '@/i18n/t';
import { useSupport } from '@/navigation/support/useSupport';
import { IconRow } from '../../components/IconRow';

export function SupportRow() {
  const { onSupport } = useSupport();
  return <IconRow icon="support" title={t('settings.support.title')} action={onSupport} />;
}
