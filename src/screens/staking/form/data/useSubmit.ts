import { useRoute } from '@react-navigation/native';
import { useState } from 'react';
import { Keyboard } from 'react-native';
import { AppsFlyerEvent, trackAppsFlyerEvent } from '@/core/analytics/attribution';
import { t } from '@/i18n/t';
import { closeScreen } from '@/navigation/navigate';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isIos } from '@/platform/os';
import { showAlert } from '@/ui/feedback/showAlert';
import { handOnOrder } from '../../data/handOnOrder';
import type { Payout } from '../../data/payouts';
import { actionTitle, type StakingAction } from './actionTitle';
import type { Verdict } from './verdict';

interface Form {
  action: StakingAction;
  isLedger: boolean;
  /** Whether the attribution service hears of a send. */
  isTracked?: boolean;
  payout?: Payout;
}

/** Carries out what a form's tests have come to. The form closes once its message has been sent. */
export function useSubmit({ action, isLedger, isTracked = true, payout }: Form) {
  const navigation = useTypedNavigation();
  const { key } = useRoute();
  const [error, setError] = useState<string>();

  const submit = (verdict: Verdict) => {
    if ('alert' in verdict) return showAlert(verdict.alert);
    if ('error' in verdict) return setError(verdict.error);
    const { message } = verdict;
    const onSent = () => {
      // Maybe minutes later, when another screen is on top or this one is gone.
      closeScreen(navigation.base, key);
      if (!isTracked) return;
      trackAppsFlyerEvent(AppsFlyerEvent.StakingDeposit, { af_currency: 'TON', af_quantity: String(message.value) });
    };
    const signText = t('products.staking.transfer.ledgerSignText', { action: actionTitle(action) });
    if (isIos) Keyboard.dismiss();
    handOnOrder(navigation, { ...message, isLedger, signText, onSent, payout });
  };
  return { submit, error, clearError: () => setError(undefined) };
}
