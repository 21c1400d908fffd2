/*
 * Checks which badge an avatar shows and how large it is. Badges are recognised from the rendered
 * output: by text if there is some, else by the shape of the first `path`. The sizes are tested on
 * the bare geometry, without rendering.
 */
import { render } from '@testing-library/react';
import { expect, test } from 'vitest';
import { AddressInputAvatar } from '../addresses/AddressInputAvatar';
import { iconPaths } from '../icons/paths';
import { baseTheme } from '../theme/palettes';
import { Avatar, type AvatarProps } from './Avatar';
import { badgeGeometry } from './resolveAvatarIc';

/**
 * Holds just the `EQ…` form. The case with `UQ…` shows that the lookup goes by the exact string.
 */
const knownWallets = new Map([['EQ…', { name: 'A bridge' }]]);

// Several flags are set at once to pin down which one wins: own before contact, contact before
// verified, and the spam label before own.
test.each<[string, Partial<AvatarProps>]>([
  ['own', { icProps: { isOwn: true }, markContact: true, verified: true }],
  ['contact', { markContact: true, verified: true }],
  ['verified', { verified: true }],
  ['verified', { address: 'EQ…', knownWallets }],
  ['none', { address: 'UQ…', knownWallets }],
  ['none', { knownWallets }],
  ['none', { verified: true, dontShowVerified: true }],
  ['contact', { spam: true, markContact: true }],
  ['SPAM', { spam: true, showSpamBadge: true, icProps: { isOwn: true } }],
])('the badge is %s for %o', (badge, props) => {
  const { container } = render(<Avatar id="test" size={46} theme={baseTheme} {...props} />);
  const path = container.querySelector('path')?.getAttribute('d');
  const names: Record<string, string> = { [iconPaths.wallet]: 'own', [iconPaths.contact]: 'contact' };
  // A path that isn't in `names` counts as verified, and no path at all as none.
  expect(container.textContent || (path ? (names[path] ?? 'verified') : 'none')).toBe(badge);
});

test('beside an address field, a service has its badge only when it is proven', () => {
  const drawings = (proven: boolean) =>
    render(
      <AddressInputAvatar size={46} theme={baseTheme} forceAvatar={{ type: 'dedust', proven }} />,
    ).container.querySelectorAll('svg').length;
  // Comparing two renderings keeps the test independent of how many drawings the service's picture
  // itself has.
  expect(drawings(true)).toBe(drawings(false) + 1);
});

test('a badge grows with its avatar', () => {
  const sizes = [46, 68, 193, 196].map((size) => badgeGeometry(size));
  expect(sizes.map(({ icSize, icOutline }) => [icSize, icOutline])).toEqual([
    [19, 2],
    [29, 2],
    [82, 2],
    [84, 3],
  ]);
});
