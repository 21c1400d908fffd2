export interface PasscodeSetupParams {
  /** There is no way around the set-up. */
  forceSetup?: boolean;
}

export interface MandatoryAuthSetupParams {
  /** Hears once, after the screen has closed, whether the app lock is on. */
  callback: (isSecured: boolean) => void;
}
