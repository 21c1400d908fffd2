import { settings } from '@/core/settings';
import { persistedAtom } from '@/core/stores/persistedAtom';
import { storage } from '@/core/stores/storage';
import { t } from '@/i18n/t';
import { openWithInApp } from '@/navigation/links/openWithInApp';
import type { TypedNavigation } from '@/navigation/typedNavigation';
import { openPoolPage } from '../../data/pages';

/** The families of pools that take only their own members. */
export type RestrictedFamily = 'club' | 'team';

export const restrictedFamilyOf = (name = ''): RestrictedFamily | undefined =>
  (['club', 'team'] as const).find((word) => name.toLowerCase().includes(word));

function onJoinClub(navigation: TypedNavigation, isTestnet: boolean): void {
  const site = isTestnet ? settings.TESTNET_WEBSITE_URL : settings.WEBSITE_URL;
  openPoolPage(navigation, `${site}/club`, t('products.staking.pools.club'));
}

const onJoinTeam = () => void openWithInApp(settings.JOB_OFFERS_URL);

/** Each opens the page that tells how to become a member. */
export const joinActions = { club: onJoinClub, team: onJoinTeam };

/** For every wallet and network of the device. */
export const poolBannerHiddenAtoms = {
  club: persistedAtom(storage, 'pool-banner-hidden-club', 'boolean', false),
  team: persistedAtom(storage, 'pool-banner-hidden-team', 'boolean', false),
};
