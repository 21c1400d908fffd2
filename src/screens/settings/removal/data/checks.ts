import type { WalletAccount } from '@/core/appState/appState';
import { isLastOfKey } from '@/core/appState/isLastOfKey';
import { errorText, warn } from '@/core/log';
import { scalePrice } from '@/core/money/amounts';
import type { Network } from '@/core/network';
import { type TextKey, t } from '@/i18n/t';
import type { DeletionCheck, Obstacle } from '@/security/removal/obstacle';
import { addressKey } from '@/sync/cache/addressKey';
import { tonClient } from '@/sync/chain/clients';
import { fetchHintsFull } from '@/sync/jettons/hints';
import { type JettonFull, UNREADABLE } from '@/sync/jettons/hintsFull';
import { getSpecialJetton, savingsTokens, verifyJetton } from '@/sync/jettons/known';
import { fetchNfts } from '@/sync/nfts/fetchNfts';
import { Address } from '@/ton/address';
import { fetchAccountNow } from '@/ton/client/accountAt';
import { tryFetchJettonWallet, tryGetJettonWallet } from '@/ton/jettonMethods';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { WalletVersions } from '@/ton/wallets/versions';
import { findCardFunds } from '../../../card/data/findCardFunds';
import { findStakes } from '../../../staking/data/findStakes';
import { findOrders } from '../../../swap/exchange/data/findOrders';
import { findOldWallets, WORTH_MOVING } from '../../../transfer/migration/data/findOldWallets';
import { findSolanaFunds } from '../../../transfer/solana/data/findSolanaFunds';

const PRICE_DECIMALS = 18;

/** In the order in which the user hears of them. */
const checks: readonly DeletionCheck[] = [
  findSavings,
  findTokens,
  findSolanaFunds,
  findStakes,
  findCardFunds,
  findOrders,
  findOnTwin,
  findOldWallets,
];

type Found = (Obstacle & { isUnread?: boolean }) | null;

/** The first thing that speaks against deleting a wallet. A check that can't be read is one if nothing was found. */
export async function findObstacle(account: WalletAccount, network: Network): Promise<Found> {
  const look = (find: DeletionCheck, unread: TextKey): Promise<Found> =>
    find(account, network).catch((error) => {
      warn(`A check before deleting failed: ${errorText(error)}`);
      return { title: t(unread), isUnread: true };
    });
  const found = [
    ...checks.map((find) => look(find, 'deleteAccount.error.unread')),
    look(findNfts, 'deleteAccount.error.fetchingNfts'),
  ];
  let unread: Found = null;
  const gifts: Obstacle[] = [];
  for (const check of found) {
    const obstacle = await check;
    if (obstacle?.mayStay) gifts.push(obstacle);
    // What the chain has shown is said while a service still keeps silent.
    else if (obstacle && !obstacle.isUnread) return obstacle;
    else unread ??= obstacle;
  }
  const [first, ...others] = gifts;
  if (unread || !first) return unread;
  // This leaves behind whatever else the wallet holds, so all of that has to be known.
  const advice = t('deleteAccount.error.leaveRest', { action: t('settings.disconnectWallet') });
  const lines = [first.message, ...others.flatMap(({ title, message }) => [title, message]), advice];
  return { title: first.title, message: lines.filter(Boolean).join('\n\n') };
}

async function findNfts({ address }: WalletAccount, network: Network): Promise<Obstacle | null> {
  const { items } = await fetchNfts(addressKey(address, network), network.isTestnet);
  // No screen sends one on.
  return items.length > 0 ? { title: t('deleteAccount.error.hasNfts'), mayStay: true } : null;
}

/** The list of tokens may leave some out or be late, and nobody looks again once the wallet is gone: the chain knows. */
async function findSavings({ address }: WalletAccount, network: Network): Promise<Obstacle | null> {
  const client = tonClient(network);
  const { seqno } = await client.getNewestBlock();
  /** One wrong answer denies a contract that stands. */
  const askTwice = async <Answer>(contract: Address, ask: () => Promise<Answer | null | undefined>) => {
    const answer = (await ask()) ?? (await ask());
    // Nobody can run what isn't there.
    const isUnread =
      answer === undefined && (await client.getAccountLite(seqno, contract)).account.state.type === 'active';
    if (isUnread) throw new Error("The node can't run a token's contract");
    return answer;
  };
  const held = await Promise.all(
    Array.from(savingsTokens(network.isTestnet), async ([text, { symbol, decimals }]) => {
      const master = Address.parse(text);
      const wallet = await askTwice(master, () => tryGetJettonWallet(client, seqno, { master, address }));
      const data = wallet && (await askTwice(wallet, () => tryFetchJettonWallet(client, seqno, wallet)));
      if (data && !data.owner.equals(address)) throw new Error('The answer is about another wallet');
      // Anybody can send a wallet less than a cent.
      return data && data.balance * 100n >= 10n ** BigInt(decimals) ? symbol : null;
    }),
  );
  const symbol = held.find((symbol) => symbol !== null);
  if (!symbol) return null;
  const message = t('deleteAccount.error.hasUSDTBalanceMessage');
  return { title: t('deleteAccount.error.hasTokenBalanceTitle', { symbol }), message };
}

