import { type ComponentType, createElement } from 'react';

/**
 * Keeps texts and text fields at their own size, whatever size the system's settings ask for. Call it before any is
 * drawn.
 */
export function ignoreFontScaling(): void {
  // The module's own object: importers read its components from there when they draw.
  const native = require('react-native');
  for (const name of ['Text', 'TextInput']) {
    const original = native[name];
    Object.defineProperty(native, name, { value: Object.assign(unscaled(original), original), enumerable: true });
  }
}

interface Props {
  allowFontScaling?: boolean;
}

const unscaled = (component: ComponentType<Props>) => (props: Props) =>
  createElement(component, { allowFontScaling: false, ...props });
