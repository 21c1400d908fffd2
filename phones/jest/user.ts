import { screen, userEvent } from '@testing-library/react-native';
import { settings } from '@/core/settings';

/** For a cold start of a busy machine. What a person would see then stands in place of the whole tree, which takes minutes. */
export const patience = {
  timeout: 180_000,
  onTimeout: (error: Error) => {
    error.message += `\nThe screen shows: ${screen.queryAllByText(/\S/).map(({ children }) => children.join(''))}`;
    return error;
  },
};

export const see = (text: string | RegExp) => screen.findByText(text, {}, patience);

/** Waits until it can be pressed. */
export const press = async (name: string | RegExp, role: 'button' | 'checkbox' = 'button') =>
  userEvent.press(await screen.findByRole(role, { name, disabled: false }, patience));

/** Steers the local network: "fund", "pace" and its other controls. */
export async function control(name: string, body: object = {}) {
  const request = { method: 'POST', body: JSON.stringify(body) };
  return (await fetch(`${settings.SERVICE_URL}/_control/${name}`, request)).json();
}
