/*
 * Has Expo generate the Android and iOS projects once in a temporary folder, then compares the
 * generated files with what a release build needs. The hook before the tests fills the three
 * variables below: the folder, the parsed manifest and the parsed Info.plist. The tests only read
 * them, so their order doesn't matter. Gradle files, the Podfile and the Xcode project are matched
 * as text, so a change in how Expo lays them out can fail a test too.
 */
import { copyFile, mkdtemp, readFile, rm, symlink } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import plist from '@expo/plist';
import { AndroidConfig } from 'expo/config-plugins';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { root, run } from '../../scripts/run';
import { release, releaseVariables } from './release';

// What Gradle and Xcode would be given. Libraries add to Android's manifest only when Gradle builds.
let project: string;
let manifest: AndroidConfig.Manifest.AndroidManifest;
let info: Record<string, unknown>;
const textOf = (path: string) => readFile(join(project, path), 'utf8');

beforeAll(async () => {
  project = await mkdtemp(join(tmpdir(), 'quillon-prebuild-'));
  // Copied and not linked, since prebuild can rewrite package.json and would reach the
  // repository's own through a link. The folders are linked, which spares copying node_modules.
  for (const file of ['app.config.ts', 'package.json', 'tsconfig.json'])
    await copyFile(join(root, file), join(project, file));
  for (const folder of ['assets', 'node_modules', 'src']) await symlink(join(root, folder), join(project, folder));
  // The team is made up here, and the signing test below looks for the same value.
  const env = { ...releaseVariables, APPLE_TEAM_ID: 'TEAM123456' };
  // The second time the projects are there already, as they are when a debug build is made again.
  for (let time = 0; time < 2; time++) await run('expo', ['prebuild', project, '--no-install'], { quiet: true, env });
  manifest = await AndroidConfig.Manifest.readAndroidManifestAsync(
    join(project, 'android/app/src/main/AndroidManifest.xml'),
  );
  info = plist.parse(await textOf('ios/Quillon/Info.plist'));
}, 300_000);
// Removes the links to the folders, not what they point to.
afterAll(() => rm(project, { recursive: true, force: true }));

test('both apps have the id of the build', async () => {
  expect(await textOf('android/app/build.gradle')).toContain(`applicationId '${release.APPLICATION_ID}'`);
  expect(await textOf('ios/Quillon.xcodeproj/project.pbxproj')).toMatch(
    new RegExp(`PRODUCT_BUNDLE_IDENTIFIER = "?${release.APPLICATION_ID}"?;`),
  );
});

