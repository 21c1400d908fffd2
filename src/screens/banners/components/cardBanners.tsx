/*
 * Decides when each banner of the card service stands and where a tap on it leads. Two of them
 * give `HomeStrip` a hide id and leave closing to it; the other two read the hidden flag
 * themselves and draw inside `OnHome`. Account data is looked up for the address passed in, and a
 * tap opens a card page, an offer or the chat tab.
 */
import { Text } from 'react-native';
import { MixpanelEvent } from '@/core/analytics/events';
import { trackEvent } from '@/core/analytics/mixpanel';
import { DOGS_INVITATION, useDogsRef } from '@/core/links/dogsRef';
import { useNetwork } from '@/core/network';
import { useHiddenBanner } from '@/core/preferences/hiddenBanners';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { addressKey } from '@/sync/cache/addressKey';
import { storeInvitationId } from '@/sync/card/invitations';
import { NuvelaUserState, useNuvelaAccountStatus } from '@/sync/card/useNuvelaAccountStatus';
import { useOpenAccounts } from '@/sync/card/useOpenAccounts';
import { useAppConfig } from '@/sync/config/appConfig';
import type { Address } from '@/ton/address';
import { Drawing } from '@/ui/drawings/Scene';
import { OnHome } from '@/ui/sections/OnHome';
import { Typography } from '@/ui/theme/typography';
import { useOpenCardPage } from '../../card/data/openCardPage';
import { useNuvelaIban } from '../../card/data/useNuvelaIban';
import { useIsChatReady } from '../../chat/data/useIsChatReady';
import { accountPanel, newestUsdtAccount } from '../data/accountPanels';
import { hideIds } from '../data/hideIds';
import { useOpenOffer } from '../data/useOpenOffer';
import { BannerClose } from './BannerClose';
import { CardActionBanner, PICTURE_SIZE } from './CardActionBanner';
import { ChangellyBanner } from './ChangellyBanner';
import { HomeStrip } from './HomeStrip';
import { pictures } from './pictures';

/** For whom the partner has invited, while its campaign runs. */
export function DogsBanner({ address }: { address: Address }) {
  const [isHidden, hide] = useHiddenBanner(hideIds.dogs);
  // Without a `features` entry in the config this is undefined, which counts as not running.
  const isRunning = useAppConfig().features?.quillonXDogsBanner;
  const isInvited = useDogsRef();
  const openOffer = useOpenOffer(address);

  // The invitation id goes two ways: it is stored, where `getInvitationId` finds it later, and it
  // is passed along with the page being opened.
  const open = () => {
    storeInvitationId(DOGS_INVITATION);
    openOffer({ type: 'create' }, { onEnrollType: { type: 'invitation' }, invitationId: DOGS_INVITATION });
  };
  const isShown = !isHidden && isRunning && isInvited;
  return <OnHome>{isShown ? <DogsCard onPress={open} onClose={hide} /> : null}</OnHome>;
}

/**
 * Holds no conditions or state of its own: `DogsBanner` decides whether it stands and supplies
 * both handlers.
 */
export const DogsCard = ({ onPress, onClose }: { onPress: () => void; onClose: () => void }) => (
  <CardActionBanner
    titleComponent={
      <Text>
        Quillon<Text style={Typography.semiBold24_30}> X </Text>Dogs
      </Text>
    }
    subtitleComponent={t('products.nuvela.dogsbanner.subtitle')}
    actionComponent={t('products.nuvela.dogsbanner.action')}
    imageComponent={<Drawing scene={pictures.dogs} size={PICTURE_SIZE} />}
    closeComponent={<BannerClose onPress={onClose} />}
    gradient
    onPress={onPress}
  />
);

export function IbanBanner({ address, isLedger }: { address: Address; isLedger?: boolean }) {
  const isOffered = useNuvelaIban(address)?.enabled;
  // The first open account is taken, whatever its currency, unlike the deposit banner, which looks
  // for USDT.
  const [account] = useOpenAccounts(address);
  // Unlike the other banners, it doesn't ask whether the web app is connected.
  const isReady = useNuvelaAccountStatus(address)?.state !== NuvelaUserState.NeedEnrollment;
  const openPage = useOpenCardPage(isLedger);
  // Must stay below the hooks, because React needs the same hooks to run in every render.
  if (!isOffered || !account) return null;

  // A missing status also counts as ready, because undefined differs from `NeedEnrollment`. An
  // account with an empty id makes the tap do nothing.
  const open = () => account.id && openPage(accountPanel(account.id, 'iban'), { isReady });
  return <HomeStrip kind="iban" hideId={hideIds.iban(address)} onPress={open} />;
}

/** Leads to a deposit from other chains. */
export function NuvelaChangellyBanner({ address }: { address: Address }) {
  const network = useNetwork();
  const [isHidden, hide] = useHiddenBanner(hideIds.deposit);
  // Undefined when no open account holds USDT, and then the banner is not drawn. With several, the
  // latest `createdAt` wins.
  const account = newestUsdtAccount(useOpenAccounts(address));
  const openOffer = useOpenOffer(address);

  const properties = { address: addressKey(address, network) };
  const open = () => {
    trackEvent(MixpanelEvent.NuvelaChangellyBanner, properties, network.isTestnet, true);
    // The banner isn't drawn without an account, so this check mainly narrows the type; the event
    // above is sent either way.
    if (account) openOffer(accountPanel(account.id, 'deposit'));
  };
  const close = () => {
    hide();
    trackEvent(MixpanelEvent.NuvelaChangellyBannerClose, properties, network.isTestnet, true);
  };
  return <OnHome>{isHidden || !account ? null : <ChangellyBanner onPress={open} onClose={close} />}</OnHome>;
}

/** Stands for as long as the tab that it opens. */
export function AiChatBanner() {
  const { navigate } = useTypedNavigation();
  // The hook runs in every render, as it comes before any return.
  if (!useIsChatReady()) return null;
  return <HomeStrip kind="chat" hideId={hideIds.chat} onPress={() => navigate('AIChatTab')} />;
}
