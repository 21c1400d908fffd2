/*
 * Shows the alert about secure storage with the default "OK", and gives the function that takes it
 * away.
 */
import { t } from '@/i18n/t';
import { showAlert } from './showAlert';

export const showStorageError = () =>
  showAlert(t('errors.secureStorageError.title'), t('errors.secureStorageError.message'));
