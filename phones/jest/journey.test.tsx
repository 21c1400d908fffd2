/*
 * Walks through the whole app as a new user would: makes a wallet, sets a PIN, pays from the
 * wallet and searches in the browser tab. The steps build on each other, since each starts from
 * the screen that the last one left. Along the way it checks what was written to the secure store
 * and to the saved cache. At the end no error may be logged and no outside service called.
 */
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
import { control, patience, press, see } from './user';

jest.mock('expo-notifications', () => {
  // The factory runs when the module is first required, so merely loading it is enough to raise
  // the error.
  throw new Error('A local build has loaded the notifications');
});
/**
 * Each entry is the list of calls that one native module has received. The modules are present, so
 * silence at the end means that the app chose not to call them.
 */
const outsideCalls = [
  'MixpanelReactNative',
  'RNAppsFlyer',
  'IntercomModule',
  'IntercomEventEmitter',
  'MarketingModule',
].map((module) => addNativeModule(module));

test('someone gets a new wallet, whose balance is kept for the next start, pays from it, and opens the browser tab', async () => {
  await render(<App />);
  await press('Get a new wallet');
  // The pattern fits any label, so the checkbox is found by its role.
  await press(/./, 'checkbox');
  await press('Continue');
  await press('OK, I saved it');
  for (const title of ['Create PIN code', 'Confirm new PIN code']) {
    // The same digits are typed twice, so the title must have changed before the second round
    // begins.
    await see(title);
    for (const digit of '1234') await press(digit);
  }
  await press(/^Enable/);
  await see('Wallet 1');

  // The third argument of the latest write holds its options, which must ask for the owner's
  // authentication.
  const guard = jest.mocked(setItemAsync).mock.lastCall?.[2];
  expect(guard?.requireAuthentication).toBe(true);
  expect(guard?.authenticationPrompt).toBe(isIos ? undefined : 'Quillon');

  // The cache is saved some time after the balance arrives, so the saved copy is read again until
  // the account's key is in it.
  await waitFor(async () => {
    const saved = (await clientPersister.restoreClient())?.clientState.queries ?? [];
    expect(saved.map(({ queryKey }) => queryKey)).toContainEqual(
      queries.account(getCurrentAddress().addressString).lite,
    );
  }, patience);

  await control('pace', { ms: 300 });
  // Without this the new wallet would have nothing to send 1.5 from.
  await control('fund', { address: getCurrentAddress().addressString, amount: '5000000000' });
  const type = async (label: string, text: string) => {
    await userEvent.type(await screen.findByLabelText(label, {}, patience), text);
    await press('Save');
  };
  await press('Send');
  await type('Wallet address or domain', 'alice.ton');
  await type('Amount', '1.5');
  await type('Message (optional)', 'Lunch');
  await press('Continue');
  await press('Confirm');
  await see('Pending transactions');
  await userEvent.press(screen.getByText('History'));
  await screen.findByRole('button', { name: /^Sent -1\.5\s+REZA .* Lunch$/ }, patience);

  await userEvent.press(screen.getByText('Browser'));
  await see(isIos ? 'No extensions yet' : 'Orbit');
  // Without skipBlur the field would lose its focus after the last letter.
  await userEvent.type(screen.getByPlaceholderText('Search'), 'ves', { skipBlur: true });
  await see('Veskar');
  expect(screen.queryAllByText('For you')).toHaveLength(isIos ? 0 : 1);
  expect(getErrorLogs()).toEqual([]);
  // This is a local build.
  expect(outsideCalls.flat()).toEqual([]);
});
