import { readdirSync } from 'node:fs';
import { createRequire } from 'node:module';
import { parse } from 'node:path';
import type { ExpoConfig } from 'expo/config';
import {
  AndroidConfig,
  type ConfigPlugin,
  withAndroidManifest,
  withAppBuildGradle,
  withGradleProperties,
  withProjectBuildGradle,
} from 'expo/config-plugins';
import { register } from 'tsx/cjs/api';
import type * as LinkForms from './src/core/links/linkForms';
import type * as SettingsFile from './src/core/settings';

// Expo compiles this one file and none that it imports.
const source = createRequire(`${__dirname}/app.config.ts`);
const unregister = register();
// The known parties come with pictures, which play no part here.
source.extensions['.webp'] = () => {};
// A setting that is missing or can't be read ends every build here, with the list.
const { settings }: typeof SettingsFile = source('./src/core/settings');
source('./src/sync/parties/checkKnownWallets').checkKnownWallets(settings);
const { appName, appVersion } = source('./src/platform/appVersion');
const { linkSchemes, productHosts, claimedPaths }: typeof LinkForms = source('./src/core/links/linkForms');
unregister();

const faceIDPermission = 'Quillon opens your wallet when it sees your face.';
const cameraPermission = 'Quillon uses the camera to scan QR codes.';
// The app itself never listens. But web pages and the support chat may have the user film something, and iOS ends an app
// that doesn't say why.
const microphonePermission = 'Quillon records sound when you film or speak for a web page or for support.';

/** English, and one for each table. */
const languages = ['en', ...readdirSync(`${__dirname}/src/i18n/tables`).map((file) => parse(file).name)];

/** This plugin works for Android alone: it would write Apple's entitlement into Info.plist, where that does nothing. */
const walletPayPlugin: [string, object] = [
  '@expensify/react-native-wallet',
  { googleTapAndPaySdkPath: './tapandpay.zip', enableApplePayProvisioning: false },
];

/** One filter for each host: within a filter, Android joins every host with every path. */
function webLinksOn(host: string) {
  const { prefixes, paths } = claimedPaths(host);
  const claims = [...prefixes.map((pathPrefix) => ({ pathPrefix })), ...paths.map((path) => ({ path }))];
  return {
    action: 'VIEW',
    autoVerify: true,
    category: ['BROWSABLE', 'DEFAULT'],
    data: claims.map((claim) => ({ scheme: 'https', host, ...claim })),
  };
}

/** `phones/builds/prebuild.test.ts` checks what the native projects make of this. */
const config: ExpoConfig = {
  name: appName,
  slug: 'quillon',
  scheme: linkSchemes,
  version: appVersion,
  orientation: 'portrait',
  userInterfaceStyle: 'automatic',
  icon: './assets/app/icon.png',
  platforms: ['ios', 'android', 'web'],
  ios: {
    bundleIdentifier: settings.APPLICATION_ID,
    buildNumber: settings.BUILD_NUMBER,
    appleTeamId: process.env.APPLE_TEAM_ID,
    supportsTablet: false,
    // The paths stand in the file that each host serves: see docs/phones.md.
    associatedDomains: productHosts.map((host) => `applinks:${host}`),
    // The share sheet offers to save a picture, and iOS ends an app that doesn't say why.
    infoPlist: { NSPhotoLibraryAddUsageDescription: 'Quillon saves the picture that you share.' },
    entitlements: settings.WALLET_PAY ? { 'com.apple.developer.payment-pass-provisioning': true } : {},
  },
  android: {
    package: settings.APPLICATION_ID,
    versionCode: Number(settings.BUILD_NUMBER),
    allowBackup: false,
    intentFilters: productHosts.map(webLinksOn),
    // Without this file of the maker's Firebase project, Android gets no push token.
    googleServicesFile: process.env.GOOGLE_SERVICES_FILE,
    // The template and some libraries ask for these, and nothing uses them. The two for storage stay: up to API 32
    // the gallery asks for both.
    blockedPermissions: ['RECORD_AUDIO', 'SYSTEM_ALERT_WINDOW', 'READ_MEDIA_IMAGES'].map(
      (name) => `android.permission.${name}`,
    ),
    adaptiveIcon: {
      backgroundColor: '#564CE2',
      foregroundImage: './assets/app/foreground.png',
      monochromeImage: './assets/app/monochrome.png',
    },
  },
  web: { bundler: 'metro', output: 'single', favicon: './assets/app/favicon.png' },
  plugins: [
    ['expo-secure-store', { faceIDPermission }],
    ['expo-local-authentication', { faceIDPermission }],
    [
      'expo-splash-screen',
      {
        image: './assets/ic-splash.png',
        imageWidth: 147,
        backgroundColor: '#FFFFFF',
        dark: { image: './assets/ic-splash-dark.png', backgroundColor: '#000000' },
      },
    ],
    ['react-native-permissions', { iosPermissions: ['Camera', 'FaceID'] }],
    ['expo-camera', { cameraPermission, microphonePermission, recordAudioAndroid: false }],
    [
      'expo-image-picker',
      {
        cameraPermission,
        microphonePermission,
        photosPermission: 'Quillon reads a QR code from the picture that you choose.',
      },
    ],
    // For the system's own sheets in the app. Android reads the languages from the texts of the libraries.
    // On a phone in Arabic or Persian, Android would mirror the app: none of its languages is written that way.
    [
      'expo-localization',
      { supportedLocales: { ios: languages }, supportsRTL: false, allowDynamicLocaleChangesAndroid: false },
    ],
    'react-native-quick-crypto',
    ['react-native-ble-plx', { bluetoothAlwaysPermission: 'Quillon uses Bluetooth to talk to your Ledger.' }],
    // The support chat and attribution are started by their ports, and only in a build for real servers. Their plugins
    // would do it in every build, or don't know the present iOS template.
    ['expo-notifications', { icon: './assets/app/monochrome.png', color: '#564CE2', defaultChannel: 'default' }],
    ...(settings.WALLET_PAY ? [walletPayPlugin] : []),
  ],
  experiments: { reactCompiler: true },
};

