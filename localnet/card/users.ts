import { randomBytes } from 'node:crypto';
import type { WebSocket } from 'ws';
import type { Address } from '@/ton/address';
import type { Host } from '../hosts';
import { people, sampleWallets } from '../people';
import type { Located } from '../requests';
import { type Call, Refusal, stateOf } from '../service';
import { payerOf } from '../solana/payers';
import type { NetworkName, World } from '../world';

export const userStates = ['need-phone', 'no-ref', 'need-kyc', 'need-email', 'ok'] as const;
/** How the identity check went. "pending" is under way. */
export const kycResults = ['pending', 'GREEN', 'RED'] as const;

export interface Card {
  id: string;
  lastFourDigits: string;
  provider: string;
  schema: 'visa' | 'mc';
  design: 'BLACK_WAVES' | 'DOGS' | null;
  fiatCurrency: string;
  /** Where a card of plastic was sent. */
  delivery?: Delivery;
}

interface Delivery {
  id: string;
  status: 'DISPATCHED' | 'DELIVERED';
  countryCode: string;
  address: string;
  phone: string;
  email: string;
  deliveryMethod: string;
}

export interface PrepaidCard extends Card {
  fiatBalance: string;
}

interface Place {
  network: NetworkName;
  /** The text that the service gives out. */
  address: string;
}

export type Holding =
  | (Place & { kind: 'coin'; at: Address })
  | (Place & { kind: 'jetton'; at: Address; master: Address })
  | (Place & { kind: 'solana'; mint: string; owner: string });

export interface Account {
  id: string;
  type: 'crypto' | 'vesting';
  /** From 1, among the user's accounts of that type. */
  index: number;
  name: string | null;
  contract: string;
  currency: { ticker: string; decimals: number; tokenContract?: string };
  holding: Holding;
  limits: { onetime: bigint; daily: bigint; monthly: bigint };
  cards: Card[];
  isClosed?: boolean;
  /** The balance that the user was last told of. Answers never use it: they read the chain. */
  announced: bigint;
}

export interface CardEvent {
  id: string;
  accountId: string;
  /** Null for what concerns the whole account. */
  cardId: string | null;
  category: 'PURCHASE' | 'PURCHASE_FAILED' | 'PURCHASE_REVERSAL' | 'WITHDRAWAL' | 'DEPOSIT';
  /** Decimal text in whole units, without a sign. */
  amount: string;
  currency: string;
  merchant?: string;
  merchantCategory?: string;
  /** Unix seconds. */
  time: number;
}

export interface Payment {
  id: string;
  type: 'confirmation_request' | 'otp_code' | 'activation_code';
  amount: string;
  currency: string;
  merchant?: string;
  accountId: string;
  cardId: string;
  /** Unix seconds; null for one that never runs out. */
  until: number | null;
  status: 'PENDING' | 'CONFIRMED' | 'REJECTED';
}

/** One TON wallet on one network. */
export interface User extends Located {
  userId: string;
  state: (typeof userStates)[number];
  kyc: (typeof kycResults)[number] | null;
  /** Null while the service has seen no proof of one, as with a hardware wallet. */
  solanaAddress: string | null;
  profile: { firstName: string; lastName: string; phone: string; email: string };
  hasIbanOffer: boolean;
  accounts: Account[];
  prepaidCards: PrepaidCard[];
  /** Newest first. */
  events: CardEvent[];
  /** Newest first. The first is the one that the app is shown. */
  payments: Payment[];
  tokens: Set<string>;
  sockets: Set<WebSocket>;
}

interface SignIn {
  ok: boolean;
  /** Why it was refused. */
  reason?: string;
  network: NetworkName;
  /** In the friendly form; absent where the request names none. */
  address?: string;
  /** What the proofs signed: the TON one and, from a software wallet, the Solana one. */
  payloads?: string[];
  inviteId?: string;
  invitationId?: string;
}

export interface Answer {
  id: string;
  status: 'CONFIRMED' | 'REJECTED';
  /** The code with which it was refused. */
  error?: string;
}

export interface CardService {
  users: User[];
  /** The last number given out, by kind of thing. */
  counts: Map<string, number>;
  log: { signIns: SignIn[]; answers: Answer[] };
  site: { down: boolean; neverReady: boolean };
}

/** What API, site and controls share. */
export const cardState = {
  name: 'card',
  state: (): CardService => ({
    users: [],
    counts: new Map(),
    log: { signIns: [], answers: [] },
    site: { down: false, neverReady: false },
  }),
};

export const cardService = (world: World): CardService => stateOf(world, cardState);

export const networkOfHost = (host: Host): NetworkName => (host.endsWith('Stage') ? 'testnet' : 'mainnet');

export function nextNumber(world: World, kind: string): number {
  const { counts } = cardService(world);
  counts.set(kind, (counts.get(kind) ?? 0) + 1);
  return counts.get(kind)!;
}

/** "account-1", "account-2" and so on. */
export const nextId = (world: World, kind: string): string => `${kind}-${nextNumber(world, kind)}`;

export const findUser = (world: World, { address, network }: Located): User | undefined =>
  cardService(world).users.find((user) => user.network === network && user.address.equals(address));

/** A new one begins in the given state. */
export function userAt(world: World, located: Located, state: User['state']): User {
  const found = findUser(world, located);
  if (found) return found;
  const known = [...Object.values(sampleWallets), ...Object.values(people)].find(({ wallet }) =>
    wallet.address.equals(located.address),
  );
  const user: User = {
    ...located,
    userId: nextId(world, 'user'),
    state,
    kyc: null,
    solanaAddress: known ? payerOf(known).address : null,
    profile: { firstName: 'Robin', lastName: 'Sample', phone: '+15550100', email: 'robin@example.test' },
    hasIbanOffer: false,
    accounts: [],
    prepaidCards: [],
    events: [],
    payments: [],
    tokens: new Set(),
    sockets: new Set(),
  };
  cardService(world).users.push(user);
  return user;
}

export function issueToken(user: User): string {
  const token = `card-token-${randomBytes(18).toString('hex')}`;
  user.tokens.add(token);
  return token;
}

/** Whom this network's service gave the token to. */
export const userOfToken = (world: World, network: NetworkName, token: unknown): User | undefined =>
  cardService(world).users.find((user) => user.network === network && user.tokens.has(token as string));

/** The user behind the `token` of a request's body. */
export function callerOf({ world, host, body }: Call<unknown>): User {
  const user = userOfToken(world, networkOfHost(host), body?.token);
  if (!user) throw new Refusal(401, 'invalid_token');
  return user;
}

/** Sends an event to each of the user's open sockets. */
export function tell(user: User, type: string, more?: object): void {
  for (const socket of user.sockets) socket.send(JSON.stringify({ type, ...more }));
}

export function addEvent(world: World, user: User, event: Omit<CardEvent, 'id' | 'time'>, time = world.now()): void {
  user.events.unshift({ id: nextId(world, 'event'), ...event, time });
  user.events.sort((a, b) => b.time - a.time);
}
