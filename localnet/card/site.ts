/*
 * Serves the card service's web pages: a manifest, an icon, one HTML document for other paths, and
 * the actions that the page's script posts. An action finds its user by the token in the request's
 * body, then changes that user or builds a message for the wallet. The answer carries the action's
 * result beside a view of the user. The site keeps no state of its own and works on the users held
 * in the card state of the world. For top-ups and limits it only returns what the wallet is to
 * send, and sends nothing itself.
 */
import { readFileSync } from 'node:fs';
import type { Address as SolanaAddress } from '@solana/kit';
import { z } from 'zod';
import { toBase64 } from '@/ton/bytes';
import { formatUnits, parseUnits, toNano } from '@/ton/coins';
import { appOrigin } from '../hosts';
import { htmlPage, scriptValue } from '../pages/htmlPage';
import { addressText, readBody, readPart } from '../requests';
import { type Call, Refusal, Reply, service } from '../service';
import { transferTo, unsignedTransaction } from '../solana/payers';
import { solanaChain } from '../solana/SolanaChain';
import { jettonTransfer, walletOf } from '../ton/jettons';
import type { World } from '../world';
import { balanceOf, newCard, openAccount } from './accounts';
import { limitsBody, topUpBody } from './operations';
import { raisePayment } from './payments';
import { siteOrigin } from './signIn';
import { type Account, callerOf, cardService, networkOfHost, tell, type User } from './users';

/**
 * The path is resolved against this module, not the working directory. Both files are read once,
 * at load, so an edit shows only when the module is loaded anew.
 */
const read = (name: string) => readFileSync(new URL(`./page/${name}`, import.meta.url), 'utf8');
const script = read('site.js');
const style = read('site.css');

