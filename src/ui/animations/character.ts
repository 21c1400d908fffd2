import { circle, oval, paint } from '../drawings/shapes';
import { quill } from '../drawings/things';
import type { Layer } from './kit/document';
import { follow, type Keyframes, type Moving, moves, type Point } from './kit/keyframes';
import type { Colour, Item, Placing } from './kit/shapeItems';

// The owl. Its origin is the ground between its feet; it is 330 wide, and 390 high with its tuft.
// Left and right are the viewer's. What comes in pairs is drawn for the right side and mirrored.

interface Eye {
  /** 1 at rest, more when it stares. At 0 only the line of `shut` shows. */
  open?: Moving<number>;
  shut?: keyof typeof shutEyes;
  /** Where the pupil stands, up to 14 from the middle. */
  look?: Moving<Point>;
  pupil?: Moving<number>;
  /** In the place of the round pupil. */
  glint?: readonly Item[];
  /** How much the lid covers, up to a half. It slants with the brow. */
  lid?: number;
  /** How far the brow is raised, and its slant: towards the beak in anger, below 0 in sorrow. */
  brow?: Moving<readonly [raised: number, slant: number]>;
}

/** Half its width, how far its corners are drawn up (down, below 0), and how wide it gapes. */
type Mouth = readonly [width: number, smile: number, gape: number];

export interface Wing {
  /** In degrees from hanging down: outwards, or across the belly below 0. */
  lift?: Moving<number>;
  /** Away from the shoulder, outwards and down. */
  shift?: Moving<Point>;
  /** How far its tip trails inwards, or outwards below 0. */
  curl?: Moving<number>;
  /** What it holds, behind the feathers. */
  holds?: readonly Item[];
  isBehind?: boolean;
}

export interface Pose {
  /** Carries the whole owl. */
  stand: Placing;
  /** Squash and lean, about the ground. */
  body?: Placing;
  /** From −1, in profile to the left, to 1. */
  facing?: Moving<number>;
  face?: Placing;
  eyes?: Eye;
  /** Where it differs from the left one. */
  rightEye?: Eye;
  mouth?: Moving<Mouth>;
  showsTeeth?: boolean;
  /** Null where a document draws that wing by itself. */
  leftWing?: Wing | null;
  rightWing?: Wing | null;
  tuft?: Placing;
  /** The tail's swing in degrees. It shows in profile. */
  tail?: Moving<number>;
  feet?: Placing;
  plumage?: Moving<Colour>;
  /** Layers on the face, under the beak and the wings. */
  onFace?: readonly Layer[];
}

type Side = -1 | 1;
const sides = [-1, 1] as const;
const named = (part: string, side: Side) => `${side < 0 ? 'left' : 'right'} ${part}`;

const BODY = 'M0-302C98-302 166-232 166-136C166-48 108-8 0-8C-108-8-166-48-166-136C-166-232-98-302 0-302z';
const SHADE = 'M118-256C149-226 166-184 166-136C166-48 108-8 0-8C-50-8-90-17-118-35C20-8 176-60 118-256z';
const EAR = 'M-46-4C-20-14 8-30 26-50Q36-58 39-44C44-16 38 14 22 44z';
const BELLY = 'M0-128C62-128 104-96 104-62C104-26 60-14 0-14C-60-14-104-26-104-62C-104-96-62-128 0-128z';
const STRIPES = 'M-62-70q12 16 24 0M38-70q12 16 24 0M-12-66q12 16 24 0M-38-44q12 16 24 0M14-44q12 16 24 0';
const EYE = 45;

/** By how far each has bent, from flat at 0. */
const shutEyes = {
  /** For a blink that is over at once. */
  flat: () => 'M-32 0H32',
  calm: (bent: number) => `M-32 ${2 * bent}Q0 ${26 * bent} 32 ${2 * bent}`,
  happy: (bent: number) => `M-32 ${12 * bent}Q0 ${-34 * bent} 32 ${12 * bent}`,
  tight: (bent: number) => `M28 ${-22 * bent}L-26 ${2 * bent}L28 ${22 * bent}`,
  crossed: (bent: number) => `M-24 ${-24 * bent}L24 ${24 * bent}M24 ${-24 * bent}L-24 ${24 * bent}`,
};

/** A wing that hangs from its origin, with three feathers for fingers. */
export function wingItems(curl: Moving<number> = 0, length = 128): Item[] {
  const y = length - 128;
  const outline = (x: number) =>
    `M0-24C26-24 40 10 ${38 - x / 3} ${52 + y}Q${37 - x / 2} ${82 + y} ${30 - x} ${100 + y}Q${22 - x} ${112 + y} ${13 - x} ${102 + y}Q${8 - x} ${130 + y} ${-5 - x} ${128 + y}Q${-16 - x} ${126 + y} ${-15 - x} ${104 + y}Q${-30 - x} ${116 + y} ${-34 - x} ${96 + y}C${-38 - x / 2} ${60 + y}-38-24 0-24z`;
  const shafts = (x: number) =>
    `M${13 - x} ${96 + y}L${14 - x / 2} ${66 + y}M${-14 - x} ${98 + y}L${-12 - x / 2} ${68 + y}`;
  return [
    { d: follow(curl, outline), fill: paint.rust },
    { d: follow(curl, shafts), stroke: paint.ink, width: 6, opacity: 0.2 },
  ];
}

