/*
 * Builds web links to transactions and addresses, and gives a jetton transfer the id that the
 * transaction links take.
 */
import { ownHost } from '@/core/links/linkForms';
import type { Network } from '@/core/network';
import { settings } from '@/core/settings';
import type { JettonTransfer, TransactionId } from '@/sync/history/transactionRecords';
import type { Address } from '@/ton/address';
import { fromBase64, toBase64, toHex } from '@/ton/bytes';

const webBase = (network: Network) => `https://${ownHost(network)}`;

/** What stands for a jetton transfer in links and in its preview. */
export const idOfJettonTransfer = ({ transaction_lt, trace_id }: JettonTransfer): TransactionId => ({
  lt: transaction_lt,
  hash: toBase64(fromBase64(trace_id)),
});

/**
 * Base64 may contain `/`, `+` and `=`, so the hash is escaped; a bare `/` would split the last
 * part of the path.
 */
export const transactionShareLink = (owner: Address, { lt, hash }: TransactionId, network: Network): string =>
  `${webBase(network)}/share/tx/${owner.toString({ testOnly: network.isTestnet })}/${lt}_${encodeURIComponent(hash)}`;

export const addressShareLink = (address: string, network: Network): string =>
  `${webBase(network)}/transfer/${address}`;

/**
 * Hex needs no escaping. The hash follows the setting directly, so any separator has to be part of
 * that URL.
 */
export const explorerLink = ({ hash }: TransactionId): string =>
  settings.TONVIEWER_TRANSACTION_URL + toHex(fromBase64(hash));
