/*
 * Opens the card service's accounts on the local chains and reads their balances back from there.
 * An order becomes a place on TON or Solana, the account joins its user, and an opening balance is
 * sent to it as a real transfer. Balances are not stored on the account: they are worked out from
 * token accounts, jetton wallets or past transactions, while `announced` holds what the user has
 * already been told. New blocks lead to announcements, so an account must belong to its user
 * before its first blocks are made.
 */
import type { Address as SolanaAddress } from '@solana/kit';
import type { Address } from '@/ton/address';
import { beginCell } from '@/ton/cell/Builder';
import { formatUnits, toNano } from '@/ton/coins';
import { commentBody } from '@/ton/comment';
import { internal, type Message } from '@/ton/tlb/message';
import { loadTransaction } from '@/ton/tlb/transaction';
import { addressText, type Located } from '../requests';
import { Refusal } from '../service';
import { mintTo, payerNamed, treasury } from '../solana/payers';
import { solanaChain } from '../solana/SolanaChain';
import { LISTED_DECIMALS, listedTokens, placeTokenAccount, readTokenAccount } from '../solana/tokens';
import { contractAddress } from '../ton/account';
import type { Chain } from '../ton/chain';
import { dollarMaster } from '../ton/genesis';
import { jettonsOf, mastersOf, mint, readMaster } from '../ton/jettons';
import { type Action, scriptedCode } from '../ton/scripted';
import { pay } from '../ton/treasury';
import type { NetworkName, World } from '../world';
import { depositOf, readLimits, TOP_UP_COMMENT } from './operations';
import {
  type Account,
  addEvent,
  type Card,
  cardService,
  type Holding,
  nextId,
  nextNumber,
  tell,
  type User,
} from './users';

/** The service's own coins on each account, which pay its fees. */
const RESERVE = toNano('0.5');

export interface AccountOrder {
  /** "TON" for the network's own coin, a listed Solana token, "USDT", or the symbol of any jetton on the chain. */
  ticker: string;
  type?: Account['type'];
  name?: string;
  contract?: string;
  cards?: Partial<Card>[];
  /** In the smallest unit. It is really sent there. */
  balance?: bigint;
  /** Where the account stands; the user's own network if absent. */
  network?: NetworkName;
}

export function newCard(world: World, given: Partial<Card> = {}): Card {
  const number = nextNumber(world, 'card');
  // The remainder is below 9000, so the result has four digits, from 1000 to 9999. Card 1 gives
  // 3371; card 4 gives 9484 % 9000 = 484, so 1484.
  const lastFourDigits = `${1000 + ((number * 2371) % 9000)}`;
  const usual = { provider: 'decards-decards', schema: 'visa', design: null, fiatCurrency: 'EUR' } as const;
  // `given` comes last, so an order can replace any usual value, even the id.
  return { id: `card-${number}`, lastFourDigits, ...usual, ...given };
}

/**
 * "USDT" goes straight to the network's known dollar master. Other tickers are compared with the
 * symbols of the masters on the chain, with case counting, and the first match wins.
 */
function jettonCalled(chain: Chain, ticker: string): Address {
  const master =
    ticker === 'USDT'
      ? dollarMaster[chain.network]
      : mastersOf(chain).find((one) => readMaster(chain, one)?.content.symbol === ticker);
  if (!master) throw new Refusal(400, `There is no token "${ticker}" on ${chain.network}`);
  return master;
}

type Placed = Pick<Account, 'holding' | 'currency' | 'contract'>;

/**
 * Tries the listed Solana tokens first, then the network's coin, then jettons, so a listed symbol
 * wins over a jetton of the same name. The ticker must come in upper case to match a listed token,
 * since only the listed symbol is raised.
 */
function place(world: World, user: User, id: string, { ticker, network = user.network }: AccountOrder): Placed {
  const listed = listedTokens[network].find(({ symbol }) => symbol.toUpperCase() === ticker);
  if (listed) {
    if (!user.solanaAddress) throw new Refusal(400, 'This user has no Solana address');
    // Both keys are named after the account's id, so each Solana account gets a token account of
    // its own. The user's address is kept in the holding as the owner, while the token account
    // itself is placed under the second key.
    const [{ address }, owner] = [payerNamed(`card ${id}`), payerNamed(`owner of card ${id}`)];
    placeTokenAccount(solanaChain(world, network).machine, address, listed.address, owner.address);
    return {
      holding: { kind: 'solana', network, address, mint: listed.address, owner: user.solanaAddress },
      currency: { ticker, decimals: LISTED_DECIMALS, tokenContract: listed.address },
      contract: 'solana.card.v2',
    };
  }
  // The address follows from code and data, and the id in the data sets accounts apart.
  // `openAccount` must put the contract with the same code and data, or it would not belong at
  // this address.
  const at = contractAddress(scriptedCode, dataOf(id));
  const where = { network, at, address: addressText({ address: at, network }) };
  if (ticker === 'TON') {
    return { holding: { kind: 'coin', ...where }, currency: { ticker, decimals: 9 }, contract: 'ton.card.v8' };
  }
  const master = jettonCalled(world.ton[network], ticker);
  const decimals = Number(readMaster(world.ton[network], master)?.content.decimals ?? 9);
  return {
    holding: { kind: 'jetton', master, ...where },
    currency: { ticker, decimals, tokenContract: addressText({ address: master, network }) },
    contract: 'ton.jetton.v3',
  };
}

const dataOf = (id: string) => beginCell().storeStringTail(`card ${id}`).endCell();

