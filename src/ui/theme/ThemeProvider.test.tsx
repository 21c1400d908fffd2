/*
 * Tests how the theme provider turns the system's scheme and the stored choice into a palette, a
 * navigation bar colour and a saved text. The platform modules are replaced by a fake system whose
 * scheme the tests switch by hand, and fake timers stand in for the settling delay. Storage is the
 * real module, shared by the tests, so the saved choice is deleted after each one.
 */
import { act, cleanup, render, screen } from '@testing-library/react';
import { createStore, Provider } from 'jotai';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { storagePersistence } from '@/core/stores/storage';
import { ThemeProvider, useTheme } from './ThemeProvider';
import { getThemeStyleState, themeStyleState } from './themeStyle';

/**
 * Hoisted because vi.mock factories are moved above the imports and could not reach an ordinary
 * constant.
 */
const system = vi.hoisted(() => ({ scheme: 'light', listeners: new Set<() => void>(), barColors: [] as string[] }));

vi.mock('@/platform/colorScheme', async () => {
  const { useSyncExternalStore } = await import('react');
  const getColorScheme = () => system.scheme;
  const subscribe = (listener: () => void) => {
    system.listeners.add(listener);
    return () => system.listeners.delete(listener);
  };
  return {
    getColorScheme,
    // A real subscription, so that a switch renders the provider again as a change of the system
    // would.
    useColorScheme: () => useSyncExternalStore(subscribe, getColorScheme),
    forceThemeUpdate() {},
    checkThemeChange() {},
  };
});
// Colours arrive here only where isAndroid holds: changeNavBarColor returns early elsewhere.
vi.mock('@/platform/navigationBar', () => ({
  navigationBar: { changeNavigationBarColor: (color: string) => system.barColors.push(color) },
}));

/**
 * The scheme is set before the listeners run, since each of them makes React read it again.
 */
function switchSystem(scheme: string) {
  system.scheme = scheme;
  act(() => {
    for (const listener of system.listeners) listener();
  });
}

const wait = (ms: number) => act(() => vi.advanceTimersByTime(ms));
const Palette = () => <>{useTheme().style}</>;

beforeEach(() => {
  vi.useFakeTimers();
  system.scheme = 'light';
});
afterEach(() => {
  // Unmounts while the timers are still fake, so that a pending delay is cancelled on the clock
  // that started it.
  cleanup();
  vi.useRealTimers();
  storagePersistence.delete('themeStyle');
});

test('the palette follows the choice at once, and the system when it has settled', () => {
  const store = createStore();
  render(
    <Provider store={store}>
      <ThemeProvider>
        <Palette />
      </ThemeProvider>
    </Provider>,
  );
  // Lets the delay begun by mounting run out. The bar colour it reports is dropped on the next
  // line.
  wait(300);
  system.barColors = [];

  // Each switch starts the 300 ms again. The last one comes at 200, so at 499 nothing has changed
  // yet, and at 500 the palette and the bar turn dark together, with one colour reported.
  switchSystem('dark');
  wait(100);
  switchSystem('light');
  wait(100);
  switchSystem('dark');
  wait(299);
  expect(screen.queryByText('light')).not.toBeNull();
  expect(system.barColors).toEqual([]);
  wait(1);
  expect(screen.queryByText('dark')).not.toBeNull();
  expect(system.barColors).toEqual(['#1C1C1E']);

  // A choice waits for no timer: the atom's write colours the bar and stores the text itself.
  act(() => store.set(themeStyleState, 'light'));
  expect(screen.queryByText('light')).not.toBeNull();
  expect(system.barColors).toEqual(['#1C1C1E', '#F7F8F9']);
  expect(storagePersistence.getString('themeStyle')).toBe('light');

  // Dark at once, because the provider still holds the scheme that settled before.
  act(() => store.set(themeStyleState, 'system'));
  expect(screen.queryByText('dark')).not.toBeNull();
});

// The comparison is exact, so 'Dark' with a capital is not accepted.
test('a stored text that is no style reads as "system"', () => {
  for (const [stored, style] of [
    ['dark', 'dark'],
    ['Dark', 'system'],
    ['', 'system'],
  ] as const) {
    storagePersistence.set('themeStyle', stored);
    expect(getThemeStyleState()).toBe(style);
  }
});
