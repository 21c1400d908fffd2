/*
 * Turns a pair of colours into a view's background, a linear gradient with the first colour on the
 * left.
 */
import type { ViewStyle } from 'react-native';

/** From left to right. */
export type Gradient = readonly [from: string, to: string];

export const filledWith = ([from, to]: Gradient): ViewStyle => ({
  backgroundImage: `linear-gradient(to right, ${from}, ${to})`,
});

export const cardServiceGradient: Gradient = ['#3F3A83', '#7B62F0'];
