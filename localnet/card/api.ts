/*
 * The HTTP and socket API of the card service. Handlers mostly find the user by token, check the
 * body against a schema, and answer with `ok` and the data, or with `ok: false` and an error name.
 * The host that was called decides the network, so a token is looked up among that network's
 * users. Balance news takes another path: each TON block that holds transactions leads to
 * `announceBalance` for the accounts on its network.
 */
import type { WebSocket } from 'ws';
import { z } from 'zod';
import { keep, readAddress, readBody } from '../requests';
import { type Call, Refusal, service } from '../service';
import { announceBalance } from './accounts';
import { prepaidRecord, privateRecord, publicRecord, stateRecord } from './answers';
import { answerPayment, paymentRecord } from './payments';
import { signIn } from './signIn';
import { type CardService, callerOf, cardState, findUser, networkOfHost, type User, userOfToken } from './users';

type CardCall = Call<CardService>;

const wallet = z.object({ network: z.string(), address: z.string() });
/**
 * Accepts a list of wallets or a single wallet written straight into the body; `publicAccounts`
 * turns the second form into a list of one.
 */
const publicQuestion = z
  .object({ walletKind: z.literal('quillon') })
  .and(z.union([z.object({ wallets: z.array(wallet) }), wallet]));

const ofCard = z.object({ cardId: z.string() });
const eventsQuestion = ofCard.extend({
  cursor: z.string().optional(),
  limit: z.int().min(1).default(40),
  order: z.enum(['asc', 'desc']).default('desc'),
});
const answer = z.object({ data: z.object({ id: z.string(), status: z.enum(['CONFIRMED', 'REJECTED']) }) });
const googleRequest = ofCard.extend({ deviceId: z.string(), walletAccountId: z.string() });
const appleRequest = ofCard.extend({
  nonce: z.string(),
  nonceSignature: z.string(),
  certificates: z.array(z.string()),
});

/**
 * For refusals that belong to the answer's body. A thrown `Refusal` carries an HTTP status
 * instead.
 */
const refused = (error: string) => ({ ok: false, error });

const cardsOf = ({ accounts, prepaidCards }: User) => [...accounts.flatMap(({ cards }) => cards), ...prepaidCards];
const holderOf = ({ profile }: User) => `${profile.firstName} ${profile.lastName}`;
/**
 * Plain base64 of readable text, with no encryption, even where a field's name speaks of encrypted
 * data.
 */
const sealed = (text: string) => Buffer.from(text).toString('base64');

/** The accounts of a TON address. Those on Solana come only to one who names their Solana address too. */
function publicAccounts(call: CardCall) {
  const { world } = call;
  const network = networkOfHost(call.host);
  const question = readBody(publicQuestion, call);
  const wallets = 'wallets' in question ? question.wallets : [question];
  const ton = wallets.find((one) => one.network === `ton-${network}`);
  if (!ton) throw new Refusal(400, `It names no wallet on ${network}`);
  const asker = findUser(world, { network, address: readAddress(ton.address).address });
  const solanaAddress = wallets.find((one) => one.network === 'solana')?.address;
  // An address that no user has gives an empty list rather than an error. A Solana account stays
  // only if its owner is the very address sent, so without one it is left out.
  const accounts = (asker?.accounts ?? [])
    .filter(({ holding }) => holding.kind !== 'solana' || holding.owner === solanaAddress)
    .map((account) => publicRecord(world, asker!, account));
  return { ok: true, accounts };
}

function cardEvents(call: CardCall) {
  const user = callerOf(call);
  const { cardId, cursor, limit, order } = readBody(eventsQuestion, call);
  if (!cardsOf(user).some(({ id }) => id === cardId)) return refused('card_not_found');
  // The filter makes a new array, so reversing it for ascending order leaves the user's own events
  // as they were. They are stored newest first, which is why only "asc" needs turning.
  const all = user.events.filter((event) => event.cardId === cardId);
  if (order === 'asc') all.reverse();
  // Starts just after the cursor's event. With no cursor, or one that is not found, the index is
  // -1 and the page starts at 0. With 44 events and a limit of 40, the first page ends with a
  // cursor and the second starts at 40, holds 4 and has none.
  const start = all.findIndex(({ id }) => id === cursor) + 1;
  const events = all.slice(start, start + limit);
  const more = start + limit < all.length;
  return { ok: true, data: { events, more, cursor: more ? events.at(-1)!.id : undefined } };
}