test('only debug builds of Android are signed with the key that everybody has', async () => {
  // Cuts the file where the two blocks open: `keys` runs from signingConfigs to buildTypes,
  // `types` from there on. This counts on each block opening once, in that order.
  const [, keys, types] = (await textOf('android/app/build.gradle')).split(/\b(?:signingConfigs|buildTypes) \{/);
  // The match can't pass the first closing brace after the type's name, so the signingConfig of
  // another build type isn't taken by mistake.
  const keyOf = (type: string) => new RegExp(`\\b${type} \\{[^}]*\\n *signingConfig (.+)`).exec(types!)?.[1];
  expect([keyOf('debug'), keyOf('release')]).toEqual(['signingConfigs.debug', 'signingConfigs.release']);
  // Reaches over one nested block, as in `release { if (...) { ... } }`, up to the brace that
  // closes the inner one.
  const ofRelease = /\brelease \{[^{]*\{[^}]*\}/.exec(keys!)?.[0];
  // Takes what follows each name that ends in "Password". There have to be exactly two, both read
  // from the environment, so that no password is written into the project.
  expect(ofRelease?.match(/(?<=Password ).+/g)).toEqual(Array(2).fill("System.getenv('KEYSTORE_PASSWORD')"));
});

test('iOS signs as the given team, and speaks the languages of the app in its own sheets too', async () => {
  expect(await textOf('ios/Quillon.xcodeproj/project.pbxproj')).toMatch(/DEVELOPMENT_TEAM = "?TEAM123456"?;/);
  expect(info.CFBundleLocalizations).toEqual(['en', 'de', 'es', 'fr', 'it', 'pt', 'ru', 'uk']);
});

test('Android asks for what the app uses, and blocks what it does not', () => {
  // A level of "32" gives " up to API 32", and a permission without a level gives nothing.
  const upTo = ({ 'android:maxSdkVersion': level }: Record<string, string | undefined>) =>
    level ? ` up to API ${level}` : '';
  // Android takes permissions from both lists, and the manifest may lack either.
  const { 'uses-permission': always = [], 'uses-permission-sdk-23': fromApi23 = [] } = manifest.manifest;
  const permissions = [...always, ...fromApi23].map(({ $ }) => [
    $['android:name'].replace('android.permission.', ''),
    $['tools:node'] === 'remove' ? 'blocked' : `asked${upTo($)}`,
  ]);
  // The whole list is compared, so a permission that a new dependency's config plugin adds fails
  // here until somebody decides on it. "Blocked" stands for tools:node="remove", which makes
  // Gradle drop the permission even when a library's manifest asks for it.
  expect(Object.fromEntries(permissions)).toEqual({
    ACCESS_COARSE_LOCATION: 'asked',
    ACCESS_FINE_LOCATION: 'asked',
    BLUETOOTH: 'asked',
    BLUETOOTH_ADMIN: 'asked',
    BLUETOOTH_CONNECT: 'asked',
    BLUETOOTH_SCAN: 'asked',
    CAMERA: 'asked',
    INTERNET: 'asked',
    USE_BIOMETRIC: 'asked',
    USE_FINGERPRINT: 'asked',
    VIBRATE: 'asked',
    READ_EXTERNAL_STORAGE: 'asked up to API 32',
    WRITE_EXTERNAL_STORAGE: 'asked up to API 32',
    READ_MEDIA_IMAGES: 'blocked',
    RECORD_AUDIO: 'blocked',
    SYSTEM_ALERT_WINDOW: 'blocked',
  });
});

// When Gradle merges the manifests, tools:replace lets the app's values win. Without it, a library
// with another value for one of these attributes would stop the build.
test('no library gets the app into a backup of Android, or mirrored in a language that is written from right to left', () => {
  expect(AndroidConfig.Manifest.getMainApplicationOrThrow(manifest).$).toMatchObject({
    'android:allowBackup': 'false',
    'android:dataExtractionRules': '@xml/secure_store_data_extraction_rules',
    'android:fullBackupContent': '@xml/secure_store_backup_rules',
    'android:supportsRtl': 'false',
    'tools:replace': 'android:allowBackup,android:dataExtractionRules,android:fullBackupContent,android:supportsRtl',
  });
});

test('a release build for Android keeps the code that libraries look up by name, and has the memory for it', async () => {
  expect(
    (await textOf('android/gradle.properties')).match(/^(android\.enableMinify|org\.gradle\.jvmargs).*/gm),
  ).toEqual(['android.enableMinifyInReleaseBuilds=false', 'org.gradle.jvmargs=-Xmx4096m -XX:MaxMetaspaceSize=1024m']);
});

test("every library is told the app's version of Android before Gradle reads it, and once", async () => {
  // Splits at each line that applies a plugin, so `before` is what Gradle runs ahead of the first
  // one. The version has to be set there, and nowhere after it.
  const [before, ...after] = (await textOf('android/build.gradle')).split(/^apply plugin:/m);
  expect(before!.match(/.*compileSdk.*/g)).toEqual([
    '    library.androidComponents.finalizeDsl { it.compileSdk = rootProject.ext.compileSdkVersion }',
  ]);
  expect(after.join()).not.toContain('compileSdk');
});

test('iOS says in our own words what each permission is for', () => {
  // Picks the keys by their ending, so a text that a library adds for a further permission fails
  // the test as well.
  expect(Object.fromEntries(Object.entries(info).filter(([key]) => key.endsWith('UsageDescription')))).toEqual({
    NSBluetoothAlwaysUsageDescription: 'Quillon uses Bluetooth to talk to your Ledger.',
    NSCameraUsageDescription: 'Quillon uses the camera to scan QR codes.',
    NSFaceIDUsageDescription: 'Quillon opens your wallet when it sees your face.',
    NSMicrophoneUsageDescription: 'Quillon records sound when you film or speak for a web page or for support.',
    NSPhotoLibraryAddUsageDescription: 'Quillon saves the picture that you share.',
    NSPhotoLibraryUsageDescription: 'Quillon reads a QR code from the picture that you choose.',
  });
});

test('iOS is set up for push notifications, the camera, Face ID and the native cryptography', async () => {
  expect(await textOf('ios/Quillon/Quillon.entitlements')).toContain('aps-environment');
  const podfile = await textOf('ios/Podfile');
  expect(podfile).toMatch(/setup_permissions\(\[\s*'Camera',\s*'FaceID'/);
  expect(podfile).toContain('react-native-quick-crypto');
});

test('both apps open the same link schemes', () => {
  const schemes = ['quillon', 'quillon-test', 'ton', 'ton-test', 'tc', 'solana'];
  // Compared as sets, since the order in the manifest doesn't matter. Android's list also has
  // https, from the web links claimed below; iOS has the application id as one more scheme.
  expect(new Set(AndroidConfig.Scheme.getSchemesFromManifest(manifest))).toEqual(new Set([...schemes, 'https']));
  expect(info.CFBundleURLTypes).toEqual([{ CFBundleURLSchemes: [...schemes, release.APPLICATION_ID] }]);
});

test('both apps claim the web links of the build, and Android only the paths that the app reads on each host', async () => {
  const hosts = [release.WEB_HOST, release.TESTNET_WEB_HOST];
  const withWww = hosts.map((host) => `www.${host}`);
  expect(
    plist.parse(await textOf('ios/Quillon/Quillon.entitlements'))['com.apple.developer.associated-domains'],
  ).toEqual([...hosts, ...withWww].map((host) => `applinks:${host}`));

  const filters = AndroidConfig.Manifest.getMainActivityOrThrow(manifest)['intent-filter'] ?? [];
  // Leaves out the filters for the app's own schemes, which Android has no host to verify for.
  const verified = filters.filter(({ $ }) => $?.['android:autoVerify'] === 'true');
  const shared = ['/transfer/*', '/connect/*', '/ton-connect*', '/nuvela*'];
  const pages = ['/inapp', '/external', '/new-wallet', '/deposit', '/security', '/earnings', '/swap', '/send'];
  const own = [...shared, '/app/*', '/changelly/transaction/*', ...pages];
  const claim = ({ $ }: { $: Record<string, string | undefined> }) =>
    `${$['android:scheme']}://${$['android:host']}${$['android:path'] ?? `${$['android:pathPrefix']}*`}`;
  // Expects four filters, one for each host: the two plain hosts with all paths, then their www
  // forms with only the shared ones.
  expect(verified.map(({ data }) => data?.map(claim))).toEqual([
    ...hosts.map((host) => own.map((path) => `https://${host}${path}`)),
    ...withWww.map((host) => shared.map((path) => `https://${host}${path}`)),
  ]);
  // A link tapped in a browser reaches the app only if the filter has both categories.
  for (const { category } of verified) {
    expect(category?.map(({ $ }) => $['android:name'].split('.').at(-1))).toEqual(['BROWSABLE', 'DEFAULT']);
  }
});
