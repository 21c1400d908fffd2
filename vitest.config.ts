/*
 * Splits the tests into two projects by file ending: `.test.ts` runs as 'pure', and `.test.tsx`
 * under src as 'ui', in happy-dom with react-native-web in place of react-native. Both share
 * constants, the order of extensions, time limits and the setup file. Files of 'pure' aren't
 * isolated from each other, so they rely on that setup file to put globals and timers back after
 * each one.
 */
import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';
import packageJson from './package.json' with { type: 'json' };

/**
 * `fileURLToPath` also decodes the path: a folder with a space would otherwise keep its %20.
 */
const src = fileURLToPath(new URL('./src', import.meta.url));
/**
 * The first match wins, so './x' finds x.web.tsx before x.tsx.
 */
const extensions = ['.web.tsx', '.web.ts', '.web.js', '.tsx', '.ts', '.jsx', '.js', '.mjs', '.json'];
/**
 * Values are inserted as source code, hence the inner quotes: without them 'web' would become a
 * variable name.
 */
const define = { __DEV__: 'false', 'process.env.EXPO_OS': '"web"' };

// These are written for Metro: they import react-native, pictures and files without an ending. So they are bundled
// before a test imports them.
const madeForMetro = Object.keys(packageJson.dependencies).filter((name) =>
  /^(expo-|@react-navigation\/|react-native-(?!web$|nitro|quick|ble-plx|image-colors))/.test(name),
);

const picture = /\.(png|jpe?g|webp|ttf|wasm)$/;
/**
 * Each such import resolves to one virtual module whose default export is 1, so the files
 * themselves are never loaded. It is registered twice, for the project's own modules and for the
 * dependencies that the optimizer bundles.
 */
const noPictures = {
  name: 'no-pictures',
  resolveId: { filter: { id: picture }, handler: () => '\0picture' },
  load: { filter: { id: /^\0picture$/ }, handler: () => 'export default 1' },
};

/** They only end what hangs: key derivation and the local network are slow on a busy machine. */
const limits = { testTimeout: 30_000, hookTimeout: 30_000 };

/**
 * In 'ui', react-native is matched by an exact pattern, since a plain string would also rewrite
 * paths below it, such as 'react-native/x'.
 */
export default defineConfig({
  test: {
    projects: [
      {
        define,
        resolve: { alias: { '@': src }, extensions },
        test: {
          name: 'pure',
          setupFiles: 'vitest.setup.ts',
          ...limits,
          include: ['{src,localnet,scripts,e2e}/**/*.test.ts'],
          isolate: false,
        },
      },
      {
        define,
        plugins: [{ ...noPictures, enforce: 'pre' }],
        resolve: {
          alias: [
            { find: '@', replacement: src },
            { find: /^react-native$/, replacement: 'react-native-web' },
            {
              find: '@react-native/assets-registry/registry',
              replacement: 'react-native-web/dist/modules/AssetRegistry/index.js',
            },
          ],
          extensions,
          mainFields: ['browser', 'module', 'main'],
        },
        test: {
          name: 'ui',
          setupFiles: 'vitest.setup.ts',
          ...limits,
          include: ['src/**/*.test.tsx'],
          environment: 'happy-dom',
          deps: {
            optimizer: {
              client: {
                enabled: true,
                include: madeForMetro,
                rolldownOptions: { plugins: [noPictures], resolve: { extensions }, shimMissingExports: true },
              },
            },
          },
        },
      },
    ],
  },
});
