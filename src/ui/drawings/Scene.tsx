import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { G, Path } from 'react-native-svg';
import { baseTheme, type Theme } from '../theme/palettes';
import { useTheme } from '../theme/ThemeProvider';
import { type SceneData, type SceneName, scenes } from './scenes';
import type { Shape } from './shapes';

interface SceneProps {
  name: SceneName;
  /** Its width; its container's when absent. */
  size?: number;
  /** As large as fits into a container of a given height. */
  fits?: boolean;
}

/** A still picture in the colours of the palette. Silent: what it shows is said beside it. */
export const Scene = ({ name, size, fits }: SceneProps) => <Drawing scene={scenes[name]} size={size} fits={fits} />;

/** The same for a scene that a feature keeps by itself. */
export const Drawing = memo(function Drawing({ scene, size, fits }: Omit<SceneProps, 'name'> & { scene: SceneData }) {
  const theme = useTheme();
  const { width, height, things } = scene;
  return (
    <Svg
      viewBox={`0 0 ${width} ${height}`}
      width={size ?? '100%'}
      height={fits ? '100%' : size && (size * height) / width}
      style={size || fits ? undefined : { aspectRatio: width / height }}
      fill="none"
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden
    >
      {things.map(({ thing, x, y, scale = 1, turn = 0, isFlat }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: nothing in a still picture moves.
        <G key={index} transform={`translate(${x} ${y}) rotate(${turn}) scale(${scale})`}>
          {isFlat ? null : thing.map((shape) => <Rim key={keyOf(shape)} shape={shape} width={10 / scale} />)}
          {thing.map((shape) => (
            <Path
              key={keyOf(shape)}
              d={shape.d}
              fill={colour(shape.fill, theme)}
              stroke={colour(shape.stroke, theme)}
              strokeWidth={shape.width}
              opacity={shape.opacity}
              transform={shape.transform}
            />
          ))}
        </G>
      ))}
    </Svg>
  );
});

/** A scene that takes the height that its column has left, up to the height at the given width. */
export function YieldingScene({ name, size }: Required<Pick<SceneProps, 'name' | 'size'>>) {
  const { width, height } = scenes[name];
  return (
    <View style={{ flexGrow: 1, minHeight: 80, maxHeight: (size * height) / width }}>
      <View style={StyleSheet.absoluteFill}>
        <Scene name={name} fits />
      </View>
    </View>
  );
}

const keyOf = ({ d, fill, stroke, transform }: Shape) => [d, fill, stroke, transform].join();

/** The shape once more, white and larger. */
function Rim({ shape, width }: { shape: Shape; width: number }) {
  const inside = Number(/scale\((.*?)\)/.exec(shape.transform ?? '')?.[1] ?? 1);
  return (
    <Path
      d={shape.d}
      fill={shape.fill && 'white'}
      stroke="white"
      strokeWidth={(shape.width ?? 0) + width / inside}
      transform={shape.transform}
    />
  );
}

const colour = (name: Shape['fill'], theme: Theme) =>
  name && Object.hasOwn(baseTheme, name) ? theme[name as keyof Theme] : name;
