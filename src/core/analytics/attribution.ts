import { type AttributionData, attribution } from '@/platform/outside/attribution';
import { settings } from '../settings';

export const AppsFlyerEvent = {
  CompletedRegistration: 'af_registration_complete',
  BackupPhraseConfirmed: 'backup_phrase_confirmed',
  TransactionSent: 'transaction_sent',
  StakingDeposit: 'staking_deposit',
} as const;

export const RegistrationMethod = { Create: 'create', Import: 'import' } as const;
export type RegistrationMethod = (typeof RegistrationMethod)[keyof typeof RegistrationMethod];

interface EventValues {
  af_registration_complete: { method: RegistrationMethod };
  backup_phrase_confirmed: Record<string, never>;
  /** Revenue in the token's smallest units. The currency is empty when its symbol is unknown. */
  transaction_sent: { af_currency: string; af_revenue: string };
  staking_deposit: { af_currency: 'TON'; af_quantity: string };
}

const appsFlyerConfig = {
  devKey: settings.APPSFLYER_KEY,
  isDebug: false,
  appId: settings.APP_STORE_ID,
  onInstallConversionDataListener: true,
  onDeepLinkListener: true,
};

type Receiver = (value: string) => void;
let link: string | undefined;
let receiver: Receiver | undefined;

/** Starts the service that tells which campaign brought the user. Call it once in a process. */
export function initAppsFlyer(): void {
  attribution.onDeepLink((data) => take(textIn(data, 'deep_link_value')));
  attribution.onInstallConversion((data) => take(linkOfInstall(data)));
  attribution.init(appsFlyerConfig);
}

/**
 * `receive` gets the link value of the campaign that brought the user, also one that came before this call. Only the first
 * of a process counts.
 */
export function setAttributionReceiver(receive: Receiver): void {
  if (link && !receiver) receive(link);
  receiver = receive;
}

export function trackAppsFlyerEvent<Name extends keyof EventValues>(
  name: Name,
  values: EventValues[Name] | Record<string, never> = {},
): void {
  attribution.logEvent(name, values);
}

/** The service's id of this install. */
export const getAppsFlyerUID = (): Promise<string> => attribution.getInstallId();

function take(value: string | undefined): void {
  if (!value || link) return;
  link = value;
  receiver?.(value);
}

function linkOfInstall(data: AttributionData): string | undefined {
  if (String(data.is_first_launch) !== 'true') return undefined;
  const value = textIn(data, 'deep_link_value');
  if (value || data.af_status !== 'Non-organic') return value;
  // A whole link, of which only what follows the scheme counts.
  return textIn(data, 'af_dp')
    ?.replace(/^.*?:\/\//, '')
    .replace(/^\//, '');
}

function textIn(data: AttributionData, name: string): string | undefined {
  const value = data[name];
  return typeof value === 'string' ? value : undefined;
}
