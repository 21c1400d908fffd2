/*
 * Gives its caller a function that accepts or declines a held payment, and the state of the answer
 * under way. An answer needs a card token first, then an app lock, and only then goes through
 * onOtpAnswer. Its outcome decides about a toast: 'taken' shows none, the other two show an error.
 */
import { useState } from 'react';
import { useNetwork } from '@/core/network';
import { getLockAppWithAuthState } from '@/core/preferences/appLock';
import { t } from '@/i18n/t';
import { useToastMargin } from '@/navigation/tabBar';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { agree } from '@/security/lock/agreement';
import { getNuvelaToken } from '@/sync/card/nuvelaToken';
import { useAction } from '@/ui/components/useAction';
import { useToaster } from '@/ui/feedback/Toasts';
import { useOpenCardPage } from '../../data/openCardPage';
import { onOtpAnswer } from '../data/onOtpAnswer';

/**
 * Answers one held payment, one answer at a time. No key is asked for, so the app lock has to be on. `sending` says
 * whether the answer under way accepts.
 */
export function useAnswerPayment(address: string, id: string) {
  const { isTestnet } = useNetwork();
  const { navigateMandatoryAuthSetup } = useTypedNavigation();
  const toaster = useToaster();
  const marginBottom = useToastMargin();
  const openCardPage = useOpenCardPage();
  const [isRunning, run] = useAction();
  const [choice, setChoice] = useState<boolean>();

  const answer = (accept: boolean) => {
    const token = getNuvelaToken(address);
    if (!token) return openCardPage({ type: 'create' }, { isReady: false });
    const send = () =>
      run(async () => {
        setChoice(accept);
        const outcome = await onOtpAnswer({ id, accept, token, isTestnet, address });
        if (outcome === 'taken') return;
        const reason = outcome === 'unreachable' ? 'common.checkInternetConnection' : 'errors.unknown';
        toaster.show({ type: 'error', message: t(reason), marginBottom });
      });
    if (getLockAppWithAuthState()) return send();
    // Made before the setup screen opens and asked again in its callback, so the answer goes out
    // only if the lock was set and this agreement still holds.
    const agreement = agree();
    navigateMandatoryAuthSetup({ callback: (isSecured) => isSecured && agreement.holds() && send() });
  };
  // The last choice stays in state after the run ends, so isRunning has to mask it: undefined when
  // idle, false during a decline.
  return { answer, sending: isRunning ? choice : undefined };
}
