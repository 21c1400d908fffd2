import { existsSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { findAndroidSdk } from './androidSdk';
import './endWithParent';
import { root, run } from './run';

// The signed app for the stores and for one's own phone, with the servers and the key of `release.env`. See docs/phones.md.

/** Reads `release.env`, and raises the list of what it lacks. `files` are settings that name one, if they are there. */
async function readRelease(needed: string[], files: string[] = []): Promise<void> {
  const file = join(root, 'release.env');
  if (!existsSync(file)) throw new Error('Write the file release.env first: docs/phones.md says what stands in it.');
  process.loadEnvFile(file);
  const faults = needed.filter((name) => !process.env[name]).map((name) => `${name} is missing`);
  for (const name of files) {
    const path = process.env[name];
    if (path && !existsSync(resolve(root, path))) faults.push(`${name} names no file`);
  }
  await import('../src/core/settings').then(
    ({ isLocalBuild }) => isLocalBuild && faults.push('No EXPO_PUBLIC_ setting names a server over https'),
    ({ message }) => faults.push(message),
  );
  if (faults.length > 0) throw new Error(`release.env isn't complete.\n${faults.join('\n')}`);
}

/** Made anew, the project keeps nothing of an earlier build, and Gradle no bundle with other settings. */
const makeProject = (platform: 'android' | 'ios') =>
  run('expo', ['prebuild', '--clean', '--platform', platform], { env: { CI: '1' } });

async function releaseAndroid(): Promise<void> {
  await readRelease(['KEYSTORE_FILE', 'KEYSTORE_PASSWORD', 'KEY_ALIAS'], ['KEYSTORE_FILE', 'GOOGLE_SERVICES_FILE']);
  findAndroidSdk();
  await makeProject('android');
  const cwd = join(root, 'android');
  const env = { KEYSTORE_FILE: resolve(root, process.env.KEYSTORE_FILE!) };
  await run(join(cwd, 'gradlew'), ['app:bundleRelease', 'app:assembleRelease'], { cwd, env });
  const outputs = join(cwd, 'app/build/outputs');
  console.log(`\nFor the store: ${outputs}/bundle/release/app-release.aab`);
  console.log(`For your own phone: ${outputs}/apk/release/app-release.apk`);
}

async function releaseIos(): Promise<void> {
  await readRelease(['APPLE_TEAM_ID']);
  await run('xcodebuild', ['-version'], { quiet: true }).catch((cause) => {
    throw new Error(`This needs a Mac with Xcode.\n${cause}`);
  });
  await makeProject('ios');
  const archive = join(root, 'dist/Quillon.xcarchive');
  await run('xcodebuild', [
    'archive',
    ...['-workspace', 'ios/Quillon.xcworkspace', '-scheme', 'Quillon', '-configuration', 'Release'],
    ...['-destination', 'generic/platform=iOS', '-archivePath', archive, '-allowProvisioningUpdates'],
  ]);
  // Xcode sends it on: to the store, to testers or to a registered phone.
  await run('open', [archive]);
}

const [platform] = process.argv.slice(2);
try {
  if (platform === 'android') await releaseAndroid();
  else if (platform === 'ios') await releaseIos();
  else throw new Error('npm run release android, or npm run release ios');
  process.exit(0);
} catch (error) {
  console.error((error as Error).message);
  process.exit(1);
}
