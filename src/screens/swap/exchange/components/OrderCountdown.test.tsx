/*
 * Checks the countdown's text at the start and almost a minute later, with the clock set to the
 * epoch so that each time reads as a distance from zero.
 */
import { act, cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { ThemeProvider } from '@/ui/theme/ThemeProvider';
import { OrderCountdown } from './OrderCountdown';

afterEach(() => {
  // Unmounts first, while the fake clock that holds the component's timers is still in place.
  cleanup();
  vi.useRealTimers();
});

test.each([
  ['1970-01-01T01:07:09Z', '01:05:09', '01:04:09'],
  ['1970-01-01T01:02:30Z', '01:00:30', '59:30'],
  ['1970-01-01T00:02:59Z', '00:59', '00:00'],
  ['1970-01-02T01:02:00Z', '01:00:00', '59:00'],
  ['1969-12-31T00:00:00Z', '00:00', '00:00'],
  ['', '00:00', '00:00'],
])('until "%s" it reads %s, and a minute later %s', (expiresAt, atFirst, later) => {
  vi.useFakeTimers({ now: 0 });
  render(<OrderCountdown expiresAt={expiresAt} />, { wrapper: ThemeProvider });
  expect(screen.getByRole('timer').textContent).toBe(atFirst);
  // From 3909 seconds this leaves 3849.5, expected as `01:04:09`: the half second is dropped, not
  // rounded up.
  act(() => void vi.advanceTimersByTime(59_500));
  expect(screen.getByRole('timer').textContent).toBe(later);
});
