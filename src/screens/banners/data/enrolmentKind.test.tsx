/*
 * Checks which step the card offer names for each account status, and how long a tap silences a
 * failure. Every `show` gets a new jotai store but the same `storage`, so the tapped flag survives
 * from one to the next as it would across restarts.
 */
import { act, renderHook } from '@testing-library/react';
import { Provider } from 'jotai';
import { afterEach, expect, test } from 'vitest';
import { storage } from '@/core/stores/storage';
import type { NuvelaUserStateRecord } from '@/sync/card/useNuvelaAccountStatus';
import { useEnrolmentKind } from './enrolmentKind';

type Status = NuvelaUserStateRecord | null;

afterEach(() => storage.delete('failedBannerClicked'));

/** Each is a new start of the app. */
const show = (initialProps: Status) => renderHook(useEnrolmentKind, { initialProps, wrapper: Provider });
const kyc = (kycStatus: NuvelaUserStateRecord['kycStatus']): Status => ({ state: 'need-kyc', kycStatus });
const failed = kyc({ completed: true, result: 'RED' });

test.each<[Status, string]>([
  [null, 'not-active'],
  [{ state: 'need-enrollment' }, 'not-active'],
  [{ state: 'need-phone' }, 'not-active'],
  [{ state: 'no-ref' }, 'not-active'],
  [{ state: 'need-email' }, 'email'],
  [kyc(null), 'kyc'],
  [kyc({ completed: false, result: 'RED' }), 'kyc'],
  [kyc({ completed: true, result: 'GREEN' }), 'ready'],
  [kyc({ completed: true }), 'error'],
  [failed, 'error'],
  [{ state: 'ok' }, 'ready'],
])('%j is "%s"', (status, kind) => {
  expect(show(status).result.current[0]).toBe(kind);
});

test('a failure is told until it is tapped, and again only after another state', () => {
  const first = show(failed);
  act(first.result.current[1]);
  expect(first.result.current[0]).toBe('not-active');

  const { result, rerender } = show(failed);
  // The state stays `need-kyc` here, so the effect that clears the flag doesn't run and the
  // failure stays silent. The change to `ok` below does clear it.
  rerender(kyc({ completed: false }));
  rerender(failed);
  expect(result.current[0]).toBe('not-active');
  rerender({ state: 'ok' });
  // Nothing has failed at this point, so the tap must not set the flag.
  act(result.current[1]);
  rerender(failed);
  expect(result.current[0]).toBe('error');

  act(result.current[1]);
  // A start without a status clears the flag too.
  show(null);
  expect(show(failed).result.current[0]).toBe('error');
});