/**
 * Android builds no app that differs from one of its libraries in these, unless it says that its own word counts. The
 * attribution library brings rules for backups, and ours keep the keys out.
 */
const withOwnRules: ConfigPlugin = (config) =>
  withAndroidManifest(config, (changed) => {
    AndroidConfig.Manifest.getMainApplicationOrThrow(changed.modResults).$['tools:replace'] =
      'android:allowBackup,android:dataExtractionRules,android:fullBackupContent,android:supportsRtl';
    return changed;
  });

/** In place of the template's. */
const gradleProperties = {
  // The template has release builds stripped of code that nothing names. Attribution and others look their classes up by
  // name and don't say which to keep, so they would fail in the stores' builds alone.
  'android.enableMinifyInReleaseBuilds': 'false',
  // Two files are made in one run, with all code in them, and half of this has been too little for such builds.
  'org.gradle.jvmargs': '-Xmx4096m -XX:MaxMetaspaceSize=1024m',
};

const withOwnProperties: ConfigPlugin = (config) =>
  withGradleProperties(config, (changed) => {
    changed.modResults = changed.modResults.filter((item) => !('key' in item && item.key in gradleProperties));
    for (const [key, value] of Object.entries(gradleProperties))
      changed.modResults.push({ type: 'property', key, value });
    return changed;
  });

const oneSdk = `subprojects { library ->
  library.plugins.withId('com.android.library') {
    library.androidComponents.finalizeDsl { it.compileSdk = rootProject.ext.compileSdkVersion }
  }
}
`;

/**
 * Has every library compile against the app's version of Android. The analytics library names an old one, and the build
 * ends once something that it uses wants more.
 */
const withOneSdk: ConfigPlugin = (config) =>
  withProjectBuildGradle(config, (changed) => {
    // Before the plugins, which have Gradle read the first projects.
    changed.modResults.contents = changed.modResults.contents.replace(/^apply plugin:/m, `${oneSdk}\n$&`);
    if (changed.modResults.contents.includes(oneSdk)) return changed;
    throw new Error("Android's template has changed: app.config.ts can't find where its plugins begin.");
  });

/** `scripts/release.ts` sets these variables. What Gradle gets as an argument, every user of the machine can read. */
const ownKey = `release {
            if (System.getenv('KEYSTORE_FILE')) {
                storeFile file(System.getenv('KEYSTORE_FILE'))
                storePassword System.getenv('KEYSTORE_PASSWORD')
                keyAlias System.getenv('KEY_ALIAS')
                keyPassword System.getenv('KEYSTORE_PASSWORD')
            }
        }`;

/**
 * The template signs release builds, too, with the key of debug builds. Everybody has that one, and could make an update
 * that a phone takes. These get the publisher's key alone: without it no phone installs what comes out, if anything does.
 */
const withOwnKey: ConfigPlugin = (config) =>
  withAppBuildGradle(config, (changed) => {
    changed.modResults.contents = changed.modResults.contents
      .replace(/(\brelease \{[^}]*signingConfig signingConfigs\.)debug\b/, '$1release')
      .replace('signingConfigs {', `signingConfigs {\n        ${ownKey}`);
    if (changed.modResults.contents.includes('signingConfig signingConfigs.release')) return changed;
    throw new Error("Android's template has changed: app.config.ts can't find which key signs a release build.");
  });

export default withOwnKey(withOneSdk(withOwnProperties(withOwnRules(config))));
