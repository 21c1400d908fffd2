import { NavigationBar } from 'expo-navigation-bar';

export interface SystemNavigationBar {
  changeNavigationBarColor(color: string, light: boolean, animated: boolean): void;
}

/**
 * Android draws apps behind its navigation bar and takes no colour for it, so the buttons are made to stand out
 * against the colour. `light` asks for dark buttons whatever the colour is.
 */
export const navigationBar: SystemNavigationBar | null = {
  changeNavigationBarColor(color, light) {
    NavigationBar.setStyle(light || isBright(color) ? 'dark' : 'light');
  },
};

function isBright(color: string) {
  if (!/^#[0-9a-f]{6}$/i.test(color)) return color === 'white';
  const [red, green, blue] = [1, 3, 5].map((at) => Number.parseInt(color.slice(at, at + 2), 16)) as [
    number,
    number,
    number,
  ];
  return 0.299 * red + 0.587 * green + 0.114 * blue > 140;
}
