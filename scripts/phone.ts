import { join } from 'node:path';
import { samplePhrase } from '../localnet/sample';
import { findAndroidSdk } from './androidSdk';
import './endWithParent';
import { needLocalnet } from './needLocalnet';
import { run } from './run';

// A debug build on an Android device or in the iOS simulator, against the local network. Further arguments go to Expo.
const [platform, ...options] = process.argv.slice(2);
const METRO_PORT = '8081';

/** The app asks 127.0.0.1, which on an Android device is the device. The simulator shares this machine's ports. */
async function leadPortsHere(ports: string[]): Promise<void> {
  const sdk = findAndroidSdk();
  const adb = sdk ? join(sdk, 'platform-tools/adb') : 'adb';
  try {
    for (const port of ports) await run(adb, ['reverse', `tcp:${port}`, `tcp:${port}`], { quiet: true });
  } catch (cause) {
    throw new Error(`This needs the Android SDK, and one phone with USB debugging or one running emulator.\n${cause}`);
  }
}

try {
  const urls = await needLocalnet();
  if (platform === 'android') await leadPortsHere([METRO_PORT, ...Object.values(urls).map((url) => new URL(url).port)]);
  console.log(`\nA wallet to try, with test money. Use these words nowhere else.\n\n${samplePhrase}\n`);
  // A native project that is there already would not follow app.config.ts by itself. With `CI` set, one that a release
  // build has left is made anew without a question.
  await run('expo', ['prebuild', '--platform', platform!], { env: { CI: '1' } });
  await run('expo', [`run:${platform}`, '--port', METRO_PORT, ...options]);
  process.exit(0);
} catch (error) {
  console.error((error as Error).message);
  process.exit(1);
}
