/*
 * Leads the user through a change of the PIN code: the present code is proved by opening the
 * current wallet's keys, then the new one is taken twice and stored. The reducer holds the step
 * and the codes, and carries the old code along as `prev`, because `updatePasscode` needs both.
 * Each handler moves on by a dispatch, or throws to have the pad mark the code as wrong.
 */
import { type ReactNode, useReducer, useState } from 'react';
import { useWindowDimensions } from 'react-native';
import { SlideInRight, SlideOutLeft } from 'react-native-reanimated';
import { getCurrentAddress } from '@/core/appState/appState';
import { useSetPasscodeState } from '@/core/secrets/securityState';
import { t } from '@/i18n/t';
import { closeWhenOnTop } from '@/navigation/closeWhenOnTop';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { once } from '@/ui/feedback/once';
import { showStorageError } from '@/ui/feedback/showStorageError';
import { useToaster } from '@/ui/feedback/Toasts';
import { loadPasscodeLength } from '../keys/keyPlace';
import { updatePasscode } from '../keys/protectAppKey';
import { loadWalletKeys, proveOwner } from '../keys/walletKeys';
import { agree } from '../lock/agreement';
import { updateLastAuthTimestamp } from '../lock/lock';
import { useLongAbsence } from '../lock/useLongAbsence';
import { PasscodeInput } from './PasscodeInput';
import { PassingView } from './PassingView';
import { PresentPasscodeInput } from './PresentPasscodeInput';
import { passcodeChangeSteps } from './passcodeChangeSteps';
import { sayPasscodeIsSet } from './sayPasscodeIsSet';

/** Takes the present PIN code and, twice, the new one. */
export function PasscodeChange() {
  const navigation = useTypedNavigation();
  const toaster = useToaster();
  const setPasscodeState = useSetPasscodeState();
  // The new code starts out with the length of the stored one, or 6 when none is known. The
  // initializer reads it once, at mount.
  const [{ step, input, prev = '', passcodeLength }, dispatch] = useReducer(passcodeChangeSteps, null, () => ({
    step: 'auth' as const,
    input: '',
    passcodeLength: loadPasscodeLength() ?? 6,
  }));

  // The app may come back several times before it is unlocked.
  const [leave] = useState(() => once(() => closeWhenOnTop(navigation.base)));
  const takesNewCode = step === 'input' || step === 're-enter';
  // A long absence closes the screen just while the old code is proved and held in memory. At
  // `auth` nothing has been opened yet.
  useLongAbsence(takesNewCode ? leave : undefined);

  const prove = async (passcode: string) => {
    if (!passcode) throw new Error('Passcode is required');
    // Starts before the keys are opened, so that the time this takes counts too. If it is over by
    // then, the handler returns without an error: the code was not wrong, and the step stays
    // `auth`.
    const answer = agree();
    await proveOwner(loadWalletKeys(getCurrentAddress().secretKeyEnc, passcode));
    // The phone has slept on it.
    if (!answer.holds()) return;
    // Dates the authentication back to the press. If opening the keys took 3 seconds, the stored
    // time lies 3 seconds ago.
    updateLastAuthTimestamp(answer.age);
    dispatch({ type: 'input', prev: passcode });
  };
  const takeFirst = async (passcode: string) => {
    if (!passcode) throw new Error('Passcode is required');
    dispatch({ type: 're-enter', input: passcode, prev });
  };
  const takeSecond = async (passcode: string) => {
    if (passcode !== input) throw new Error('Passcodes do not match');
    try {
      await updatePasscode(prev, passcode, setPasscodeState);
    } catch {
      // The code was right, and must not be called wrong.
      showStorageError();
      // Without a dispatch the step stays `re-enter`, and both codes are kept for another try.
      return;
    }
    sayPasscodeIsSet(toaster, navigation.base);
    dispatch({ type: 'success' });
  };

  // The key differs per step, so React mounts a new pad each time. With the same key the typed
  // digits would live on in the next step, and no slide would run.
  switch (step) {
    case 'auth':
      return (
        <Step key={step} isFirst>
          <PresentPasscodeInput title={t('security.passcodeSettings.enterPrevious')} onEntered={prove} />
        </Step>
      );
    case 'input':
      return (
        <Step key={step}>
          <PasscodeInput
            title={t('security.passcodeSettings.enterNew')}
            passcodeLength={passcodeLength}
            onPasscodeLengthChange={(length) => dispatch({ type: 'passcode-length', passcodeLength: length })}
            onEntered={takeFirst}
          />
        </Step>
      );
    case 're-enter':
      return (
        <Step key={step}>
          <PasscodeInput
            title={t('security.passcodeSettings.confirmNew')}
            passcodeLength={passcodeLength}
            onEntered={takeSecond}
          />
        </Step>
      );
    case 'success':
      return null;
  }
}

/**
 * The pad fills its container, so the step has to give it a height. The first step is there at
 * once; later ones slide in.
 */
function Step({ isFirst, children }: { isFirst?: boolean; children: ReactNode }) {
  const { height } = useWindowDimensions();
  return (
    <PassingView entering={isFirst ? undefined : SlideInRight} exiting={SlideOutLeft} style={{ height: height - 156 }}>
      {children}
    </PassingView>
  );
}
