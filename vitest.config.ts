import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

const src = fileURLToPath(new URL('./src', import.meta.url));
const webFirst = ['.web.tsx', '.web.ts', '.web.js', '.tsx', '.ts', '.jsx', '.js', '.mjs', '.json'];
const define = { __DEV__: 'false', 'process.env.EXPO_OS': '"web"' };

export default defineConfig({
  test: {
    projects: [
      {
        define,
        resolve: { alias: { '@': src }, extensions: webFirst },
        test: {
          name: 'pure',
          include: ['{src,localnet,scripts,e2e}/**/*.test.ts'],
          isolate: false,
        },
      },
      {
        define,
        resolve: {
          alias: {
            '@': src,
            'react-native': 'react-native-web',
            '@react-native/assets-registry/registry': 'react-native-web/dist/modules/AssetRegistry',
          },
          extensions: webFirst,
          mainFields: ['module', 'main'],
        },
        test: {
          name: 'ui',
          include: ['src/**/*.test.tsx'],
          environment: 'happy-dom',
          // Packages that import react-native themselves need the alias too.
          server: { deps: { inline: [/react-native-(?!web)/, /@react-navigation/] } },
        },
      },
    ],
  },
});
