/*
 * Builds the list that an asset picker shows, from the coin, card accounts, extra currencies and
 * tokens of one wallet on one of two chains. Each source loads by itself, and while a token list
 * is missing, a direct look at the chain stands in with the dollar token alone. A filter then
 * drops the jettons that shouldn't be offered. The caller can tell "nothing" from "not known yet":
 * the first is an empty array, the second null.
 */
import { type Network, useNetwork } from '@/core/network';
import type { GeneralNuvelaAccount } from '@/sync/card/cardRecords';
import { isTonRecipient } from '@/sync/card/directDeposit';
import { useNuvelaAccounts } from '@/sync/card/useNuvelaAccounts';
import { useExtraCurrencyHints, useHintsFull } from '@/sync/jettons/hints';
import type { ExtraCurrencyHints, JettonFull } from '@/sync/jettons/hintsFull';
import { getSpecialJetton, judge, useKnownJettons, useSavingsMasters } from '@/sync/jettons/known';
import { knownSolanaTokens, usdcMint } from '@/sync/jettons/solanaTokens';
import { useJetton } from '@/sync/jettons/useJetton';
import { useTokenBalance } from '@/sync/solana/accountHoldings';
import { type SolanaTokenBalance, useSolanaTokens } from '@/sync/solana/useSolanaTokens';
import type { Address } from '@/ton/address';
import { useIsJettonHidden } from './hiddenJettons';

export type PickableAsset =
  | { type: 'ton' }
  | { type: 'nuvela'; account: GeneralNuvelaAccount }
  | { type: 'extraCurrency'; currency: ExtraCurrencyHints[number] }
  | { type: 'jetton'; hint: JettonFull }
  | { type: 'sol' }
  | { type: 'solana-token'; token: SolanaTokenBalance };

interface Choice {
  owner: Address | null;
  solanaAddress: string;
  isSolana?: boolean;
  isLedger?: boolean;
  /**
   * Lists what to receive: without the coin and the dollar jetton, which the screen below offers itself, nor any imitation,
   * which nobody should be asked for.
   */
  jettonsOnly: boolean;
  /** Adds the accounts of the card service that a plain transfer tops up. */
  includeNuvela?: boolean;
}

/** What a wallet can send or receive. Null until it is known whether there is anything. */
export function usePickableAssets(choice: Choice): PickableAsset[] | null {
  const { owner, solanaAddress, isSolana, isLedger, jettonsOnly, includeNuvela } = choice;
  const network = useNetwork();
  const special = getSpecialJetton(network.isTestnet);
  const accounts = useNuvelaAccounts(includeNuvela && owner ? owner : undefined)?.accounts;
  const hints = useHintsFull(owner).data?.hints;
  // Asked only while the list is missing: a null owner gives an empty result. A list that has
  // loaded empty is still truthy, so it turns this off too.
  const dollarJetton = useDollarJettonWithoutList(hints ? null : owner, network);
  const currencies = useExtraCurrencyHints(owner).data;
  const tokens = useSolanaTokens(solanaAddress, isLedger);
  const dollars = useDollarsWithoutList(isSolana && !tokens ? solanaAddress : '', network);
  const savings = useSavingsMasters();
  const known = useKnownJettons(network.isTestnet);
  const isHidden = useIsJettonHidden(isLedger);
  // Must stay below the hooks, which have to run in the same order even when there is no owner.
  if (!owner) return [];

  // The order of the checks matters. The special jetton is settled first, so hiding it has no
  // effect on a list for sending. Imitations are dropped next, but only from a list for receiving.
  // Savings jettons come last and stay even if the user has hidden them.
  const isOffered = ({ jetton: { address, symbol, name } }: JettonFull) => {
    if (address === special) return !jettonsOnly;
    if (jettonsOnly && judge({ ticker: symbol, name, master: address }, known).isSCAM) return false;
    return savings.has(address) || !isHidden(address);
  };
  const others: PickableAsset[] = isSolana
    ? (tokens ?? dollars).map((token) => ({ type: 'solana-token', token }))
    : [
        ...(accounts ?? [])
          .filter((account) => isTonRecipient(account, network))
          .map((account) => ({ type: 'nuvela', account }) as const),
        ...(currencies ?? []).map((currency) => ({ type: 'extraCurrency', currency }) as const),
        ...(hints ?? dollarJetton).filter(isOffered).map((hint) => ({ type: 'jetton', hint }) as const),
      ];
  // A list for sending starts with the native coin, so it is never null or empty here.
  if (!jettonsOnly) return [{ type: isSolana ? 'sol' : 'ton' }, ...others];
  return others.length > 0 || (isSolana ? tokens : hints) ? others : null;
}

/** While the service's list is out of reach, the chain still tells of the jetton that most people hold. */
function useDollarJettonWithoutList(owner: Address | null, network: Network): JettonFull[] {
  const address = getSpecialJetton(network.isTestnet);
  const held = useJetton({ owner, master: address });
  // A zero balance is treated like a missing one, so no row appears for a jetton that isn't held.
  if (!held?.balance) return [];
  const { balance, wallet, name, symbol, decimals } = held;
  const walletAddress = { address: wallet.toString({ testOnly: network.isTestnet }), isScam: false, isWallet: true };
  const jetton = { address, name, symbol, decimals, image: '', verification: 'whitelist' as const };
  return [{ balance: `${balance}`, walletAddress, jetton }];
}

/** The same on Solana. */
function useDollarsWithoutList(owner: string, network: Network): SolanaTokenBalance[] {
  const address = usdcMint(network);
  const amount = useTokenBalance(owner, address);
  const own = knownSolanaTokens.get(address);
  // Needs both a known token, for its name and symbol, and an amount other than zero.
  return own && amount ? [{ ...own, address, amount: `${amount}` }] : [];
}
