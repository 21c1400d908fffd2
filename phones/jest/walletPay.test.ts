/*
 * Drives adding a card to the phone's wallet and the list of cards that iOS can offer, from the
 * app's own services down to a fake native module. The fake obeys `userAgrees`, keeps in `shown`
 * what it was handed and in `added` the last digits of the cards it took, and the tests steer and
 * read these. Both holders are made once, while wallet and list are emptied before each test. The
 * last test deletes one holder's token and revokes the other's card access, so a test that needs
 * them intact must stand before it.
 */
import { afterEach, beforeAll, beforeEach, expect, jest, test } from '@jest/globals';
import { getItemAsync, setItemAsync } from 'expo-secure-store';
import { TurboModuleRegistry } from 'react-native';
import { isIos } from '@/platform/os';
import { WalletService } from '@/screens/webview/data/WalletService';
import { clearProvisioningCredentials, getCredentials } from '@/sync/card/credentialSet';
import { deleteNuvelaToken, setNuvelaToken } from '@/sync/card/nuvelaToken';
import { updateProvisioningCredentials } from '@/sync/card/updateProvisioningCredentials';
import { Address } from '@/ton/address';
import { control } from './user';

// The phone's wallet over the real library, whose native side is faked. The local network is the issuer.

const added = new Set<string>();
let userAgrees: boolean;
let shown: { lastDigits: string };

const native = {
  getConstants: () => ({}),
  addListener() {},
  removeListeners() {},
  checkWalletAvailability: async () => true,
  ensureGoogleWalletInitialized: async () => true,
  getSecureWalletInfo: async () => ({ deviceID: 'device', walletAccountID: 'account' }),
  getCardStatusBySuffix: jest.fn(async (digits: string) => (added.has(digits) ? 0 : -1)),
  async addCardToGoogleWallet(card: typeof shown) {
    shown = card;
    if (userAgrees) added.add(card.lastDigits);
    return userAgrees ? 0 : 1;
  },
  async IOSPresentAddPaymentPassView(card: typeof shown) {
    shown = card;
    return { status: 0, nonce: 'n', nonceSignature: 's', certificates: ['c'] };
  },
  /** It answers the same after a cancel. */
  async IOSHandleAddPaymentPassResponse(pass: object) {
    // Laid over what the first iOS step was given, so `shown` ends up with the holder's details
    // and the encrypted pass together, and the digits of the first step are still there to be
    // added.
    shown = { ...shown, ...pass };
    if (userAgrees) added.add(shown.lastDigits);
    return null;
  },
};
/**
 * Taken before the spies are set. Looked up inside them, these names would lead back to the spy
 * without end.
 */
const { get, getEnforcing } = TurboModuleRegistry;
jest.spyOn(TurboModuleRegistry, 'get').mockImplementation((name) => (name === 'RNWallet' ? native : get(name)));
jest
  .spyOn(TurboModuleRegistry, 'getEnforcing')
  .mockImplementation((name) => (name === 'RNWallet' ? native : getEnforcing(name)));

/** A holder of two cards, whose digits begin with this one. */
async function holderOf(first: number) {
  // The two platforms get different accounts: Anna's address is filled with 1 on iOS and with 101
  // on Android, so neither run touches the other's cards on a shared network.
  const address = `${new Address(0, new Uint8Array(32).fill(isIos ? first : first + 100))}`;
  const cards = [1, 2].map((last) => ({ lastFourDigits: `${first}00${last}`, schema: 'mc' }));
  const account = await control('cardAccount', { address, ticker: 'TON', cards });
  const { token } = await control('cardToken', { address });
  setNuvelaToken(address, token);
  return { address, token, isTestnet: false, ids: account.cards.map(({ id }: { id: string }) => id) as string[] };
}

type Holder = Awaited<ReturnType<typeof holderOf>>;
let anna: Holder;
let boris: Holder;

/**
 * Hands over the digits 1001 whichever card is named, so they fit Anna's first card only.
 */
const add = (holder: Holder, cardId: string) =>
  WalletService.addCardToWallet({ ...holder, cardId, cardholderName: 'Anna', primaryAccountNumberSuffix: '1001' });
