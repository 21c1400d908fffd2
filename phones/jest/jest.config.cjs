/**
 * Makes two Jest projects, android and ios, out of jest-expo's presets, so each test runs once for
 * each platform.
 */
const { join } = require('node:path');

/** Packages that come as modules or in a dialect, which Jest can't run as they are. */
const compiled = [
  '@?react-native',
  '@?expo',
  '@react-navigation',
  'standard-navigation',
  '@noble',
  '@scure',
  '@shopify',
  '@intercom',
  '@ledgerhq/[^/]+/node_modules/uuid',
  'eventsource-parser',
  'iso-3166',
  'jotai',
  'mixpanel',
  'openpgp',
  'uqr',
  'uuid',
];

function project(platform) {
  // These two options belong to the whole run, not to one project, so they are kept out of the
  // result.
  const { watchPlugins, passWithNoTests, ...preset } = require(`jest-expo/${platform}/jest-preset`);
  // The key must be the preset's own, letter for letter, or there is nothing to take apart and the
  // config throws.
  const [babel, options] = preset.transform['\\.[jt]sx?$'];
  // Tells the Babel preset that it may apply the React Compiler.
  const caller = { ...options.caller, supportsReactCompiler: true };
  const compile = [babel, { ...options, caller, plugins: [join(__dirname, 'importAsRequire.cjs')] }];
  return {
    ...preset,
    rootDir: join(__dirname, '../..'),
    roots: ['<rootDir>/phones/jest'],
    testMatch: ['**/*.test.ts?(x)'],
    resolver: 'react-native-reanimated/jest/resolver',
    moduleNameMapper: {
      ...preset.moduleNameMapper,
      '^@/(.*)$': '<rootDir>/src/$1',
      '^lib0/webcrypto$': '<rootDir>/node_modules/lib0/dist/webcrypto.cjs',
      '^openpgp$': '<rootDir>/node_modules/openpgp/dist/openpgp.min.mjs',
    },
    transform: { ...preset.transform, '\\.[jt]sx?$': compile, '\\.mjs$': compile },
    transformIgnorePatterns: [`/node_modules/(?!(${compiled.join('|')}))`, ...preset.transformIgnorePatterns.slice(1)],
    setupFiles: [...preset.setupFiles, 'react-native-gesture-handler/jestSetup', join(__dirname, 'device.cjs')],
  };
}

// The app's notes outlast its test, which Jest takes for a failure. `--silent=false` shows them.
module.exports = { silent: true, projects: ['android', 'ios'].map(project), testTimeout: 900_000, maxWorkers: 2 };
