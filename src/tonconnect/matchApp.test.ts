/*
 * Runs page addresses against a fixed list of apps and expects the index of the app that wins, or
 * null.
 */
import { expect, test } from 'vitest';
import { matchApp } from './matchApp';

/**
 * The second URL continues the first, so their order shows whether an exact match beats an earlier
 * prefix.
 */
const apps = ['https://shop.example/', 'https://shop.example/cards', 'https://games.example/chess'].map((url) => ({
  url,
}));

test.each([
  ['https://shop.example', 0],
  ['https://shop.example/basket?item=1', 0],
  ['https://shop.example?item=1', 0],
  ['https://shop.example#top', 0],
  // An app's own URL means that app, though it continues an earlier one.
  ['https://shop.example/cards', 1],
  ['https://shop.example/cards/', 1],
  ['https://shop.example/cards/new', 0],
  ['https://games.example/chess/7', 2],
  ['https://games.example/chessboard', null],
  ['https://games.example', null],
  ['https://shop.example.evil.test/', null],
  ['https://shop.example@evil.test/', null],
  ['https://shop.example:8443/', null],
  ['http://shop.example/', null],
  ['https://SHOP.example/', null],
  ['', null],
])('%s belongs to app %s', (url, index) => {
  // `toBe` compares identity: the list's own object must come back, not a copy.
  expect(matchApp(apps, url)).toBe(index === null ? null : apps[index]);
});