/**
 * What the key's other wallet holds, which the user may never have added, or has taken off the device. Coins on V4 are among
 * those of the older wallets.
 */
async function findOnTwin(account: WalletAccount, network: Network): Promise<Obstacle | null> {
  const { publicKey } = account;
  if (network.isTestnet || !isLastOfKey(publicKey)) return null;
  const isW5 = account.version !== WalletVersions.v5R1;
  const version = isW5 ? WalletVersions.v5R1 : WalletVersions.v4R2;
  const { address } = contractFromPublicKey(publicKey, version, network.isTestnet);
  const twin = { ...account, version, address, addressString: addressKey(address, network) };
  const [{ balance }, ...found] = await Promise.all([
    fetchAccountNow(tonClient(network), address),
    ...[findSavings, findTokens, findStakes].map((find) => find(twin, network)),
  ]);
  const hasCoins = isW5 && BigInt(balance.coins) > WORTH_MOVING;
  const obstacles = found.filter((obstacle) => obstacle !== null);
  if (!hasCoins && obstacles.length === 0) return null;
  const advice = t('deleteAccount.error.onTwin', { version: isW5 ? 'W5' : version });
  const mayStay = !hasCoins && obstacles.every((obstacle) => obstacle.mayStay);
  return { title: t('deleteAccount.error.hasFunds'), message: `${advice}\n${address}`, mayStay };
}

async function findTokens({ address }: WalletAccount, network: Network): Promise<Obstacle | null> {
  const { hints, addressesIndex } = await fetchHintsFull(addressKey(address, network), network.isTestnet);
  const isDollar = ({ jetton }: JettonFull) =>
    addressKey(jetton.address, network) === getSpecialJetton(network.isTestnet);
  const message = t('deleteAccount.error.hasUSDTBalanceMessage');

  if (hints.some((hint) => isDollar(hint) && balanceOf(hint) > 0n)) {
    return { title: t('deleteAccount.error.hasUSDTBalanceTitle'), message };
  }
  const isVerified = ({ jetton }: JettonFull) =>
    verifyJetton({ master: addressKey(jetton.address, network) }, network.isTestnet).verified;
  const worthy = hints.filter(isVerified).find(isWorthACent);
  if (!worthy && Object.values(addressesIndex).includes(UNREADABLE)) throw new Error("A token can't be read");
  // Whoever leaves one behind leaves them all.
  const tokens = worthy
    ? [worthy]
    : hints.filter((hint) => isWorthACent(hint) || (isVerified(hint) && isUnpriced(hint)));
  if (tokens.length === 0) return null;
  const nameOf = (hint: JettonFull) => {
    const { symbol } = hint.jetton;
    if (!symbol) return t('jetton.token');
    // Its maker could have the app's own alert say anything.
    return isVerified(hint) ? symbol : `"${Array.from(symbol).slice(0, 10).join('').trim()}"`;
  };
  const symbol = tokens.map(nameOf).join(', ');
  return { title: t('deleteAccount.error.hasTokenBalanceTitle', { symbol }), message, mayStay: !worthy };
}

function balanceOf({ balance }: JettonFull): bigint {
  if (balance === null) throw new Error("A token's balance can't be read");
  return BigInt(balance);
}

/** For a verified one, which may be worth a lot all the same. */
const isUnpriced = (hint: JettonFull) => hint.price?.prices?.USD === undefined && balanceOf(hint) > 0n;

/** One without a price is worth nothing: anybody can send those. One that only looks like an imitation may be worth a lot. */
function isWorthACent(hint: JettonFull): boolean {
  const price = scalePrice(hint.price?.prices?.USD ?? 0, PRICE_DECIMALS);
  return price > 0n && balanceOf(hint) * price * 100n >= 10n ** BigInt(hint.jetton.decimals + PRICE_DECIMALS);
}
