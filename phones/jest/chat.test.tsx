/*
 * Draws the chat screen inside the real app and a real navigator, with a sample card user and that
 * user's token set up beforehand. The screen gets its first question as a route parameter, and the
 * test waits for a word of the answer. Then it fills the field and reads the letter counter, and
 * at the end no error may have been logged.
 */
import { expect, jest, test } from '@jest/globals';
import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { render, screen, userEvent, waitFor } from '@testing-library/react-native';
import { App } from '@/app/App';
import { getErrorLogs } from '@/core/log';
import { NuvelaAIChatFragment } from '@/screens/chat/NuvelaAIChatFragment';
import { setNuvelaToken } from '@/sync/card/nuvelaToken';
import { Address } from '@/ton/address';
import { control, patience, see } from './user';

const address = 'EQDSLOFVamNZzdy4LulclcCBEFkRReZ7WscBCLAw3Pg53kAk';
/**
 * Jest lets a mock's factory name an outside variable if the name begins with mock. One object
 * serves each call, so the account keeps its identity between renders.
 */
const mockAccount = { address: Address.parse(address), isLedger: false };
jest.mock('@/core/appState/useScreenAccount', () => ({
  ...jest.requireActual<object>('@/core/appState/useScreenAccount'),
  useScreenAccount: () => mockAccount,
}));

const Stack = createNativeStackNavigator();

test('the chat asks its first question, draws the answer, and counts the letters of the next', async () => {
  await control('cardUser', { address, sample: true });
  // Kept under the mocked account's address before the first render, so the token is there when
  // the screen mounts and asks.
  setNuvelaToken(address, (await control('cardToken', { address })).token);
  const initMessage = { type: 'message', message: 'My spending' };
  await render(
    <App>
      <NavigationContainer>
        <Stack.Navigator>
          <Stack.Screen name="NuvelaAIChat" component={NuvelaAIChatFragment} initialParams={{ initMessage }} />
        </Stack.Navigator>
      </NavigationContainer>
    </App>,
  );
  await see('Corner Bakery');
  const field = screen.getByPlaceholderText('Type a message...');
  // Text can't be pasted into a field that isn't editable, so the test first waits until it is.
  await waitFor(() => expect(field.props.editable).toBe(true), patience);
  await userEvent.paste(field, 'a'.repeat(801));
  await see('801/1000');
  expect(getErrorLogs()).toEqual([]);
});
