/*
 * Holds the hand-drawn signs as stroke paths and turns them into items, singly or as a word. A
 * word centres its signs on x = 0: 'HA' at step 60 puts them at -30 and 30.
 */
import { oval } from '../../drawings/shapes';
import type { Colour, Item } from '../kit/shapeItems';

/** The signs that the stickers need, as lines 60 high around their middle. */
const signs: Readonly<Record<string, string>> = {
  A: 'M-21 30L0-30L21 30M-13 14H13',
  B: 'M-17-2H2C21-2 21-30 0-30H-17V30H3C26 30 26-2 2-2',
  D: 'M-18-30V30H-6C30 30 30-30-6-30z',
  E: 'M16-30H-15V30H16M-15 0H11',
  H: 'M-18-30V30M18-30V30M-18 0H18',
  I: 'M0-30V30',
  K: 'M-17-30V30M17-30L-15 6M-4-4L19 30',
  N: 'M-19 30V-30L19 30V-30',
  O: oval(0, 0, 21, 30),
  R: 'M-17 30V-30H0C24-30 24 4 0 4H-17M2 4L19 30',
  S: 'M16-23C6-36-19-31-17-14C-15 2 18-2 18 15C18 33-10 35-18 22',
  T: 'M-20-30H20M0-30V30',
  U: 'M-18-30V10C-18 37 18 37 18 10V-30',
  '!': 'M0-30V7M0 30v.1',
  '?': 'M-16-17C-14-36 18-35 17-15C16-3 0-4 0 9M0 31v.1',
  "'": 'M2-36L-1-22',
};

/**
 * The sign must be a key of the table, capitals included; the exclamation mark stops the type
 * checker from pointing out one that is absent.
 */
export const letter = (sign: string, stroke: Colour, width = 16): Item => ({ d: signs[sign]!, stroke, width });

/** A word around its middle. */
export const word = (text: string, stroke: Colour, step = 60): Item[] =>
  [...text].map((sign, index) => ({ ...letter(sign, stroke), at: [(index - (text.length - 1) / 2) * step, 0] }));