const update = ({ address }: Holder) => updateProvisioningCredentials(address, false);
const offered = async () => (await getCredentials()).map(({ primaryAccountSuffix }) => primaryAccountSuffix).sort();

beforeAll(async () => {
  anna = await holderOf(1);
  boris = await holderOf(2);
});
beforeEach(async () => {
  process.env.EXPO_PUBLIC_WALLET_PAY = 'on';
  added.clear();
  userAgrees = true;
  await clearProvisioningCredentials();
});
afterEach(() => {
  delete process.env.EXPO_PUBLIC_WALLET_PAY;
});

test('a build without the setting has no wallet, and keeps no token for one', async () => {
  process.env.EXPO_PUBLIC_WALLET_PAY = '';
  // Anna's token is set by now, so on iOS the empty list can't be put down to a missing one. On
  // Android the list stays empty with the setting too.
  await update(anna);
  expect([await WalletService.isEnabled(), await add(anna, anna.ids[0]!), await offered()]).toEqual([false, false, []]);
});

test("a card is added with what its issuer encrypts, but not after a cancel, and not another user's", async () => {
  const [first, second] = anna.ids as [string, string];
  expect(await WalletService.isEnabled()).toBe(true);
  // The user would agree here, so the refusal comes from the card belonging to Anna.
  await expect(add(boris, first)).rejects.toThrow();
  userAgrees = false;
  // On iOS the native answer is null after a cancel and after a success alike. The two differ only
  // in the card's status, which the fake reads from `added`.
  expect(await add(anna, first)).toBe(false);
  userAgrees = true;
  expect(await add(anna, first)).toBe(true);

  // The expected payload is the card's id in base64, which ties what reached the wallet to the
  // card that was asked for.
  const encrypted = isIos
    ? { network: 'mastercard', encryptedPassData: btoa(first) }
    : { network: 'MASTERCARD', opaquePaymentCard: btoa(first) };
  expect(shown).toMatchObject({ cardHolderName: 'Anna', lastDigits: '1001', ...encrypted });
  expect(await WalletService.checkIfCardsAreAdded([first, second, 'unknown'], anna)).toEqual({
    [first]: true,
    [second]: false,
    unknown: false,
  });
  // With the first card in the wallet, only iOS refuses to add it again.
  expect([await WalletService.canAddCard(first, anna), await WalletService.canAddCard(second, anna)]).toEqual([
    !isIos,
    true,
  ]);
});

test('on iOS the keychain holds the cards that can still be added, also after two runs at once', async () => {
  added.add('1001');
  // Both runs write to one list. If either wrote back what it had read before the other finished,
  // cards of one holder would be lost.
  await Promise.all([update(anna), update(boris)]);
  expect(await offered()).toEqual(isIos ? ['1002', '2001', '2002'] : []);
  if (!isIos) return;
  expect((await getCredentials())[0]).toMatchObject({ address: anna.address, token: anna.token, isTestnet: 0 });
  expect(jest.mocked(setItemAsync).mock.lastCall?.[2]?.requireAuthentication).toBeUndefined();

  // A failed status query, an error from the server and an answer that isn't JSON must each leave
  // the stored list as it was, and must not make `update` reject.
  native.getCardStatusBySuffix.mockRejectedValueOnce(new Error('Busy'));
  await update(anna);
  for (const answer of [{ status: 503 }, { status: 200, body: 'Back soon' }]) {
    await control('fault', { path: '/v2/card/provisioning/list', ...answer });
    await update(anna);
  }
  expect(await offered()).toEqual(['1002', '2001', '2002']);

  // The run has the token before it is deleted, and must not be the last to write.
  native.getCardStatusBySuffix.mockImplementationOnce(async () => {
    // The token goes while the run waits for the wallet. The -1 says that the card isn't added, so
    // nothing but the missing token keeps Boris's cards out of the list.
    deleteNuvelaToken(boris.address);
    return -1;
  });
  await update(boris);
  await update(anna);
  expect(await offered()).toEqual(['1002']);

  await control('cardRevoke', { address: anna.address });
  await update(anna);
  // With no card left to offer, the item itself is gone; an empty list in its place would fail
  // here.
  expect(await getItemAsync('PaymentPassCredentials')).toBeNull();
});
