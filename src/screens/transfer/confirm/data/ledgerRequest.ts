/*
 * Recasts an order for a hardware wallet as the general transfer request, so that one loader
 * serves both kinds of wallet.
 */
import type { LedgerWallet } from '@/core/appState/ledgerRecords';
import type { Network } from '@/core/network';
import { resolveLedgerPayload } from '@/ledger/payload';
import type { LedgerOrder } from '@/navigation/params/transfer';
import { Address } from '@/ton/address';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { WalletVersions } from '@/ton/wallets/versions';
import { buildLedgerTransfer } from '../../data/buildLedgerTransfer';
import { draftOf } from '../../data/ledgerDraft';
import type { TransferRequest } from './loadedTransfer';

/** What a hardware wallet is asked to send, to be loaded and checked like any other order. */
export function ledgerRequest({ publicKey }: LedgerWallet, network: Network, order: LedgerOrder): TransferRequest {
  // `type` is taken out because `rest` is spread last: left in, 'ledger' would overwrite 'order'.
  // Other fields, such as an expiry, pass through.
  const { type, payload, target, amount, amountAll, stateInit, ...rest } = order;
  const wallet = contractFromPublicKey(publicKey);
  const { address } = wallet;
  const addressString = address.toString({ testOnly: network.isTestnet });
  const isComment = payload?.type === 'comment';
  // A comment travels as `text` with a null body, any other payload as a body with null text, so
  // the two never compete.
  const body = payload && !isComment ? resolveLedgerPayload(payload) : null;
  return {
    account: { address, addressString, publicKey, version: WalletVersions.v4R2, isLedger: true },
    network,
    text: isComment ? payload.text : null,
    order: { type: 'order', messages: [{ target, amount, amountAll, stateInit, payload: body }], ...rest },
    // The target is parsed when `build` runs, so making the request doesn't yet fail on a target
    // that is no address.
    build: (state) => buildLedgerTransfer(wallet, draftOf(order, Address.parse(target), state)),
  };
}
