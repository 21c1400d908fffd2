import { z } from 'zod';
import { addressText, readAddress, readBody } from '../requests';
import { type Call, service } from '../service';
import { amountText } from '../ton/controls';
import type { World } from '../world';
import { openAccount } from './accounts';
import { raisePayment } from './payments';
import { giveSample } from './sample';
import { type Account, cardService, issueToken, kycResults, tell, userAt, userStates } from './users';

const network = z.enum(['mainnet', 'testnet']).optional();
/** The network is what the address's own flag says, unless it is named. */
const ofUser = z.object({ address: z.string(), network });

const userOrder = ofUser.extend({
  /** Also brings the state "ok", and the offer of an IBAN. */
  sample: z.boolean().optional(),
  state: z.enum(userStates).optional(),
  /** Also brings the state "need-kyc". Null for a check that hasn't begun. */
  kyc: z.enum(kycResults).nullable().optional(),
  iban: z.boolean().optional(),
});

const card = z
  .object({
    lastFourDigits: z.string(),
    provider: z.string(),
    schema: z.enum(['visa', 'mc']),
    design: z.enum(['BLACK_WAVES', 'DOGS']),
  })
  .partial();

const accountOrder = ofUser.extend({
  ticker: z.string().transform((ticker) => (ticker === 'REZA' ? 'TON' : ticker)),
  contract: z.string().optional(),
  type: z.enum(['crypto', 'vesting']).optional(),
  name: z.string().optional(),
  /** So many, or these. */
  cards: z
    .union([
      z
        .int()
        .min(0)
        .transform((length) => Array.from({ length }, () => ({}))),
      z.array(card),
    ])
    .optional(),
  balance: amountText.transform(BigInt).optional(),
  /** Where the account stands, if not on the user's own network. */
  standsOn: network,
});

const paymentOrder = ofUser.extend({
  type: z.enum(['confirmation_request', 'otp_code', 'activation_code']).optional(),
  amount: z.string(),
  currency: z.string(),
  merchant: z.string().optional(),
  seconds: z.number().nullable().optional(),
});

const siteOrder = z.object({ down: z.boolean().default(false), neverReady: z.boolean().default(false) });

type Given<Schema extends z.ZodType> = Call<null, z.input<Schema>>;

const userOf = (world: World, { address, network }: z.output<typeof ofUser>) =>
  userAt(world, readAddress(address, network === 'testnet'), 'ok');

const summary = ({ id, holding, currency, cards }: Account) => ({
  id,
  address: holding.address,
  ticker: currency.ticker,
  cards,
});

/** The card service, as tests steer it. A user whom a control meets first is in the state "ok", unless it says otherwise. */
export const cardControls = service({
  name: 'cardControls',
  host: 'service',
  state: () => null,
  controls: {
    cardUser(call: Given<typeof userOrder>) {
      const { sample, state, kyc, iban, ...body } = readBody(userOrder, call);
      const user = userOf(call.world, body);
      if (sample && user.prepaidCards.length === 0) giveSample(call.world, user);
      if (kyc !== undefined) user.kyc = kyc;
      user.state = state ?? (kyc !== undefined ? 'need-kyc' : sample ? 'ok' : user.state);
      user.hasIbanOffer = iban ?? (sample || user.hasIbanOffer);
      tell(user, 'state_change');
      const { userId, accounts, prepaidCards, events } = user;
      return { userId, accounts: accounts.map(summary), prepaidCards, events };
    },
    cardAccount(call: Given<typeof accountOrder>) {
      const body = readBody(accountOrder, call);
      return summary(openAccount(call.world, userOf(call.world, body), { ...body, network: body.standsOn }));
    },
    /** The lists still have the user's accounts, as closed ones. */
    cardClose(call: Given<typeof ofUser>) {
      const user = userOf(call.world, readBody(ofUser, call));
      for (const account of user.accounts) account.isClosed = true;
      tell(user, 'accounts_changed');
      return {};
    },
    cardPayment(call: Given<typeof paymentOrder>) {
      const body = readBody(paymentOrder, call);
      return { id: raisePayment(call.world, userOf(call.world, body), body).id };
    },
    /** A token without a proof, for tests that are not about signing in. */
    cardToken(call: Given<typeof ofUser>) {
      const user = userOf(call.world, readBody(ofUser, call));
      return { token: issueToken(user), userId: user.userId };
    },
    cardRevoke(call: Given<typeof ofUser>) {
      const user = userOf(call.world, readBody(ofUser, call));
      user.tokens.clear();
      tell(user, 'error', { message: 'invalid_token' });
      user.sockets.clear();
      return {};
    },
    /** Cuts every socket that has signed in. */
    cardDisconnect({ world }: Call<null, object>) {
      for (const { sockets } of cardService(world).users) for (const socket of sockets) socket.terminate();
      return {};
    },
    /** What isn't named is in order again. */
    cardSite(call: Given<typeof siteOrder>) {
      cardService(call.world).site = readBody(siteOrder, call);
      return {};
    },
    /** The sign-ins and answers since the last call, and the address of each socket that is signed in now. */
    cardLog({ world }: Call<null, object>) {
      const { log, users } = cardService(world);
      const sockets = users.flatMap((user) => [...user.sockets].map(() => addressText(user)));
      return { signIns: log.signIns.splice(0), answers: log.answers.splice(0), sockets };
    },
  },
});
