import { type AnalyticsProject, openAnalytics } from '@/platform/outside/analytics';
import { errorText, warn } from '../log';
import { settings } from '../settings';
import { type EventProperties, MixpanelEvent } from './events';

/** Project for trying out analytics by hand. The app sends nothing there. */
export const devKey = settings.MIXPANEL_DEV;

const projects = new Map<string, Promise<AnalyticsProject>>();

/** Opened at first use and kept; one that didn't open is tried again. */
function project(token: string): Promise<AnalyticsProject> {
  const known = projects.get(token);
  if (known) return known;
  const opening = open(token);
  projects.set(token, opening);
  opening.catch(() => projects.delete(token));
  return opening;
}

async function open(token: string): Promise<AnalyticsProject> {
  const opened = openAnalytics(token);
  await opened.init();
  return opened;
}

/** Project of the app itself. Each network has its own, so that trying things out doesn't count as use. */
export const mixpanelInst = (isTestnet = false) =>
  project(isTestnet ? settings.MIXPANEL_SANDBOX : settings.MIXPANEL_PROD);

/** Project of the card service. */
export const nuvelaMixpanelInst = (isTestnet = false) =>
  project(isTestnet ? settings.MIXPANEL_NUVELA_STAGE : settings.MIXPANEL_NUVELA_PROD);

/** Sends an event to the app's project, and to the card service's if it is of interest there. Never raises. */
export async function trackEvent<Event extends MixpanelEvent>(
  event: Event,
  properties?: EventProperties[Event],
  isTestnet = false,
  alsoCardService = false,
): Promise<void> {
  try {
    (await mixpanelInst(isTestnet)).track(event, properties);
    if (alsoCardService) (await nuvelaMixpanelInst(isTestnet)).track(event, properties);
  } catch (error) {
    warn(`[analytics] ${event}: ${errorText(error)}`);
  }
}

export const trackScreen = (screen: string, properties?: Record<string, unknown>, isTestnet?: boolean): Promise<void> =>
  trackEvent(MixpanelEvent.Screen, { screen, ...properties }, isTestnet);

/** From here on, events belong to the wallet with this address. */
export async function mixpanelIdentify(id: string, isTestnet: boolean): Promise<void> {
  await (await mixpanelInst(isTestnet)).identify(id);
  await (await nuvelaMixpanelInst(isTestnet)).identify(id);
}

/** Forgets the user and what was said of them. */
export async function mixpanelReset(isTestnet: boolean): Promise<void> {
  (await mixpanelInst(isTestnet)).reset();
  (await nuvelaMixpanelInst(isTestnet)).reset();
}

/** Sends at once what waits to be sent. */
export async function mixpanelFlush(isTestnet: boolean): Promise<void> {
  (await mixpanelInst(isTestnet)).flush();
  (await nuvelaMixpanelInst(isTestnet)).flush();
}

export async function mixpanelAddReferrer(campaignId: string, isTestnet?: boolean): Promise<void> {
  (await nuvelaMixpanelInst(isTestnet)).setUserProperty('campaignId', campaignId);
  (await mixpanelInst(isTestnet)).setUserProperty('campaignId', campaignId);
}

export async function mixpanelAddWallet(address: string, isTestnet: boolean): Promise<void> {
  (await mixpanelInst(isTestnet)).addToUserList('wallets', [address]);
  (await nuvelaMixpanelInst(isTestnet)).addToUserList('wallets', [address]);
}
