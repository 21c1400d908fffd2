import { useEffect } from 'react';
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { useLanguage } from '@/i18n/language';
import { isLoggedIn, signIn } from '@/navigation/support/signIn';
import { type NuvelaProfile, useNuvelaProfile } from '@/sync/card/useNuvelaProfile';
import { useObservable } from '@/ui/feedback/observable';

export const getUserLegalName = (profile: NuvelaProfile | null): string =>
  [profile?.firstName, profile?.middleName, profile?.lastName].filter(Boolean).join(' ');

/** Keeps the support chat signed in: as the holder of the wallet in use if the card service knows one, else as a visitor. */
export function useSupportAuth(): void {
  const profile = useNuvelaProfile(useScreenAccount()?.address);
  const [languageOverride] = useLanguage();

  // Only texts reach the effect: the profile is read again and again, and mostly says the same.
  const userId = profile?.userId;
  const email = profile?.email ?? undefined;
  const phone = profile?.phone ?? undefined;
  const name = getUserLegalName(profile);
  useEffect(() => {
    signIn(userId === undefined ? null : { email, userId, name, phone, languageOverride });
  }, [userId, email, phone, name, languageOverride]);
}

export const useSupportAuthState = (): boolean => useObservable(isLoggedIn);