const icon = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64"><path fill="#6a4cf0" d="M0 0h64v64H0z"/>
<path fill="none" stroke="#fff" stroke-width="6" stroke-linecap="round" stroke-linejoin="round" d="M21 45V19l22 26V19"/></svg>`;

/** Nanotons that travel with an operation, for its fees. */
const FEES = toNano('0.05');

/** All that the pages show of a user. */
const viewOf = (world: World, user: User) => ({
  userId: user.userId,
  address: addressText(user),
  state: user.state,
  profile: user.profile,
  prepaidCards: user.prepaidCards,
  events: user.events,
  accounts: user.accounts.map((account) => {
    const { id, type, index, name, cards, holding, limits, currency } = account;
    // JSON has no bigint, so amounts leave as decimal text: 1_500_000 units at 6 decimals stand
    // for 1.5.
    const amount = (units: bigint) => formatUnits(units, currency.decimals);
    return {
      ...{ id, type, index, name, cards, kind: holding.kind, address: holding.address, ticker: currency.ticker },
      balance: amount(balanceOf(world, account)),
      limits: [limits.onetime, limits.daily, limits.monthly].map(amount),
    };
  }),
});

function accountOf(user: User, call: Call<null>): Account {
  const { id } = readBody(z.object({ id: z.string() }), call);
  // The search covers the caller's own accounts, so another user's id gets the same 404 as one
  // that does not exist.
  const account = user.accounts.find((one) => one.id === id);
  if (!account) throw new Refusal(404, 'There is no such account');
  return account;
}

/**
 * Turns whole units into the smallest ones by the account's own decimals: "2.5" at 9 decimals is
 * 2_500_000_000n.
 */
const unitsOf = ({ currency }: Account, amount: string) =>
  readPart('amount', () => parseUnits(amount, currency.decimals));

/** What the wallet is asked to send: a message of TON Connect, or a Solana message. */
function topUp(world: World, user: User, { holding }: Account, amount: bigint) {
  const { address, network } = holding;
  // Value and fees are the same coin here, so they add up: a top-up of 2 carries 2_050_000_000
  // nanotons, while the body still names 2_000_000_000.
  if (holding.kind === 'coin') return { address, amount: amount + FEES, payload: topUpBody(amount).toBase64() };
  if (holding.kind === 'jetton') {
    // A jetton transfer is addressed to the sender's own jetton wallet, found from master and
    // owner. The jetton amount stands in the body; the attached 100_000_000 nanotons are for fees.
    const wallet = walletOf(world.ton[network], holding.master, user.address)!;
    const { body } = jettonTransfer({ wallet, from: user.address, to: holding.at, amount });
    return { address: addressText({ address: wallet, network }), amount: 2n * FEES, payload: body.toBase64() };
  }
  const [from, to, mint] = [holding.owner, address, holding.mint] as [SolanaAddress, SolanaAddress, SolanaAddress];
  const { blockhash } = solanaChain(world, network);
  // The transaction is tied to a recent blockhash, so it is built afresh for each request. Only
  // its message bytes go out, for the wallet to sign.
  const { messageBytes } = unsignedTransaction(from, blockhash, [transferTo(from, to, mint, amount)]);
  return { solana: toBase64(Uint8Array.from(messageBytes)) };
}

const text = z.object({ text: z.string() });

/**
 * Lets the steps run only in order: no-ref, need-phone, need-kyc, need-email, ok. A step asked for
 * twice finds the state already moved and gets a 409.
 */
function moveOn(user: User, from: User['state'], to: User['state']): void {
  if (user.state !== from) throw new Refusal(409, 'That step is not due');
  user.state = to;
  tell(user, 'state_change');
}

/** What the pages' buttons ask of their server. */
const actions: Record<string, (user: User, call: Call<null>) => unknown> = {
  look() {},
  referral: (user) => moveOn(user, 'no-ref', 'need-phone'),
  phone(user, call) {
    user.profile.phone = readBody(text, call).text;
    moveOn(user, 'need-phone', 'need-kyc');
  },
  identity(user) {
    user.kyc = 'GREEN';
    moveOn(user, 'need-kyc', 'need-email');
  },
  email(user, call) {
    user.profile.email = readBody(text, call).text;
    moveOn(user, 'need-email', 'ok');
  },
  account: (user, call) => openAccount(call.world, user, { ticker: readBody(text, call).text }).id,
  card(user, call) {
    const card = newCard(call.world);
    accountOf(user, call).cards.push(card);
    tell(user, 'accounts_changed');
    return card.id;
  },
  topUp(user, call) {
    const account = accountOf(user, call);
    return topUp(call.world, user, account, unitsOf(account, readBody(text, call).text));
  },
  limits(user, call) {
    const account = accountOf(user, call);
    // The same whole amounts serve every currency: at 6 decimals the daily limit becomes
    // 50_000_000 units.
    const limits = { onetime: unitsOf(account, '10'), daily: unitsOf(account, '50'), monthly: unitsOf(account, '200') };
    return { address: account.holding.address, amount: FEES, payload: limitsBody(limits).toBase64() };
  },
  payment: (user, { world }) =>
    raisePayment(world, user, { amount: '12.50', currency: 'EUR', merchant: 'Corner Bakery' }).id,
};

const whileUp = (answer: (call: Call<null>) => unknown) => (call: Call<null>) => {
  // The flag is read at each request, so the site can go down and come back while the server runs.
  if (cardService(call.world).site.down) throw new Refusal(503, 'The site is down');
  return answer(call);
};

/** The card service's web app. Every path gets the same document, whose script draws the page of that path. */
export const cardSite = service({
  name: 'cardSite',
  host: ['card', 'cardStage'],
  state: () => null,
  routes: {
    'GET /jsons/tonconnect-manifest.json': whileUp(({ host }) => {
      const url = siteOrigin(networkOfHost(host));
      return { url, name: 'Nuvela', iconUrl: `${url}/icon.svg` };
    }),
    'GET /icon.svg': whileUp(() => new Reply(200, icon, { 'Content-Type': 'image/svg+xml' })),
    'POST /actions/:name': whileUp((call) => {
      const name = call.parameters.name!;
      // A plain object inherits names such as "toString"; only its own keys count as actions.
      if (!Object.hasOwn(actions, name)) throw new Refusal(404, `There is no action "${name}"`);
      const user = callerOf(call);
      const result = actions[name]!(user, call);
      // The view is built after the action has run, so the pages get the new state without asking
      // again.
      return { result, user: viewOf(call.world, user) };
    }),
    'GET /:path*': whileUp(({ world }) => {
      const { neverReady } = cardService(world).site;
      const given = { neverReady, allowedSite: appOrigin('allowedPage'), foreignSite: appOrigin('foreignPage') };
      // The constant and the script share one module, which is how the script can read `given`.
      const body = `<main></main><script type="module">const given = ${scriptValue(given)};\n${script}</script>`;
      return htmlPage({ title: 'Nuvela', style, body });
    }),
  },
});
