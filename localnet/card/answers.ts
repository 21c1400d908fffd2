/*
 * Turns stored users, accounts and cards into the records that the API sends. Public and private
 * account records grow from one common record, which reads the balance from the chain each time;
 * the private form adds limits, full card details or the terms of a vesting account. Creation
 * times are fixed, so a repeated poll changes only when the data does.
 */
import { addressText } from '../requests';
import type { World } from '../world';
import { balanceOf } from './accounts';
import type { Account, Card, PrepaidCard, User } from './users';

// What the service tells of users, accounts and cards. Nothing in it follows the clock: a poll finds it as it was.

const CREATED = '2025-01-15T09:00:00.000Z';

export const isoTime = (seconds: number): string => new Date(seconds * 1000).toISOString();

export function stateRecord({ state, kyc }: User) {
  // These two states are sent bare; the others carry settings, and "need-kyc" adds the progress of
  // the check.
  if (state === 'need-phone' || state === 'no-ref') return { state };
  const usual = { state, notificationSettings: { enabled: true }, suspended: false };
  if (state !== 'need-kyc') return usual;
  // A kyc value other than "pending" counts as finished and is itself the result. With no value,
  // no status is given at all.
  const completed = kyc !== 'pending';
  const review = { reviewStatus: completed ? 'completed' : 'pending' };
  return { ...usual, kycStatus: kyc && { applicantStatus: { review }, completed, result: completed ? kyc : null } };
}

const publicCard = ({ id, lastFourDigits, provider }: Card) => ({
  id,
  lastFourDigits,
  productId: 'everyday',
  personalizationCode: 'standard',
  provider,
  kind: 'virtual',
});

/**
 * The whole card is spread over the public fields, so what it holds itself, such as its design,
 * gets through here. Keep `publicCard` as the narrower list when a card gains a private field.
 */
const privateCard = (card: Card, type: 'DEBIT' | 'PREPAID') => ({
  ...publicCard(card),
  ...card,
  type,
  status: 'ACTIVE',
  createdAt: CREATED,
  updatedAt: CREATED,
});

export const prepaidRecord = (card: PrepaidCard) => privateCard(card, 'PREPAID');

function commonRecord(world: World, user: User, account: Account) {
  const { id, type, index, name, contract, currency, holding, isClosed } = account;
  return {
    id,
    type,
    accountIndex: index,
    address: holding.address,
    state: isClosed ? 'CLOSED' : 'ACTIVE',
    name,
    balance: `${balanceOf(world, account)}`,
    contract,
    network: holding.kind === 'solana' ? 'solana' : `ton-${holding.network}`,
    createdAt: CREATED,
    cryptoCurrency: currency,
    ownerAddress: holding.kind === 'solana' ? holding.owner : addressText(user),
  };
}

export function publicRecord(world: World, user: User, account: Account) {
  // Type and owner are taken out here so that an ordinary account's public record lacks them. A
  // vesting record puts them back.
  const { type, ownerAddress, ...common } = commonRecord(world, user, account);
  if (type === 'vesting') return { ...common, type, ownerAddress };
  return { ...common, partner: 'quillon', tzOffset: 0, cards: account.cards.map(publicCard) };
}

export function privateRecord(world: World, user: User, account: Account) {
  const record = commonRecord(world, user, account);
  const common = { ...record, seed: null, hasBeenDepositedOnce: record.balance !== '0' };
  if (account.type === 'vesting') {
    // The user's first account is shown as beneficiary and creator, whatever its type; the account
    // itself serves if the list is empty.
    const [first = account] = user.accounts;
    // A tenth of the balance unlocks in each period of 30 days. The division drops the remainder,
    // so a balance of 19 gives 1.
    return {
      ...common,
      beneficiaryAddress: first.holding.address,
      beneficiaryCryptoAccountId: first.id,
      beneficiaryName: `${user.profile.firstName} ${user.profile.lastName}`,
      creatorAccountId: first.id,
      estimatedPayoutsRemaining: 10,
      nextPayoutAt: null,
      totalDeposited: record.balance,
      totalPaidOut: '0',
      unlockAmountPerPeriod: `${BigInt(record.balance) / 10n}`,
      unlockPeriodSeconds: '2592000',
    };
  }
  const spent = { tzOffset: 0, dailyDeadline: 0, dailySpent: '0', monthlyDeadline: 0, monthlySpent: '0' };
  return {
    ...common,
    tzOffset: 0,
    prepaidOnly: false,
    partner: 'quillon',
    brand: 'QUILLON',
    isLatestContract: true,
    limits: { ...spent, ...account.limits },
    invoices: [],
    totalDebtCryptoAmountNano: '0',
    cards: account.cards.map((card) => privateCard(card, 'DEBIT')),
  };
}
