import { box, paint } from '../../drawings/shapes';
import type { Item } from '../kit/shapeItems';

/** A wing's end made into a fist, with one feather up. The wrist is on the right. */
export const thumbsUp: Item[] = [
  { d: box(-46, -30, 92, 84, 28), fill: paint.rust },
  { d: 'M18-16Q14-46 8-74', stroke: paint.rust, width: 38 },
  { d: 'M-44-16h30M-48 4h30M-46 24h30M-38 42h24', stroke: paint.rust, width: 24 },
  { d: 'M-52-6h36M-52 14h36M-46 34h30', stroke: paint.ink, width: 5, opacity: 0.3 },
];
