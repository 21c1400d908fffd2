/*
 * Renders the banners against a fake app whose facts all sit in the variable `given`. The mocked
 * hooks read it when they are called, so `show` must replace it before it renders. Wallets,
 * preferences and hidden banners go through real atoms in a fresh store. The tests cover when a
 * banner stands and how it closes, where a tap leads, and which analytics events are sent.
 */
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { Provider } from 'jotai';
import type { ReactElement, ReactNode } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { trackEvent } from '@/core/analytics/mixpanel';
import type { WalletAccount } from '@/core/appState/appState';
import { appStateAtom } from '@/core/appState/appStateAtom';
import { dogsRefAtom } from '@/core/links/dogsRef';
import { bounceableWalletFormatAtom } from '@/core/preferences/addressFormats';
import { hiddenBanners } from '@/core/preferences/hiddenBanners';
import { renewRootStore } from '@/core/stores/rootStore';
import { storage } from '@/core/stores/storage';
import { getInvitationId } from '@/sync/card/invitations';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { WalletVersions } from '@/ton/wallets/versions';
import { AiChatBanner, DogsBanner, IbanBanner, NuvelaChangellyBanner } from './cardBanners';
import { NuvelaBanner } from './NuvelaBanner';
import { AddressFormatUpdate, QuillonChangellyBanner, SolanaBanner, W5Banner } from './walletBanners';

/**
 * One flat object plays several parts: the app config through `features`, the account status
 * through `state`, and an account's currency through `ticker`. Its values let every banner in the
 * table below appear, so a test names only what it changes.
 */
const usual = {
  versions: [WalletVersions.v4R2] as WalletVersions[],
  isBounceable: true,
  isDogs: true,
  features: { quillonXDogsBanner: true, trackViews: true } as Record<string, boolean>,
  hasIban: true,
  ticker: 'USDT' as string | null,
  state: 'ok',
  isConnected: true,
};
let given = usual;
/**
 * Made with `vi.hoisted`, so that it exists before the lifted `vi.mock` factories run.
 */
const opened = vi.hoisted(() => vi.fn());

vi.mock('@/core/analytics/mixpanel', () => ({ trackEvent: vi.fn() }));
vi.mock('@/sync/config/appConfig', () => ({ useAppConfig: () => given }));
vi.mock('@/navigation/typedNavigation', () => ({ useTypedNavigation: () => ({}) }));
// Passes its children through, so a banner's text is found whatever the real wrapper would decide.
vi.mock('@/ui/sections/OnHome', () => ({ OnHome: ({ children }: { children: ReactNode }) => children }));
vi.mock('@/sync/solana/useSolanaTokens', () => ({ useSolanaTokens: () => [] }));
vi.mock('../../card/data/openCardPage', () => ({ useOpenCardPage: () => opened }));
vi.mock('../../card/data/useIsConnectAppReady', () => ({ useIsConnectAppReady: () => given.isConnected }));
vi.mock('../../card/data/useNuvelaIban', () => ({ useNuvelaIban: () => ({ enabled: given.hasIban }) }));
// Keeps the module's other exports, since the IBAN banner compares with the real
// `NuvelaUserState`, and replaces the hook alone.
vi.mock('@/sync/card/useNuvelaAccountStatus', async (original) => ({
  ...(await original()),
  useNuvelaAccountStatus: () => given,
}));
vi.mock('@/sync/card/useNuvelaAccounts', () => ({
  // A null ticker means no account at all, not an account without a currency.
  useNuvelaAccounts: () => ({
    accounts: given.ticker ? [{ id: 'a', network: 'ton-mainnet', cryptoCurrency: given }] : [],
  }),
}));

afterEach(() => {
  cleanup();
  vi.clearAllMocks();
  // Closed banners outlive a store in `storage`. Without this, one closed in an earlier test could
  // be missing in a later one.
  storage.delete('hiddenBanners');
});

const publicKey = new Uint8Array(32);
const accountOf = (version: WalletVersions) => {
  const { address } = contractFromPublicKey(publicKey, version, false);
  return { address, addressString: `${address}`, publicKey, version } as WalletAccount;
};
const { address } = accountOf(WalletVersions.v4R2);

/**
 * Changes are merged one level deep: `features: {}` drops both flags instead of keeping the usual
 * ones. The returned store is the one the banner uses, so a test can read what the banner wrote.
 */
