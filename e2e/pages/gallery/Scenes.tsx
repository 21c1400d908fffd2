/*
 * Draws the app's mark and every scene of the scenes table, the small ones together in a row at
 * size 100 and the others each under its own name at their default size.
 */
import { View } from 'react-native';
import { AppMark } from '@/ui/drawings/AppMark';
import { Scene } from '@/ui/drawings/Scene';
import { type SceneName, scenes } from '@/ui/drawings/scenes';
import { Sample } from './Sample';

const names = Object.keys(scenes) as SceneName[];
/**
 * The limit is exclusive: 199 is small, 200 isn't.
 */
const isSmall = (name: SceneName) => scenes[name].width < 200;

export function Scenes() {
  return (
    <>
      <Sample name="The app's mark">
        <AppMark />
      </Sample>
      <Sample name="Small" row>
        {names.filter(isSmall).map((name) => (
          <Scene key={name} name={name} size={100} />
        ))}
      </Sample>
      {names
        .filter((name) => !isSmall(name))
        .map((name) => (
          <Sample key={name} name={name}>
            <View>
              <Scene name={name} />
            </View>
          </Sample>
        ))}
    </>
  );
}