/** What a phone's wallet wants of the issuer. The control `received` has each request, under "cardProvisioning". */
const provisioning =
  (schema: z.ZodType<{ cardId: string }>, give: (card: { id: string; schema: string }, user: User) => object) =>
  (call: CardCall) => {
    const user = callerOf(call);
    const request = readBody(schema, call);
    const card = cardsOf(user).find(({ id }) => id === request.cardId);
    if (!card) return refused('card_not_found');
    // Kept only after the token, the body and the card have passed, so a request for another
    // user's card leaves no record.
    keep(call.world, 'cardProvisioning', request);
    return { ok: true, ...give(card, user) };
  };

function updates(socket: WebSocket, { world, host }: CardCall) {
  // Only the first message is heard, so a socket has one chance to name its token. Broken JSON,
  // another type or a token that is refused all leave `user` unset and get the same error; the
  // socket is not closed here.
  socket.once('message', (text) => {
    let user: User | undefined;
    try {
      const { type, token } = JSON.parse(String(text));
      if (type === 'connect') user = userOfToken(world, networkOfHost(host), token);
    } catch {}
    socket.send(JSON.stringify(user ? { type: 'connected' } : { type: 'error', message: 'invalid_token' }));
    // Joined after the reply, so "connected" reaches the client before any news.
    user?.sockets.add(socket);
    socket.on('close', () => user?.sockets.delete(socket));
  });
}

/** The card service's API: one for each network, each with users and tokens of its own. */
export const cardApi = service({
  ...cardState,
  host: ['cardApi', 'cardApiStage'],
  routes: {
    'POST /v2/user/wallet/connect': signIn,
    'POST /account/state': (call) => ({ ok: true, state: stateRecord(callerOf(call)) }),
    'POST /v2/profile/get': (call) => {
      const { userId, profile } = callerOf(call);
      return { ok: true, data: { userId, ...profile } };
    },
    'POST /v2/account/list': (call) => {
      const user = callerOf(call);
      // Other calls work during enrolment, but the private list waits until the user's state is
      // "ok".
      if (user.state !== 'ok') return refused('not_enrolled');
      const list = user.accounts.map((account) => privateRecord(call.world, user, account));
      return { ok: true, list, prepaidCards: user.prepaidCards.map(prepaidRecord) };
    },
    'POST /v2/public/accounts': publicAccounts,
    'POST /v2/card/events': cardEvents,
    'POST /v2/promo/iban': (call) => ({ ok: true, enabled: callerOf(call).hasIbanOffer }),
    'POST /v2/user/otp/requests': (call) => ({ ok: true, data: paymentRecord(call.world, callerOf(call)) }),
    'POST /v2/user/otp/requests/confirm': (call) => {
      const user = callerOf(call);
      const { data } = readBody(answer, call);
      const error = answerPayment(call.world, user, data);
      // Logged whether it was accepted or not; an error is added only when there is one.
      call.state.log.answers.push({ ...data, ...(error && { error }) });
      return error ? refused(error) : { ok: true };
    },
    'POST /v2/card/provisioning/list': (call) => {
      // Lists prepaid cards along with those on accounts, as `cardsOf` joins both.
      const user = callerOf(call);
      const cardholderName = holderOf(user);
      const cards = cardsOf(user).map(({ id, lastFourDigits }) => ({
        id,
        lastFourDigits,
        title: 'Nuvela card',
        cardholderName,
      }));
      return { ok: true, cards };
    },
    'POST /v2/card/provisioning/google': provisioning(googleRequest, ({ id, schema }, user) => ({
      network: schema === 'mc' ? 'MASTERCARD' : 'VISA',
      opaquePaymentCard: sealed(id),
      userAddress: {
        name: holderOf(user),
        addressOne: '1 Harbour Lane',
        addressTwo: '',
        locality: 'Sampleton',
        administrativeArea: 'Coast',
        countryCode: 'NL',
        postalCode: '1011',
        phoneNumber: user.profile.phone,
      },
    })),
    'POST /v2/card/provisioning/apple': provisioning(appleRequest, ({ id }) => ({
      encryptedPassData: sealed(id),
      activationData: sealed(`activate ${id}`),
      ephemeralPublicKey: sealed(`key of ${id}`),
    })),
  },
  sockets: { '/v2/updates': updates },
  onBlock({ network, transactions }, { users }, world) {
    // An empty block can change no balance, so it spares reading the balance of each account.
    if (transactions.length === 0) return;
    for (const user of users) {
      for (const account of user.accounts) {
        // Solana accounts have a listener of their own from `openAccount`, and TON accounts on the
        // other network wait for its blocks.
        if (account.holding.kind !== 'solana' && account.holding.network === network)
          announceBalance(world, user, account);
      }
    }
  },
});
