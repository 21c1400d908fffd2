/*
 * Opens payments of TON and of jettons from links that name an address or a domain. A domain is
 * first resolved to an address, and the link then goes on as if it had held that address. Jetton
 * links need the user's own jetton wallet and its state before the form can open. Whatever had to
 * be looked up is used only if the same owner is still in use afterwards.
 */
import type { DefaultError, FetchQueryOptions, QueryKey } from '@tanstack/react-query';
import type { ResolvedUrl } from '@/core/links/resolvedUrl';
import { t } from '@/i18n/t';
import { isOwnerInUse, type LinkContext, showError, withLoader } from '@/navigation/links/linkContext';
import type { SimpleTransferParams } from '@/navigation/params/transfer';
import { walletOfName } from '@/screens/transfer/data/domainNames';
import { addressKey } from '@/sync/cache/addressKey';
import { fetchOnce, queryClient } from '@/sync/cache/queryClient';
import { chainConfigQuery } from '@/sync/chain/chainConfig';
import { jettonWalletQuery } from '@/sync/jettons/jettonWallet';
import { jettonWalletAddressQuery } from '@/sync/jettons/walletAddress';
import { Address, friendlyText } from '@/ton/address';

/** Opens the send screen, or for a link with a body the confirmation. `domain` is the name that gave the address. */
export function resolveAndNavigateToTransfer(link: ResolvedUrl<'transaction'>, context: LinkContext, domain?: string) {
  const { comment, amount, stateInit, payload, expiresAt: validUntil } = link;
  // The text keeps the link's own bounceable flag, so a non-bounceable address reaches the screen
  // as one.
  const target = friendlyText(link, context.network.isTestnet);
  if (!payload) return openSendScreen({ target, comment, amount, stateInit, asset: null, validUntil, domain }, context);
  // Placed after the return for links without a body, so a hardware wallet can still pay those.
  if (context.isLedger) return showError(context, t('hardwareWallet.errors.unpayableLink'));
  // A link with a body but no amount gives a message of 0n, not a request to fill one in.
  const messages = [{ target, amount: amount ?? 0n, amountAll: false, stateInit, payload }];
  const order = { type: 'order', messages, validUntil, domain } as const;
  context.navigation.navigateTransfer({ order, text: comment, callback: null, link: context.link });
}

export async function resolveAndNavigateToJettonTransfer(
  link: ResolvedUrl<'jetton-transaction'>,
  context: LinkContext,
) {
  const { owner, network } = context;
  if (!owner) return;
  const { jettonMaster: master, comment, amount, payload, feeAmount, forwardAmount, expiresAt: validUntil } = link;
  // Two lookups in a row under one loader: the address of the owner's jetton wallet, then that
  // wallet's state. If there is no address, the second is skipped.
  const { wallet, state } = await withLoader(context, async () => {
    const wallet = await lookUp(jettonWalletAddressQuery(master, owner, network));
    return { wallet, state: wallet && (await lookUp(jettonWalletQuery(wallet, network))) };
  });
  // Comes before the messages too: a user who has changed wallets isn't told about a token of the
  // former one.
  if (!isOwnerInUse(context)) return;
  if (!wallet) return showError(context, t('transfer.wrongJettonTitle'));
  if (!state) return showError(context, t('transfer.wrongJettonMessage'));
  // A stranger's master may name any wallet, such as the one with the user's dollars.
  if (state.master !== addressKey(master, network)) return showError(context, t('transfer.wrongJettonTitle'));

  const asset = { type: 'jetton', master, wallet: Address.parse(wallet) } as const;
  // The amount was parsed before the jetton was known, as if it had nine decimals: `amount=5`
  // arrives as 5000000000n. That is why `unknownDecimals` goes along below.
  const request = { comment, amount, payload, feeAmount, forwardAmount, validUntil };
  openSendScreen(
    { ...request, target: friendlyText(link, network.isTestnet), asset, stateInit: null, unknownDecimals: true },
    context,
  );
}

/** How long a node that doesn't answer is asked again. */
const NAME_LOOKUP_MS = 15_000;

export async function resolveAndNavigateToDomainTransfer(
  link: ResolvedUrl<'domain-transfer' | 'domain-jetton-transfer'>,
  context: LinkContext,
) {
  const { owner, network } = context;
  if (!owner) return;
  const address = await withLoader(context, async () => {
    const query = chainConfigQuery(network);
    const config = queryClient.getQueryData(query.queryKey) ?? (await lookUp(query));
    // The clock starts once the chain config is at hand, so the limit covers the name lookup
    // alone.
    const signal = AbortSignal.timeout(NAME_LOOKUP_MS);
    const found = await walletOfName(link.domain, { ...config, network, signal });
    // Nothing found after the time ran out means that nobody answered, not that the name is free.
    // Throwing keeps it from being reported as an invalid domain.
    if (!found) signal.throwIfAborted();
    return found;
  });
  if (!isOwnerInUse(context)) return;
  if (!address) return showError(context, t('transfer.error.invalidDomain'));

  // A domain gives a bare address without flags, so they are set here.
  const recipient = { address, isBounceable: true, isTestOnly: false };
  // `type` stands last in each spread because it has to replace the link's domain type.
  return link.type === 'domain-transfer'
    ? resolveAndNavigateToTransfer({ ...link, ...recipient, type: 'transaction' }, context, link.domain)
    : resolveAndNavigateToJettonTransfer({ ...link, ...recipient, type: 'jetton-transaction' }, context);
}

/** Always a new one: a transfer that is half typed stays below as it is. */
const openSendScreen = (params: SimpleTransferParams, { navigation, isLedger, link }: LinkContext) =>
  navigation.navigateSimpleTransfer(
    { ...params, link, isBill: true, callback: null },
    { ledger: isLedger, push: true },
  );

/** One read at most. A cached "there is none" may be old, and is asked again. */
const lookUp = <Data, Key extends QueryKey>(options: FetchQueryOptions<Data, DefaultError, Data, Key>) =>
  fetchOnce({ ...options, staleTime: ({ state }) => (state.data ? Number.POSITIVE_INFINITY : 0) });
