import type { LottieAnimation } from '../LottieAnimation';
import { cry } from './cry';
import { dead } from './dead';
import { dunno } from './dunno';
import { good } from './good';
import { hello } from './hello';
import { kiss } from './kiss';
import { loading } from './loading';
import { lol } from './lol';
import { mad } from './mad';
import { money } from './money';
import { notBad } from './notBad';
import { rude } from './rude';
import { stake } from './stake';

/** By the keys that the chat service sends. Import it only from code that loads on demand. */
export const SupportedStickers: ReadonlyMap<string, LottieAnimation> = new Map([
  ['veskar_hello', hello],
  ['veskar_cry', cry],
  ['veskar_dead', dead],
  ['veskar_dunno', dunno],
  ['veskar_good', good],
  ['veskar_kiss', kiss],
  ['veskar_loading', loading],
  ['veskar_lol', lol],
  ['veskar_mad', mad],
  ['veskar_money', money],
  ['veskar_not_bad', notBad],
  ['veskar_rude', rude],
  ['veskar_stake', stake],
]);
