import { useAtom } from 'jotai';
import { useEffect, useEffectEvent } from 'react';
import { persistedAtom } from '@/core/stores/persistedAtom';
import { storage } from '@/core/stores/storage';
import { NuvelaUserState, type NuvelaUserStateRecord } from '@/sync/card/useNuvelaAccountStatus';

export type EnrolmentKind = 'email' | 'kyc' | 'ready' | 'error' | 'not-active';

function enrolmentKind(status: NuvelaUserStateRecord | null): EnrolmentKind {
  if (status?.state === NuvelaUserState.NeedEmail) return 'email';
  if (status?.state === NuvelaUserState.Ok) return 'ready';
  if (status?.state !== NuvelaUserState.NeedKyc) return 'not-active';
  if (!status.kycStatus?.completed) return 'kyc';
  return status.kycStatus.result === 'GREEN' ? 'ready' : 'error';
}

/** The user has tapped the news of a failed identity check. One flag for all wallets. */
const failedBannerClickedAtom = persistedAtom(storage, 'failedBannerClicked', 'boolean', false);

/** The step that the card offer names, and what a tap on the offer notes: a failure is told only until then. */
export function useEnrolmentKind(status: NuvelaUserStateRecord | null): [kind: EnrolmentKind, noteTap: () => void] {
  const [wasTapped, setTapped] = useAtom(failedBannerClickedAtom);
  const kind = enrolmentKind(status);
  const hasFailed = kind === 'error';

  const state = status?.state;
  const onState = useEffectEvent((_state: typeof state) => {
    if (wasTapped && !hasFailed) setTapped(false);
  });
  useEffect(() => onState(state), [state]);

  return [hasFailed && wasTapped ? 'not-active' : kind, () => hasFailed && setTapped(true)];
}
