/*
 * Runs the presentation functions for made-up devices and compares the navigator options they
 * return. One table covers a route of each kind on Android, iOS and the latest iOS; a separate
 * test covers a device without a lower inset.
 */
import { expect, test } from 'vitest';
import type { RootRoutes } from '@/navigation/routes';
import { baseTheme as theme } from '@/ui/theme/palettes';
import { presentations } from './presentation';

/**
 * An inset of 34 gives the 50 expected below: 34 + 16.
 */
const android = { theme, bottomInset: 34, isIos: false, isLatestIos: false };
const ios = { ...android, isIos: true };
const ios26 = { ...ios, isLatestIos: true };

/**
 * The frame of a sheet on iOS; on Android the same routes get `plain`.
 */
const sheet = (paddingBottom: number) => ({
  borderTopStartRadius: 20,
  borderTopEndRadius: 20,
  paddingBottom,
  backgroundColor: theme.elevation,
});
const plain = { backgroundColor: theme.backgroundPrimary };
const bare = { headerShown: false };
const locked = { ...bare, gestureEnabled: false };
const modal = { ...bare, presentation: 'modal' };
const lockedModal = { ...locked, presentation: 'modal' };
const cover = { ...locked, presentation: 'fullScreenModal' };
const clear = { backgroundColor: 'transparent' };

// The fourth column is for routes that differ on the latest iOS. Where it is left out, the iOS
// column is expected there too.
test.each<[keyof RootRoutes, onAndroid: object, onIos: object, onIos26?: object]>([
  ['Welcome', bare, bare],
  ['BackupIntro', { ...bare, contentStyle: {} }, { headerShown: true, contentStyle: { paddingBottom: 50 } }],
  ['LegalCreate', { ...bare, contentStyle: {} }, { ...bare, contentStyle: { paddingBottom: 50 } }],
  ['DAppWebView', { ...bare, contentStyle: { paddingBottom: 0 } }, { ...bare, contentStyle: { paddingBottom: 0 } }],
  [
    'DAppWebViewLocked',
    { ...locked, contentStyle: { paddingBottom: 0 } },
    { ...locked, contentStyle: { paddingBottom: 0 } },
  ],
  ['Transfer', { ...modal, contentStyle: plain }, { ...modal, contentStyle: sheet(50) }],
  ['Scanner', { ...lockedModal, contentStyle: plain }, { ...lockedModal, contentStyle: sheet(50) }],
  ['AppAuth', { ...cover, contentStyle: plain }, { ...cover, contentStyle: sheet(50) }],
  [
    'Alert',
    { ...modal, contentStyle: plain },
    { ...modal, contentStyle: clear },
    { ...bare, presentation: 'containedTransparentModal', contentStyle: clear },
  ],
  ['ConnectApp', { ...locked, headerBackVisible: false }, { ...locked, headerBackVisible: false }],
])('%s', (route, onAndroid, onIos, onIos26 = onIos) => {
  // toEqual ignores keys that are undefined, which is why an empty contentStyle matches Android's
  // undefined paddingBottom.
  expect([android, ios, ios26].map(presentations[route])).toEqual([onAndroid, onIos, onIos26]);
});

test('without a lower edge only an ordinary sheet keeps a place for it', () => {
  const flat = { ...ios, bottomInset: 0 };
  const spacing = (['Transfer', 'Scanner', 'AppAuth'] as const).map((route) => presentations[route](flat).contentStyle);
  // Transfer falls back to 24 + 16 = 40. The two locked ones add 16 to an inset of 0.
  expect(spacing).toEqual([sheet(40), sheet(16), sheet(16)]);
});
