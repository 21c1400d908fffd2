import { expect, test } from 'vitest';
import { avatarHash } from './avatarHash';

// Whoever changes one of these gives every address in the world another face.
test.each([
  ['test', 19, 5],
  ['hello', 1, 7],
])('"%s" has its picture and colour for ever', (text, picture, color) => {
  expect([avatarHash(text, 30), avatarHash(text, 8)]).toEqual([picture, color]);
});
