/*
 * Starts each platform's bundle as a phone would, with different stored data and native modules,
 * and checks what it draws, which native calls it makes and which servers it asks. Each test
 * starts its own app through startBundle, so nothing carries over from one to the next. The first
 * test is the exception: it runs the bundler itself and expects it to refuse.
 */
import { describe, expect, test, vi } from 'vitest';
import { run } from '../../scripts/run';
import { rememberedWallets } from '../../src/testing/rememberedWallets';
import { release } from './release';
import { startBundle } from './startBundle';

const owner = 'EQBvpWAdIMYj6BfrHqYnpmrYIQC46nXRxTO69tR9HZfZF39W';
/**
 * With a remembered wallet the app opens on home instead of the welcome screen.
 */
const withWallet = { 'mmkv.default': rememberedWallets([owner]) };
const readOfSharedValue = `${release.SERVICE_URL}/storage/read`;

describe.each(['android', 'ios'] as const)('the bundle for %s', (platform) => {
  test('is refused to a release build that names no server', async () => {
    const output = ['--bundle-output', 'dist/refused.js', '--assets-dest', 'dist/refused'];
    const entry = ['--platform', platform, '--dev', 'false', '--entry-file', 'src/app/index.ts'];
    // No release variables are passed here, so the bundler has no servers to build in. The error
    // has to lead the reader to the document that explains them.
    await expect(run('expo', ['export:embed', ...entry, ...output], { quiet: true })).rejects.toThrow('docs/phones.md');
  });

  test('welcomes a new user, and starts the outside services', async () => {
    const app = await startBundle(platform);
    await app.shows('Get a new wallet');
    // Other calls may come too, and in any order.
    await app.until(() =>
      expect(app.calls).toEqual(
        expect.arrayContaining([
          'RNAppsFlyer.initSdkWithPromise',
          'MixpanelReactNative.initialize',
          'MixpanelReactNative.track',
        ]),
      ),
    );
  });

  test('speaks a stored language from its first screen on', async () => {
    const app = await startBundle(platform, { stores: { persistence: { languageState: 'ru' } } });
    await app.shows('Создать новый кошелек');
  });

  test('draws home before it makes a key, and registers no push token without permission', async () => {
    const app = await startBundle(platform, { stores: withWallet });
    // `shows` answers with the requests made before the frame that shows the text. Frames are held
    // back until then, so a read that is missing here and comes afterwards proves the order.
    expect(await app.shows('Wallet 1')).not.toContain(readOfSharedValue);
    await app.until(() => expect(app.requests).toContain(readOfSharedValue));
    expect(app.calls).toContain('ExpoNotificationPermissionsModule.requestPermissionsAsync');
    // Checked only once the app has asked for permission and been denied, so the absence isn't
    // just a matter of looking too early.
    expect(app.requests).not.toContain(`${release.SERVICE_URL}/push/register`);
  });

  test('opens the link that started it and those that follow, and takes each from the system', async () => {
    // Keeps the listeners that the app adds, so that the test can play the system and send a link
    // itself.
    const addListener = vi.fn<(event: string, listener: (link: { url: string }) => void) => void>();
    const clearInitialURL = vi.fn();
    // exp is in Unix seconds, so 1 is long past and the app has to call the request expired.
    const getLinkingURL = () => `https://${release.WEB_HOST}/transfer/${owner}?exp=1`;
    const modules = { ExpoLinking: { getLinkingURL, clearInitialURL, addListener } };
    const app = await startBundle(platform, { stores: withWallet, modules });
    await app.shows('Request expired');
    expect(clearInitialURL).toHaveBeenCalledOnce();

    const [, receive] = addListener.mock.calls.find(([event]) => event === 'onURLReceived')!;
    // This link carries both a text and a bin, and is expected to be turned down.
    receive({ url: `ton://transfer/${owner}?text=a&bin=te6ccgEBAQEABgAACAAAAAE` });
    await app.shows('Invalid request');
    // Once for the link that started the app and once for the one that followed.
    expect(clearInitialURL).toHaveBeenCalledTimes(2);
  });

  test('draws home in a build that has no outside service', async () => {
    const absent = [
      'RNAppsFlyer',
      'MixpanelReactNative',
      'IntercomModule',
      'IntercomEventEmitter',
      'ExpoPushTokenManager',
    ];
    // Null takes the module out of the build, where leaving it out would keep the one from
    // native.js.
    const modules = Object.fromEntries(absent.map((name) => [name, null]));
    const app = await startBundle(platform, { stores: withWallet, modules });
    await app.shows('Wallet 1');
    await app.until(() => expect(app.requests).toContain(readOfSharedValue));
    // An empty list also means that no push permission was asked for and no code was compiled.
    expect(app.calls).toEqual([]);
  });
});
