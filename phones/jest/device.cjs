// A phone with Face ID, in the place of what jest-expo doesn't fake by itself.
// React's test mode never comes to rest with two suspended parts, so a frozen one is only hidden here.
jest.mock('../../src/ui/components/Freeze', () => {
  const { Component, createElement } = require('react');
  class Freeze extends Component {
    /**
     * An update is skipped if the part is frozen both before and after it. The update that freezes
     * still renders, which is what sets display to none, and so does the one that thaws. While
     * frozen, new children are held back until then.
     */
    shouldComponentUpdate = ({ freeze }) => !(freeze && this.props.freeze);
    render() {
      const { freeze, children } = this.props;
      // The children stay mounted under a hidden View, so they keep their state.
      return createElement('View', { style: { flex: 1, display: freeze ? 'none' : 'flex' } }, children);
    }
  }
  return { Freeze };
});
jest.mock('react-native-image-colors/build/module', () => ({
  // Each platform has its own names for the colours, with the same two values behind them, so that
  // one expectation in imageColors.test.ts fits both.
  getColors: async () =>
    process.env.EXPO_OS === 'ios'
      ? { platform: 'ios', primary: '#FFFFFF', background: '#123456' }
      : { platform: 'android', dominant: '#FFFFFF', average: '#123456' },
}));
jest.mock('react-native-nitro-modules', () => ({}));
jest.mock('react-native-permissions', () => require('react-native-permissions/mock'));
// A mock function, so that base64.test.ts can count the native reads. Buffer skips characters it
// doesn't know and throws at none of them, so a refusal of bad text has to come from the app.
jest.mock('react-native-quick-base64', () => ({
  toByteArray: jest.fn((text) => Uint8Array.from(Buffer.from(text, 'base64'))),
}));
// There is nothing to install under Node, whose own pbkdf2 derives real keys here.
jest.mock('react-native-quick-crypto', () => ({ install() {}, pbkdf2: require('node:crypto').pbkdf2 }));
jest.mock('react-native-safe-area-context', () => require('react-native-safe-area-context/jest/mock').default);
jest.mock('react-native-share', () => ({ open: async () => ({ success: true }) }));
jest.mock('react-native-webview', () => 'WebView');
jest.mock('react-native-worklets', () => ({
  ...jest.requireActual('react-native-worklets'),
  getUIRuntimeHolder: () => ({}),
}));
jest.mock('expo-camera', () => ({
  ...jest.requireActual('expo-camera'),
  Camera: { requestCameraPermissionsAsync: async () => ({ granted: true }) },
}));
jest.mock('expo-device', () => ({ isDevice: true, modelId: null }));
// The storefront has three letters on iOS and two on Android, so code that reads the country meets
// both forms.
jest.mock('expo-iap', () => ({
  initConnection: jest.fn(async () => true),
  getStorefront: jest.fn(async () => (process.env.EXPO_OS === 'ios' ? 'DEU' : 'DE')),
  endConnection: jest.fn(async () => true),
}));
jest.mock('expo-local-authentication', () => ({
  ...jest.requireActual('expo-local-authentication'),
  getEnrolledLevelAsync: async () => 3,
  supportedAuthenticationTypesAsync: async () => [2],
}));
jest.mock('expo-network', () => ({
  ...jest.requireActual('expo-network'),
  getNetworkStateAsync: async () => ({ isInternetReachable: true }),
}));
jest.mock('expo-screen-capture', () => ({
  ...jest.requireActual('expo-screen-capture'),
  addScreenshotListener: () => ({ remove() {} }),
}));
jest.mock('expo-secure-store', () => {
  const items = new Map();
  return {
    canUseBiometricAuthentication: () => true,
    getItem: jest.fn((name) => items.get(name) ?? null),
    AFTER_FIRST_UNLOCK_THIS_DEVICE_ONLY: 7,
    setItem: jest.fn((name, value) => void items.set(name, value)),
    getItemAsync: async (name) => items.get(name) ?? null,
    setItemAsync: jest.fn(async (name, value) => void items.set(name, value)),
    deleteItemAsync: async (name) => void items.delete(name),
  };
});

// Comes after the fakes are registered, so whatever it requires gets them.
require('../engine.js');
// Code that asks whether the app is in the foreground hears yes from the start.
require('react-native').AppState.currentState = 'active';
// jest-expo gives a library's fake module to that library alone, and the port of links listens to this one itself.
globalThis.expo.modules.ExpoLinking = { getLinkingURL: () => null, clearInitialURL() {}, addListener() {} };
