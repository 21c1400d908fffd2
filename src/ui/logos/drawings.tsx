/*
 * Draws the app's logos and status icons as vector shapes, with no image files. Each icon goes
 * through one wrapper that sets up a square 48-unit canvas, so the caller's width and height only
 * scale it. The simple logos come from a factory that takes a path, a line width and a disc
 * colour, while the others put their own shapes in the wrapper. Lettering is made of stroked
 * lines, not of a font.
 */
import type { ReactNode } from 'react';
import Svg, { Circle, Path, type SvgProps } from 'react-native-svg';

interface DrawingProps {
  width: number;
  height: number;
}

/**
 * Without `fill: 'none'` SVG would fill the area that an open letter encloses with black. It has
 * to be left out for a shape that is meant to be solid.
 */
const line = { strokeLinecap: 'round', strokeLinejoin: 'round', fill: 'none' } as const;

/**
 * The caller's props are spread after the defaults and so win over them: the written-out name
 * replaces the square canvas by one of 88 by 20 this way.
 */
function Drawing({ children, ...rest }: DrawingProps & SvgProps & { children: ReactNode }) {
  return (
    <Svg viewBox="0 0 48 48" aria-hidden {...rest}>
      {children}
    </Svg>
  );
}

/** Letters on a disc in the party's colour. */
function monogram(letters: string, strokeWidth: number, background: string) {
  // Makes a new component type with each call, so call it at module level: made during a render,
  // the icon would be mounted anew every time.
  return (props: DrawingProps) => (
    <Drawing {...props}>
      <Circle cx={24} cy={24} r={24} fill={background} />
      <Path d={letters} stroke="#FFFFFF" strokeWidth={strokeWidth} {...line} />
    </Drawing>
  );
}

export const IcExmo = monogram('M19.9 16.2H11v15.7h9M11 24h7.3M26.4 16.2l10.6 15.7M37 16.2L26.4 31.8', 3.9, '#2B6CF6');
export const IcFtx = monogram(
  'M14.7 18.3H8.2v11.5M8.2 24.2h5.3M19.5 18.3h7.8M23.4 18.3v11.5M32 18.3l7.8 11.5M39.8 18.3L32 29.7',
  2.9,
  '#0295AF',
);
export const IcOkx = monogram(
  'M12.2 18.5C9.8 18.5 8.1 20.8 8.1 24s1.6 5.5 4.1 5.5S16.3 27.2 16.3 24S14.7 18.5 12.2 18.5zM20.9 18.5v11M27.8 18.5L20.9 25.2M23.7 22.6L27.9 29.5M32.4 18.5l7.4 11M39.9 18.5L32.4 29.5',
  2.7,
  '#2E3138',
);
export const IcFoundation = monogram('M11 16.2h10.6M16.3 16.2v15.7M37 16.2h-8.9v15.7M28.1 24.2h7.3', 3.9, '#3595D3');
export const IcProxyCashSmall = monogram(
  'M10.9 31.6V16.4h5.2a4.3 4.3 0 0 1 0 8.7h-5.2M37.1 19.9C36.1 17.7 34.5 16.4 32.4 16.4C29.1 16.4 26.8 19.5 26.8 24s2.3 7.6 5.7 7.6c2.1 0 3.7-1.3 4.7-3.5',
  3.8,
  '#5E54F2',
);
export const ChangellyLogo = monogram(
  'M30.8 18.6C29.5 15.7 27.4 14 24.6 14C20.2 14 17.2 18.1 17.2 24s3 10 7.4 10c2.7 0 4.9-1.7 6.1-4.6',
  5,
  '#0AA663',
);

/** The name, written out. */
export const ChangellyBigLogo = ({ color, ...props }: DrawingProps & { color: string }) => (
  <Drawing {...props} viewBox="0 0 88 20">
    <Path
      d="M8.2 7.3C7.6 5.8 6.5 4.9 5.1 4.9C2.9 4.9 1.4 7 1.4 10s1.5 5.1 3.8 5.1c1.4 0 2.5-.9 3.1-2.3M11.6 4.9v10.1M18.1 4.9v10.1M11.6 10h6.5M21.5 15.1L25.1 4.9l3.6 10.1M22.9 11.8h4.5M32.1 15.1V4.9l6.9 10.1V4.9M49.3 7.3C48.7 5.8 47.6 4.9 46.1 4.9C43.9 4.9 42.4 7 42.4 10s1.5 5.1 3.8 5.1C48.2 15.1 49.6 13.5 49.6 10.7H46.9M58.8 4.9H53v10.1h5.8M53 10h4.7M62.2 4.9v10.1h5.4M71 4.9v10.1h5.4M79.8 4.9l3.4 5.1L86.6 4.9M83.2 10v5.1"
      stroke={color}
      strokeWidth={1.7}
      {...line}
    />
  </Drawing>
);

/** Stands on the coloured header of the home screen. */
export const IcSupportMain = (props: DrawingProps) => (
  <Drawing {...props}>
    <Circle cx={24} cy={24} r={24} fill="#FFFFFF" fillOpacity={0.16} />
    <Path
      d="M13 26v-2.5a11 11 0 0 1 22 0V26M13 25h4.5v8.5H16a3 3 0 0 1-3-3zM35 25h-4.5v8.5H32a3 3 0 0 0 3-3zM33.5 33c-1 2.5-3.5 3.7-7 3.7"
      stroke="#FFFFFF"
      strokeWidth={2.8}
      {...line}
    />
  </Drawing>
);

/**
 * The outline has the fill's colour and is 4 wide, so it rounds the corners and adds 2 on each
 * side: the shape spans 3 to 45 instead of 5 to 43. The last stroke is only .01 long, and its
 * round caps turn it into a dot 5 across.
 */
export const IcSpam = (props: DrawingProps) => (
  <Drawing {...props}>
    <Path
      d="M16 5h16l11 11v16L32 43H16L5 32V16z"
      fill="#FF415C"
      stroke="#FF415C"
      strokeWidth={4}
      strokeLinejoin="round"
    />
    <Path d="M24 14v12M24 33.5v.01" stroke="#FFFFFF" strokeWidth={5} {...line} />
  </Drawing>
);
