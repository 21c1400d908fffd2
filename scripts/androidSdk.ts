import { existsSync } from 'node:fs';
import { homedir } from 'node:os';
import { join } from 'node:path';

// Android Studio sets no variable for the SDK. It puts it into one of these folders: of macOS, Linux and Windows.
const usual = ['Library/Android/sdk', 'Android/Sdk', 'AppData/Local/Android/Sdk'];

/** Finds Android's SDK, and names it to all that is started from here on: Gradle knows the folder from nowhere else. */
export function findAndroidSdk(): string | undefined {
  const { ANDROID_HOME, ANDROID_SDK_ROOT } = process.env;
  const folders = [ANDROID_HOME, ANDROID_SDK_ROOT, ...usual.map((folder) => join(homedir(), folder))];
  const sdk = folders.find((folder) => folder && existsSync(folder));
  if (sdk) process.env.ANDROID_HOME = sdk;
  return sdk;
}
