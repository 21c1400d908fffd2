import { z } from 'zod';
import { addressText, readAddress, readBody } from '../requests';
import { type Call, Refusal, service } from '../service';

const check = z.strictObject({
  wallet: z.string(),
  network: z.enum(['ton-mainnet', 'ton-testnet']),
  region: z.strictObject({ countryCode: z.string().nullish(), storeFrontCode: z.string().nullish() }),
  campaignId: z.string().optional(),
  campaignParams: z.record(z.string(), z.string()),
  dataDrivenBanners: z.literal(true),
});

/** The answer goes out as it is given, so that a test can give one that makes no sense. */
const invitation = z.object({ address: z.string().optional(), answer: z.unknown() });

/** By address, in the network's form. That of "" is for everybody else. */
type Answers = Map<string, unknown>;

/** Whom the card service invites, and with which banners. */
export const cardInvites = service({
  name: 'cardInvites',
  host: ['cardApi', 'cardApiStage'],
  state: (): Answers => new Map(),
  routes: {
    'POST /v2/invite/wallet/check/v2': (call) => {
      const { wallet, network } = readBody(check, call);
      const own = call.host === 'cardApi' ? 'mainnet' : 'testnet';
      if (network !== `ton-${own}` || wallet !== addressText({ ...readAddress(wallet), network: own })) {
        throw new Refusal(400, `This is the service of ${own}, and takes its bounceable addresses`);
      }
      return call.state.get(wallet) ?? call.state.get('') ?? { allowed: false };
    },
  },
  controls: {
    /** An address with the test flag is one of the test network. Without one, the answer is for whoever has none. */
    cardInvite: (call: Call<Answers, z.input<typeof invitation>>) => {
      const { address, answer } = readBody(invitation, call);
      call.state.set(address === undefined ? '' : addressText(readAddress(address)), answer);
      return {};
    },
  },
});
