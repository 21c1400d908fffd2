import { t } from '@/i18n/t';
import { IconRow } from '../../components/IconRow';
import { useSupport } from '../../support/data/useSupport';

export function SupportRow() {
  const { onSupport } = useSupport();
  return <IconRow icon="support" title={t('settings.support.title')} onPress={onSupport} />;
}
