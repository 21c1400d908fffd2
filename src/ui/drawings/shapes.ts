import type { ThemeColor } from '../theme/palettes';

type Colour = ThemeColor | `#${string}`;

/** One flat shape, or a line with round ends. A fill of its own for each palette comes from the theme. */
export interface Shape {
  d: string;
  fill?: Colour;
  stroke?: Colour;
  width?: number;
  opacity?: number;
  transform?: string;
}

/** The colours of all drawings, avatars too. */
export const paint = {
  ink: '#2B2A4C',
  white: '#FFFFFF',
  cream: '#FFDDB3',
  red: '#EF4E5E',
  pink: '#FF94B4',
  orange: '#FF8B3D',
  yellow: '#FFC93F',
  amber: '#F2A01E',
  rust: '#CC6D14',
  green: '#3FBF73',
  pine: '#22915B',
  mint: '#6FD9BE',
  sky: '#8CC5FF',
  blue: '#3D7BF0',
  mist: '#CDD6E8',
  grey: '#97A1B8',
} as const;

export const circle = (x: number, y: number, r: number) =>
  `M${x - r} ${y}a${r} ${r} 0 1 0 ${2 * r} 0a${r} ${r} 0 1 0 ${-2 * r} 0z`;

/** Of four curves at any size, so that one morphs into another. An arc is cut into more or fewer. */
export function oval(x: number, y: number, rx: number, ry = rx) {
  const [h, v] = [rx * 0.552, ry * 0.552];
  return `M${x - rx} ${y}c0 ${-v} ${rx - h} ${-ry} ${rx} ${-ry}s${rx} ${ry - v} ${rx} ${ry}s${h - rx} ${ry} ${-rx} ${ry}s${-rx} ${v - ry} ${-rx} ${-ry}z`;
}

export const box = (x: number, y: number, width: number, height: number, corner: number) =>
  `M${x + corner} ${y}h${width - 2 * corner}a${corner} ${corner} 0 0 1 ${corner} ${corner}v${height - 2 * corner}a${corner} ${corner} 0 0 1 ${-corner} ${corner}h${2 * corner - width}a${corner} ${corner} 0 0 1 ${-corner} ${-corner}v${2 * corner - height}a${corner} ${corner} 0 0 1 ${corner} ${-corner}z`;
