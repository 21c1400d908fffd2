import { atom, useAtomValue, useSetAtom } from 'jotai';
import { atomWithLazy } from 'jotai/utils';
import { storage } from '../stores/storage';
import { storedTogether, storeTogether } from '../stores/storeTogether';
import { passcodeEncKey } from './applicationKeyNames';

export const PasscodeState = { NotSet: 'not-set', Set: 'set' } as const;
export type PasscodeState = (typeof PasscodeState)[keyof typeof PasscodeState];

/** What the user said about biometrics. */
export const BiometricsState = { NotSet: 'not-set', DontUse: 'dont-use', InUse: 'in-use' } as const;
export type BiometricsState = (typeof BiometricsState)[keyof typeof BiometricsState];

export const passcodeStateKey = 'passcode-state';
export const biometricsStateKey = 'biometrics-state';

/** The reference under which the application key lies wrapped by a passcode, told by that copy alone. */
export const refOfPasscodeCopy = (): string | undefined =>
  storage
    .keys()
    .find((key) => key.startsWith(passcodeEncKey))
    ?.slice(passcodeEncKey.length);

/** Where the state is lost, the copy says that there is a passcode: its owner would be told that the wallets are gone. */
export const getPasscodeState = (): PasscodeState | null =>
  readMember(passcodeStateKey, PasscodeState) ?? (refOfPasscodeCopy() === undefined ? null : PasscodeState.Set);
export function storePasscodeState(state: PasscodeState): void {
  // A new passcode has stored it already, and must not be reported as failed for a second write.
  if (state !== getPasscodeState()) storeTogether({ [passcodeStateKey]: state });
}

export const getBiometricsState = () => readMember(biometricsStateKey, BiometricsState);
export const storeBiometricsState = (state: BiometricsState): void => storage.set(biometricsStateKey, state);

const shownPasscodeState = atomWithLazy((): PasscodeState => getPasscodeState() ?? PasscodeState.NotSet);
export const passcodeState = atom(
  (get) => get(shownPasscodeState),
  (_get, set, state: PasscodeState) => {
    storePasscodeState(state);
    set(shownPasscodeState, state);
  },
);

const shownBiometricsState = atomWithLazy(getBiometricsState);
/** Null before the user was asked. Setting null leaves what is stored. */
export const biometricsState = atom(
  (get) => get(shownBiometricsState),
  (_get, set, state: BiometricsState | null) => {
    if (state !== null) storeBiometricsState(state);
    set(shownBiometricsState, state);
  },
);

export const usePasscodeState = () => useAtomValue(passcodeState);
export const useSetPasscodeState = () => useSetAtom(passcodeState);
export const useBiometricsState = () => useAtomValue(biometricsState);
export const useSetBiometricsState = () => useSetAtom(biometricsState);

function readMember<Member extends string>(key: string, members: Readonly<Record<string, Member>>): Member | null {
  const stored = storedTogether.getString(key);
  return Object.values(members).find((member) => member === stored) ?? null;
}
