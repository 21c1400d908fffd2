/*
 * Plays the contracts of a staking token on both networks, with scripts in place of contract code.
 * USDe sent to the vault mints shares to its sender; shares sent to their minter are turned into a
 * time-locked amount in `locks`; a later request to the owner's share wallet pays that amount out
 * as USDe. Each step checks the message field by field and refuses what differs from the expected
 * form, and state changes come after the checks.
 */
import { Address } from '@/ton/address';
import type { Slice } from '@/ton/cell/Slice';
import { setJettonFacts } from '../ton/controls';
import { createJetton, mint, walletOf } from '../ton/jettons';
import { scriptedCode } from '../ton/scripted';
import type { NetworkName } from '../world';
import type { Books } from './books';
import { type Arrival, codeOf, demand, type Place, receiving } from './receiving';

const NOTIFICATION = 0x7362d09c;
const WITHDRAW_LOCKED = 0xd750cec9;
const QUERY_ID = 69n;
const FORWARDED = 100_000_000n;
const ATTACHED = 200_000_000n;
const LOCK_SECONDS = 7 * 86_400;

/** USDe for ten shares. */
const RATE_TENTHS = 11n;
/**
 * The rate is kept in whole tenths so that amounts stay in bigint arithmetic; this number, 1.1,
 * serves as the price of a share.
 */
export const USDE_RATE = Number(RATE_TENTHS) / 10;

const parsed = (minter: string, tsMinter: string, vault: string) => ({
  minter: Address.parse(minter),
  tsMinter: Address.parse(tsMinter),
  vault: Address.parse(vault),
});

/** Where the app expects them. */
export const usdeAccounts: Record<NetworkName, ReturnType<typeof parsed>> = {
  mainnet: parsed(
    'EQAIb6KmdfdDR7CN1GBqVJuP25iCnLKCvBlJ07Evuu2dzP5f',
    'EQDQ5UUyPHrLcQJlPAczd_fjxn8SLrlNQwolBznxCdSlfQwr',
    'EQChGuD1u0e7KUWHH5FaYh_ygcLXhsdG2nSHPXHW8qqnpZXW',
  ),
  testnet: parsed(
    'kQCoEng-qFC7XAZBb6oFItzGKjfNg9NbxPwuxbjgH1i_9GKf',
    'kQCjxs2R30ph_enlOOcro5eJIAxSQzYfCXK-2eANSVLV_Ca_',
    'kQArivk-3cRZ8Do2iIUbsbcx4Esq91lTljFA9njR2K1LCRZ_',
  ),
};

/**
 * Reads the operation and the query id in the order of the body and hands back the slice just past
 * them, so callers go on with the fields that follow.
 */
function begin({ body }: Arrival, code: number): Slice {
  const fields = body.beginParse();
  demand(fields.loadUint(32) === code, 'Unknown operation');
  demand(fields.loadUintBig(64) === QUERY_ID, 'Wrong query id');
  return fields;
}

/**
 * Must come last: `endParse` refuses a body with anything left after the payload bit.
 */
function endWithoutPayload(fields: Slice): void {
  demand(!fields.loadBit(), 'There is a payload');
  fields.endParse();
}

/** The two jettons, the vault that gives shares, and the time lock through which shares become USDe again. */
export function openUsde(place: Place, { locks }: Books): void {
  const { world, network } = place;
  const chain = world.ton[network];
  const { minter, tsMinter, vault } = usdeAccounts[network];

  /** Anybody can send a notification: only the receiver's own wallet of that jetton is believed. */
  const received = (arrival: Arrival, master: Address, receiver: Address) => {
    const fields = begin(arrival, NOTIFICATION);
    // A master without a wallet for this receiver gives undefined here, which fails the check like
    // a wrong sender does.
    demand(walletOf(chain, master, receiver)?.equals(arrival.sender), 'These are other tokens');
    demand(arrival.value === FORWARDED, 'Wrong forward amount');
    const transfer = { amount: fields.loadCoins(), owner: fields.loadAddress() };
    endWithoutPayload(fields);
    return transfer;
  };

  const stake = (arrival: Arrival) => {
    const { owner, amount } = received(arrival, minter, vault);
    // Division rounds down: 11,000,000 units of USDe give 10,000,000 shares, and a single unit
    // gives none.
    mint(chain, tsMinter, owner, (amount * 10n) / RATE_TENTHS, { comment: 'Staked' });
    return [];
  };

  // Handles the request to the owner's share wallet. Other operations are passed over without an
  // error, since this wallet gets ordinary jetton messages too.
  const withdraw = (owner: Address) => (arrival: Arrival) => {
    if (codeOf(arrival.body) !== WITHDRAW_LOCKED) return [];
    const fields = begin(arrival, WITHDRAW_LOCKED);
    const amount = fields.loadCoins();
    demand(fields.loadAddress().equals(tsMinter), 'The destination is not the minter');
    demand(fields.loadAddress().equals(owner) && arrival.sender.equals(owner), 'The owner is not the sender');
    demand(!fields.loadBit() && fields.loadCoins() === FORWARDED, 'Wrong forward amount');
    endWithoutPayload(fields);
    demand(arrival.value === ATTACHED, 'Wrong value');
    const lock = locks.get(owner.toRawString());
    // The whole lock has to be withdrawn at once. Without a lock the left side is undefined and
    // matches no amount, so the next line can rely on `lock`.
    demand(lock?.balance === amount, 'That is not the locked amount');
    demand(lock.limit <= arrival.time, 'The lock has not ended');
    // Removing the lock before minting makes it good for one withdrawal; a repeated request fails
    // at the balance check.
    locks.delete(owner.toRawString());
    mint(chain, minter, owner, amount, { comment: 'Withdrawn' });
    return [];
  };

  // The share minter is both the jetton's master and the receiver of the notification, hence
  // `tsMinter` twice.
  const unstake = (arrival: Arrival) => {
    const { owner, amount } = received(arrival, tsMinter, tsMinter);
    // A second unstake adds to the balance. While the lock runs its end stays as it was; once it
    // has ended, the sum is locked for another 604,800 seconds.
    const { balance = 0n, limit = 0 } = locks.get(owner.toRawString()) ?? {};
    locks.set(owner.toRawString(), {
      balance: balance + (amount * RATE_TENTHS) / 10n,
      limit: limit > arrival.time ? limit : arrival.time + LOCK_SECONDS,
    });
    // The wallet's own code bounces the request, which stands for the unused fee.
    chain.script(walletOf(chain, tsMinter, owner)!, { receive: receiving(place, withdraw(owner), { canSend: false }) });
    return [];
  };

  createJetton(chain, { name: 'Ethena USDe', symbol: 'USDe', decimals: '6' }, minter);
  createJetton(chain, { name: 'Ethena tsUSDe', symbol: 'tsUSDe', decimals: '6' }, tsMinter);
  setJettonFacts(world, network, minter, { usd: 1, verified: true });
  setJettonFacts(world, network, tsMinter, { usd: USDE_RATE, verified: true });
  chain.script(tsMinter, { receive: receiving(place, unstake, { canSend: false }) });
  chain.put({ address: vault, code: scriptedCode, balance: 10n ** 9n }, { receive: receiving(place, stake) });
}