function show(banner: ReactElement, changes: Partial<typeof usual> = {}) {
  given = { ...usual, ...changes };
  const store = renewRootStore();
  store.set(appStateAtom, { addresses: given.versions.map(accountOf), selected: 0 });
  store.set(bounceableWalletFormatAtom, given.isBounceable);
  store.set(dogsRefAtom, given.isDogs);
  const wrapper = ({ children }: { children: ReactNode }) => <Provider store={store}>{children}</Provider>;
  return { store, ...render(banner, { wrapper }) };
}
/**
 * Takes the first button in document order for the banner itself; a close button comes after it.
 */
const tap = () => fireEvent.click(screen.getAllByRole('button')[0]!);

const { v4R2, v5R1 } = WalletVersions;

// Each row holds the id under which closing is remembered, the banner, and the changes that must
// each hide it on their own. An empty list stands for a banner without conditions.
test.each<[string, ReactElement, Partial<typeof usual>[]]>([
  ['bounceable-format-update', <AddressFormatUpdate key="" />, [{ isBounceable: false }, { versions: [v5R1] }]],
  ['w5r1', <W5Banner key="" />, [{ versions: [v5R1] }, { versions: [v4R2, v5R1] }]],
  ['solana-banner-Sol', <SolanaBanner key="" solanaAddress="Sol" />, []],
  ['quillon-changelly-banner', <QuillonChangellyBanner key="" />, []],
  ['quillon-x-dogs-banner', <DogsBanner key="" address={address} />, [{ isDogs: false }, { features: {} }]],
  [`iban-promo-${address}`, <IbanBanner key="" address={address} />, [{ hasIban: false }, { ticker: null }]],
  ['nuvela-changelly-banner', <NuvelaChangellyBanner key="" address={address} />, [{ ticker: 'USDC' }]],
  ['ai-chat-banner', <AiChatBanner key="" />, [{ isConnected: false }, { state: 'need-enrollment' }]],
])('%s stands under its conditions, until it is closed', (id, banner, absences) => {
  // These renders stay mounted, yet they are empty, so the lookup of "Close" below still finds
  // exactly one button.
  for (const changes of absences) expect(show(banner, changes).container.textContent, JSON.stringify(changes)).toBe('');
  const { container, store } = show(banner);
  fireEvent.click(screen.getByRole('button', { name: 'Close' }));
  // One comparison for three results: the banner is gone, its id alone was stored, and the tap on
  // the close button didn't open the page as well.
  expect([container.textContent, store.get(hiddenBanners), opened.mock.calls]).toEqual(['', [id], []]);
});

test("without a connected web app the partner's banner leads to the landing, and the IBAN banner doesn't", () => {
  show(<DogsBanner address={address} />, { isConnected: false });
  tap();
  const invitation = { onEnrollType: { type: 'invitation' }, invitationId: 'dogs' };
  expect(opened).toHaveBeenLastCalledWith({ type: 'create' }, { isReady: false, ...invitation });
  expect(getInvitationId()).toBe('dogs');
  // Removes the first banner, or `tap` would press it again instead of the IBAN banner.
  cleanup();

  show(<IbanBanner address={address} />, { isConnected: false });
  tap();
  expect(opened).toHaveBeenLastCalledWith(
    { type: 'path', path: '/account/a?iban-open=true', query: {} },
    { isReady: true },
  );
});

test.each([true, false])('with trackViews %s: one view for each banner, and every tap', (trackViews) => {
  const text = { en: 'Card', ru: '' };
  const offer = (id: number) => (
    <NuvelaBanner id={id} content={{ title: text, subtitle: text, action: text }} address={address} onPress={opened} />
  );
  // The second render repeats id 1 with new but equal props and must not count as a view; id 2
  // must. The tap then belongs to id 2.
  const { rerender } = show(offer(1), { features: { trackViews } });
  rerender(offer(1));
  rerender(offer(2));
  tap();
  // The arguments of `trackEvent` in order; the third repeats the testnet flag.
  const event = (name: string, id: number) => [
    name,
    { id, wallet: `${address}`, isTestnet: false, screen: 'Home', isDogs: true },
    false,
    true,
  ];
  const views = trackViews ? [event('nuvela_banner_view', 1), event('nuvela_banner_view', 2)] : [];
  expect(vi.mocked(trackEvent).mock.calls).toEqual([...views, event('nuvela_banner', 2)]);
});
