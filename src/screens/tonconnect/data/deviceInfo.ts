/*
 * Builds the description of this wallet that TON Connect apps receive, in which the message limit
 * depends on the wallet's version.
 */
import { appName, appVersion } from '@/platform/appVersion';
import { isIos } from '@/platform/os';
import { WalletVersions } from '@/ton/wallets/versions';
import { CURRENT_PROTOCOL_VERSION, type DeviceInfo } from '@/tonconnect/protocol';

export const getPlatform = () => (isIos ? 'iphone' : 'android');

/**
 * Each version but v5R1 gets 4, so one added later has the lower limit until it is named here.
 */
export const maxMessagesOf = (version: WalletVersions): number => (version === WalletVersions.v5R1 ? 255 : 4);

export const tonConnectDeviceInfo = (version: WalletVersions): DeviceInfo => ({
  platform: getPlatform(),
  appName,
  appVersion,
  maxProtocolVersion: CURRENT_PROTOCOL_VERSION,
  features: [
    // Older apps look for the bare word.
    'SendTransaction',
    { name: 'SendTransaction', maxMessages: maxMessagesOf(version), extraCurrencySupported: true },
    { name: 'SignData', types: ['text', 'binary', 'cell'] },
  ],
});
