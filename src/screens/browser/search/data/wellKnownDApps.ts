import { settings } from '@/core/settings';

export interface WellKnownDApp {
  url: string;
  title: string;
  icon?: string;
}

/** By their names in the setting. Those without a title get it there. */
const apps: [name: string, title?: string][] = [
  ['channel', 'Quillon'],
  ['dedust'],
  ['maker', 'Veskar'],
  ['tonviewer', 'TON Explorer by Tonviewer: Blockchain Analysis'],
  ['getgems', 'Getgems — TON NFT Marketplace'],
  ['collection'],
  ['dex'],
  ['nuvela', 'Nuvela'],
  ['fragment', 'Fragment'],
  ['domains', 'Buy .ton domains'],
  ['makerNews', 'Veskar'],
  ['society', 'TON Society'],
  ['blog'],
  ['community', 'TON Community'],
];

/** The apps that the search knows without a connection, as far as the build gives them an address and a title. */
export function wellKnownDApps(setting = settings.WELL_KNOWN_APPS): WellKnownDApp[] {
  const given = new URLSearchParams(setting);
  return apps.flatMap(([name, ownTitle]) => {
    const url = given.get(name);
    const title = ownTitle ?? given.get(`${name}.title`);
    return url && title ? [{ url, title, icon: given.get(`${name}.icon`) ?? undefined }] : [];
  });
}