function wing(side: Side, facing: Moving<number>, pose: Wing = {}): Layer[] {
  const { lift = 4, shift = [0, 0], curl, holds = [] } = pose;
  // The near wing comes to the middle of a profile, and the far one hides behind it.
  const x = (to: number) => side * 148 * (1 - Math.abs(to)) - 52 * to;
  return [
    { name: named('shoulder', side), parent: 'body', at: follow(facing, (to) => [x(to), -146]), scale: [side, 1] },
    {
      name: named('wing', side),
      parent: named('shoulder', side),
      at: shift,
      turn: follow(lift, (degrees) => -degrees),
      items: [...holds, ...wingItems(curl)],
      rim: 'shared',
    },
  ];
}

/** The pale disc around an eye. The far one narrows to nothing as the head turns. */
function socket(side: Side, facing: Moving<number>): Layer {
  const away = (to: number) => Math.max(0, to * side);
  return {
    name: named('socket', side),
    parent: 'face',
    at: follow(facing, (to) => [side * 60 + to * (away(to) ? 88 : 134), 0]),
    scale: follow(facing, (to) => [1 - away(to), 1 - away(to) / 3]),
    items: [{ d: circle(0, 0, 68), fill: paint.cream }],
  };
}

function lidItems(lid: number): Item[] {
  const radius = EYE + 2;
  const y = radius * (2 * lid - 1);
  const x = Math.sqrt(radius ** 2 - y ** 2);
  return [
    { d: `M${-x} ${y}A${radius} ${radius} 0 0 1 ${x} ${y}z`, fill: paint.amber },
    { d: `M${-x} ${y}H${x}`, stroke: paint.ink, width: 9 },
  ];
}

const roundPupil: Item[] = [
  { d: circle(0, 0, 30), fill: paint.ink },
  { d: circle(-10, -11, 10) + circle(12, 11, 4.5), fill: paint.white },
];

/** 1 while the eye is shut. Its line comes in during the last fifth of the closing, when the pupil is as flat as a line. */
function shutness(open: Moving<number>): Moving<number> {
  const shut = follow(open, (wide) => (wide ? 0 : 1));
  if (!moves(shut)) return shut;
  const keyframes = shut.keyframes.flatMap((key, index, all): Keyframes<number>['keyframes'] => {
    const next = all[index + 1];
    if (!next || next.value === key.value) return [key];
    const frame = key.frame + (next.frame - key.frame) * (key.value ? 0.2 : 0.8);
    return [
      { ...key, ease: 'fall' },
      { ...key, frame, value: 0, ease: 'brake' },
    ];
  });
  return { keyframes };
}

function eye(side: Side, pose: Eye): Layer[] {
  const { open = 1, shut = 'calm', look = [-side * 4, 0], pupil, glint = roundPupil, lid, brow } = pose;
  const [parent, name] = [named('socket', side), named('eye', side)];
  const slant = follow(brow ?? [0, 0], ([, degrees]) => -side * degrees);
  const line = shutness(open);
  const lines: Item[] = [
    {
      d: follow(line, shutEyes[shut]),
      stroke: paint.ink,
      width: follow(line, (share) => share * 15),
      scale: [side, 1],
    },
  ];
  if (brow) {
    const at = follow(brow, ([raised]): Point => [0, -58 - raised]);
    lines.push({ d: 'M-30 3Q0-9 30 3', stroke: paint.ink, width: 14, at, turn: slant });
  }
  return [
    { name: named('cheek', side), parent, items: [{ d: oval(side * 42, 50, 23, 14), fill: paint.pink }] },
    {
      name,
      parent,
      scale: follow(open, (wide) => [Math.max(1, wide), wide]),
      items: [{ d: circle(0, 0, EYE), fill: paint.white }],
    },
    { name: named('pupil', side), parent: name, at: look, scale: pupil, items: glint },
    ...(lid ? [{ name: named('lid', side), parent: name, turn: slant, items: lidItems(lid) }] : []),
    { name: named('brow', side), parent, items: lines },
  ];
}

