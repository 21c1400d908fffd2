import { expect, jest, test } from '@jest/globals';
import { render, screen, userEvent, waitFor } from '@testing-library/react-native';
import { setItemAsync } from 'expo-secure-store';
import { App } from '@/app/App';
import { getCurrentAddress } from '@/core/appState/appState';
import { getErrorLogs } from '@/core/log';
import { clientPersister } from '@/core/stores/clientPersister';
import { isIos } from '@/platform/os';
import { queries } from '@/sync/cache/queries';
import { addNativeModule } from './addNativeModule';

jest.mock('expo-notifications', () => {
  throw new Error('A local build has loaded the notifications');
});
const outsideCalls = [
  'MixpanelReactNative',
  'RNAppsFlyer',
  'IntercomModule',
  'IntercomEventEmitter',
  'MarketingModule',
].map((module) => addNativeModule(module));

const patience = { timeout: 60_000 };
const see = (text: string) => screen.findByText(text, {}, patience);
const press = async (name: string | RegExp, role: 'button' | 'checkbox' = 'button') =>
  userEvent.press(await screen.findByRole(role, { name }, patience));

test('someone gets a new wallet, the phone keeps its balance for the next start, and the browser tab opens', async () => {
  await render(<App />);
  await press('Get a new wallet');
  await press(/./, 'checkbox');
  await press('Continue');
  await press('OK, I saved it');
  for (const title of ['Create PIN code', 'Confirm new PIN code']) {
    await see(title);
    for (const digit of '1234') await press(digit);
  }
  await press(/^Enable/);
  await see('Wallet 1');

  const guard = jest.mocked(setItemAsync).mock.lastCall?.[2];
  expect(guard?.requireAuthentication).toBe(true);
  expect(guard?.authenticationPrompt).toBe(isIos ? undefined : 'Quillon');

  await waitFor(async () => {
    const saved = (await clientPersister.restoreClient())?.clientState.queries ?? [];
    expect(saved.map(({ queryKey }) => queryKey)).toContainEqual(
      queries.account(getCurrentAddress().addressString).lite,
    );
  }, patience);

  await userEvent.press(screen.getByText('Browser'));
  await see(isIos ? 'No extensions yet' : 'Orbit');
  await userEvent.type(screen.getByPlaceholderText('Search'), 'ves', { skipBlur: true });
  await see('Veskar');
  expect(screen.queryAllByText('For you')).toHaveLength(isIos ? 0 : 1);
  expect(getErrorLogs()).toEqual([]);
  // This is a local build.
  expect(outsideCalls.flat()).toEqual([]);
});