/** What an account's contract does with a message. */
function receive(user: User, account: Account, message: Message): Action | undefined {
  const { info } = message;
  if (info.type !== 'internal' || info.bounced) return;
  // Limits count only when the message comes from the user's own address. From anyone else the
  // same body is treated like any other message.
  const limits = info.src?.equals(user.address) && readLimits(message.body);
  if (limits) {
    account.limits = limits;
    tell(user, 'limits_change');
  } else if (account.holding.kind === 'coin' && depositOf(account, message) === null) {
    // A coin account sends back the whole value of a message that is no deposit. The return does
    // not bounce, so a recipient that cannot take it will not send it round again. Jetton accounts
    // return nothing here.
    const back = { to: info.src!, value: info.value.coins, bounce: false, body: commentBody('Returned') };
    return { messages: [{ message: internal(back) }] };
  }
}

function deposit(world: World, holding: Holding, amount: bigint): void {
  const chain = world.ton[holding.network];
  // The comment marks the coins as a top-up; without a body that `depositOf` accepts, `receive`
  // would send them back.
  if (holding.kind === 'coin') pay(chain, { to: holding.at, value: amount, body: commentBody(TOP_UP_COMMENT) });
  else if (holding.kind === 'jetton') mint(chain, holding.master, holding.at, amount);
  else {
    const step = mintTo(holding.address as SolanaAddress, holding.mint as SolanaAddress, amount);
    solanaChain(world, holding.network).act(treasury, step);
  }
}

/** Puts an account on its chain. The blocks that this takes are made at once. */
export function openAccount(world: World, user: User, order: AccountOrder): Account {
  const { type = 'crypto', name = null, cards = [], balance } = order;
  const id = nextId(world, 'account');
  const { holding, currency, contract } = place(world, user, id, order);
  // One whole token in its smallest unit: six decimals give 1000000, so the onetime limit of 500
  // tokens becomes 500000000.
  const unit = 10n ** BigInt(currency.decimals);
  const account: Account = {
    id,
    type,
    index: user.accounts.filter((one) => one.type === type).length + 1,
    name,
    contract: order.contract ?? contract,
    currency,
    holding,
    limits: { onetime: 500n * unit, daily: 1000n * unit, monthly: 5000n * unit },
    cards: cards.map((card) => newCard(world, card)),
    announced: 0n,
  };
  // This comes before any block is made, because the service's block handler looks for gains only
  // in accounts that users already hold.
  user.accounts.push(account);

  const chain = world.ton[holding.network];
  if (holding.kind === 'solana') {
    // Solana accounts hear of changes through this listener, as the TON block handler passes over
    // them.
    solanaChain(world, holding.network).listeners.add(() => announceBalance(world, user, account));
  } else {
    const script = { receive: (message: Message) => receive(user, account, message) };
    chain.put({ address: holding.at, code: scriptedCode, data: dataOf(id), balance: RESERVE }, script);
    chain.makeBlock();
  }
  if (balance) deposit(world, holding, balance);
  // A transfer may take several blocks to arrive, so blocks are made until the announced sum
  // reaches the opening balance. After ten the loop gives up without an error, and with no balance
  // it makes none.
  for (let made = 0; made < 10 && account.announced < (balance ?? 0n); made++) chain.makeBlock();
  tell(user, 'accounts_changed');
  return account;
}

/** Read from the chain. The service bears the fees, so coins count as they arrived. */
export function balanceOf(world: World, account: Account): bigint {
  const { holding } = account;
  if (holding.kind === 'solana') {
    const { machine } = solanaChain(world, holding.network);
    return readTokenAccount(machine, holding.address as SolanaAddress)?.amount ?? 0n;
  }
  const chain = world.ton[holding.network];
  if (holding.kind === 'jetton') {
    return jettonsOf(chain, holding.at).find(({ master }) => master.equals(holding.master))?.balance ?? 0n;
  }
  const { last } = chain.account(holding.at);
  // Coins are counted from the incoming messages of the whole history, not from the contract's
  // balance, so the reserve and the fees stay out. An account with no transactions yet has zero.
  return (last ? chain.transactions(holding.at, last.lt, last.hash, Infinity) : [])
    .map((cell) => loadTransaction(cell.beginParse()).inMessage)
    .reduce((sum, message) => sum + ((message && depositOf(account, message)) ?? 0n), 0n);
}

export function announceBalance(world: World, user: User, account: Account): void {
  const balance = balanceOf(world, account);
  // If 8 was announced and the chain now shows 10, the event is for 2. An equal or lower balance
  // tells nothing and leaves the mark where it was, so repeated calls do not repeat an event.
  const gain = balance - account.announced;
  if (gain <= 0n) return;
  account.announced = balance;
  const { ticker, decimals } = account.currency;
  const amount = formatUnits(gain, decimals);
  addEvent(world, user, { accountId: account.id, cardId: null, category: 'DEPOSIT', amount, currency: ticker });
  tell(user, 'balance_change');
}

/** What a register of contracts says of an account of the service. */
export function describeCardContract(world: World, { address, network }: Located) {
  // Searches the accounts of every user. Solana holdings are ruled out first, since they have no
  // TON address to compare.
  const account = cardService(world)
    .users.flatMap(({ accounts }) => accounts)
    .find(({ holding }) => holding.kind !== 'solana' && holding.network === network && holding.at.equals(address));
  if (!account) return null;
  return { name: 'Nuvela account', kind: account.holding.kind === 'coin' ? 'card' : 'jetton-card' };
}