function mouthItems(mouth: Moving<Mouth>, showsTeeth?: boolean): Item[] {
  const lips = follow(mouth, ([x, smile, gape]) => {
    const [top, bottom] = [smile / 3, smile / 3 + (gape * 4) / 3];
    const bulge = x * (gape ? 0.9 : 0.5);
    return `M${-x} ${-smile}C${-x / 2} ${top} ${x / 2} ${top} ${x} ${-smile}C${bulge} ${bottom} ${-bulge} ${bottom} ${-x} ${-smile}z`;
  });
  if (showsTeeth) {
    const gaps = follow(mouth, ([x, smile, gape]) => {
      const [top, height] = [-smile / 5, gape * 0.86];
      return `M${-x / 2} ${top}v${height}M0 0v${gape}M${x / 2} ${top}v${height}`;
    });
    return [
      { d: lips, fill: paint.white, stroke: paint.ink, width: 9 },
      { d: gaps, stroke: paint.ink, width: 5 },
    ];
  }
  const tongue = follow(mouth, ([width, , gape]) => {
    const [x, y] = [gape ? width * 0.5 : 0, gape * 0.8];
    return `M${-x} ${y}Q0 ${gape * 0.25} ${x} ${y}Q0 ${gape * 1.16} ${-x} ${y}z`;
  });
  return [
    { d: lips, fill: paint.ink, stroke: paint.ink, width: 9 },
    { d: tongue, fill: paint.red },
  ];
}

function beak(facing: Moving<number>): Layer {
  const whole = (to: number) =>
    `M-20-4Q0-20 20-4Q${16 + to * 18} ${12 - to * 6} ${to * 28} 27Q${to * 18 - 16} ${12 + to * 6}-20-4z`;
  return {
    name: 'beak',
    parent: 'face',
    at: follow(facing, (to) => [to * 150, 30]),
    items: [
      { d: follow(facing, whole), fill: paint.orange, stroke: paint.orange, width: 10 },
      { d: 'M-10-5Q-4-9 3-8', stroke: paint.white, width: 6, opacity: 0.55 },
    ],
    rim: 'shared',
  };
}

/**
 * The owl's layers, back to front. Others may hang on "stand", "body", "face", "tuft", "left wing" and "right wing".
 */
export function character(pose: Pose): Layer[] {
  const { facing = 0, eyes = {}, mouth = [26, 10, 0], plumage = paint.amber, tail = 0 } = pose;
  const turned = (x: number, y = 0) => follow(facing, (to): Point => [to * x, y]);
  const narrowed = (by: number) => follow(facing, (to): Point => [1 - Math.abs(to) * by, 1]);
  const wings = (isBehind: boolean) =>
    sides.flatMap((side) => {
      const one = side < 0 ? pose.leftWing : pose.rightWing;
      return one !== null && !!one?.isBehind === isBehind ? wing(side, facing, one) : [];
    });
  const ear = (side: Side): Item => ({
    d: EAR,
    fill: plumage,
    at: follow(facing, (to) => [side * (108 - Math.abs(to) * 24) - to * 6, -266 - Math.abs(to) * 12]),
    scale: [side, 1],
  });
  const foot = (side: Side): Item => ({
    d: 'M-19 0v6M0-2v10M19 0v6',
    stroke: paint.orange,
    width: 22,
    at: follow(facing, (to) => [side * (54 - Math.abs(to) * 18) + to * 22, -14]),
  });

  return [
    { name: 'stand', ...pose.stand },
    ...wings(true),
    { name: 'rump', parent: 'body', at: turned(-112, -70), turn: follow(facing, (to) => 180 - to * 78) },
    { name: 'tail', parent: 'rump', turn: tail, scale: [1.15, 0.85], items: wingItems(), rim: 'shared' },
    { name: 'crown', parent: 'body', at: turned(16, -292), turn: follow(facing, (to) => 14 - to * 30) },
    {
      name: 'tuft',
      parent: 'crown',
      ...pose.tuft,
      items: [{ items: quill, at: [0, -36], scale: 0.95 }],
      rim: 'shared',
    },
    {
      name: 'body',
      parent: 'stand',
      ...pose.body,
      items: [...sides.map(ear), { d: BODY, fill: plumage }, { d: SHADE, fill: paint.rust, opacity: 0.35 }],
      rim: 'shared',
    },
    {
      name: 'highlight',
      parent: 'body',
      items: [{ d: 'M-72-274Q-54-284-34-287', stroke: paint.white, width: 10, opacity: 0.4 }],
    },
    { name: 'belly', parent: 'body', at: turned(56), scale: narrowed(0.3), items: [{ d: BELLY, fill: paint.cream }] },
    { name: 'stripes', parent: 'belly', items: [{ d: STRIPES, stroke: paint.amber, width: 7 }] },
    { name: 'feet', parent: 'body', ...pose.feet, items: sides.map(foot), rim: 'shared' },
    { name: 'head', parent: 'body', at: [0, -194] },
    { name: 'face', parent: 'head', ...pose.face },
    ...sides.map((side) => socket(side, facing)),
    ...eye(-1, eyes),
    ...eye(1, { ...eyes, ...pose.rightEye }),
    {
      name: 'mouth',
      parent: 'face',
      at: turned(122, 68),
      scale: narrowed(0.2),
      items: mouthItems(mouth, pose.showsTeeth),
    },
    ...(pose.onFace ?? []),
    beak(facing),
    ...wings(false),
  ];
}
