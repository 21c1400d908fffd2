import { getDefaultConfig } from 'expo/metro-config';
import { tsImport } from 'tsx/esm/api';

// These packages offer a browser build only under conditions that Metro does not set by itself.
const browserBuilds = new Set(['openpgp', 'lib0/webcrypto']);

const config = getDefaultConfig(import.meta.dirname);
config.resolver.assetExts.push('wasm');
// Tests and pictures write there while an app runs, and it would load anew. Only the test pages are bundled from there.
if (!process.argv.includes('export:embed')) {
  config.resolver.blockList = [config.resolver.blockList, /^dist(?=$|[\\/])/].flat();
}
config.resolver.resolveRequest = (context, name, platform) => {
  // All of zod's languages, 42 KB gzipped. It imports English, the only one in use, by itself.
  if (name === '../locales/index.js' && context.originModulePath.includes('zod')) return { type: 'empty' };
  const conditions = { unstable_conditionNames: ['browser', 'import'], unstable_conditionsByPlatform: {} };
  return context.resolveRequest(browserBuilds.has(name) ? { ...context, ...conditions } : context, name, platform);
};

/** Gradle and Xcode make the bundle with the variables that they were started with. From an IDE those are none. */
async function refuseLocalRelease() {
  const { isLocalBuild } = await tsImport('./src/core/settings.ts', import.meta.url);
  if (isLocalBuild) throw new Error('A release build for phones needs the settings of its servers: see docs/phones.md');
}

// A start runs only the modules that it uses. One that must run at start is imported bare: import './x'.
const { getTransformOptions } = config.transformer;
config.transformer.getTransformOptions = async (entries, build, ...more) => {
  if (!build.dev && build.platform !== 'web') await refuseLocalRelease();
  const options = await getTransformOptions?.(entries, build, ...more);
  return { ...options, transform: { ...options?.transform, inlineRequires: true } };
};

export default config;
