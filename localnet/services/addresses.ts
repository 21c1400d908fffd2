/*
 * Answers what is known of an address from three sources: a register of service accounts that
 * tests fill, the code and get methods of the contract that stands there, and the pre-v4 wallets
 * derived from a public key. The register is the only state here; the control writes it and the
 * check route reads it, both through the same key function. The other two routes compute their
 * answers from the world's chains and store nothing.
 */
import { z } from 'zod';
import { fromHex, toHex } from '@/ton/bytes';
import { versionsBeforeV4 } from '@/ton/wallets/classic';
import { type WalletCode, walletCode } from '@/ton/wallets/codes';
import { describeCardContract } from '../card/accounts';
import { addressText, isSolana, type Located, readAddress, readBody } from '../requests';
import { type Call, Refusal, service } from '../service';
import { readMaster, readWallet } from '../ton/jettons';
import { readName } from '../ton/names';
import type { World } from '../world';
import { accountFields, liteState } from './tonApi';

const party = z.object({
  address: z.string(),
  service: z.enum(['nuvela', 'changelly', 'postcash']).optional(),
  type: z.string().optional(),
  icon: z.string().optional(),
});
type Party = z.infer<typeof party>;

interface State {
  /** Accounts of known services, by raw address or by Solana address. */
  register: Map<string, Party>;
}

const versions = ['v1R1', 'v1R2', 'v1R3', 'v2R1', 'v2R2', 'v3R1', 'v3R2', 'v4R2', 'v5R1'] as const;
/**
 * Keyed by the hash as hex text, because a Map compares byte arrays by identity and would never
 * find an equal hash.
 */
const versionByCode = new Map<string, WalletCode>(versions.map((name) => [toHex(walletCode(name).hash()), name]));

/**
 * Different spellings of one TON address become one raw key, so an entry made with one form is
 * found with another. Solana text is its own key.
 */
const registerKey = (text: string) => (isSolana(text) ? text : readAddress(text).address.toRawString());

/** What kind of contract stands at an address. Null for an empty one, and for a contract that nobody knows. */
function describeContract(world: World, { address, network }: Located) {
  const chain = world.ton[network];
  const { code } = chain.account(address);
  if (!code) return null;
  // The first match wins. Comparing code hashes settles the wallets before any contract is read as
  // a jetton or an NFT.
  const card = describeCardContract(world, { address, network });
  if (card) return card;
  const version = versionByCode.get(toHex(code.hash()));
  if (version) return { name: `Wallet ${version.toUpperCase()}`, kind: 'wallet', version };
  const wallet = readWallet(chain, address);
  if (wallet) {
    const { symbol = '' } = readMaster(chain, wallet.master)?.content ?? {};
    return { name: `${symbol} wallet`, kind: 'jetton-wallet' };
  }
  const master = readMaster(chain, address);
  if (master) return { name: master.content.name ?? '', kind: 'jetton-master' };
  // TVM counts exit codes 0 and 1 as success. A contract without this get method ends with a
  // higher code and is reported as null.
  const isItem = chain.run(address, 'get_nft_data', []).exitCode <= 1;
  return isItem ? { name: readName(chain, address) ?? 'NFT', kind: 'nft-item' } : null;
}

/** What is known of addresses beyond their balance. */
export const addresses = service({
  name: 'addresses',
  host: 'service',
  state: (): State => ({ register: new Map() }),
  routes: {
    'POST /service-address/check': (call) => {
      const { address } = readBody(z.object({ address: z.string() }), call);
      const found = call.state.register.get(registerKey(address));
      // Spreading undefined adds nothing, so an unregistered address gives just `ok: true, found:
      // false`.
      return { ok: true, found: found !== undefined, ...found };
    },
    'GET /contract/info/:address': ({ world, parameters }) => describeContract(world, readAddress(parameters.address)),
    'GET /balances/old/:publicKey': ({ world, parameters }) => {
      if (!/^[\da-f]{64}$/i.test(parameters.publicKey!)) throw new Refusal(400, 'A public key has 64 hex digits');
      const publicKey = fromHex(parameters.publicKey!);
      // Accounts whose `last` is null are dropped. If none remain, the sum keeps its start value
      // and the answer is 0n with an empty list.
      const states = versionsBeforeV4
        .map((Wallet) => world.ton.mainnet.account(Wallet.create({ workchain: 0, publicKey }).address))
        .filter(({ last }) => last !== null);
      return {
        totalBalance: states.reduce((sum, { balance }) => sum + balance, 0n),
        accounts: states.map((state) => ({
          address: addressText({ address: state.address, network: 'mainnet' }),
          state: liteState(state),
          ...accountFields(state),
        })),
      };
    },
  },
  controls: {
    /** Enters an account of a known service into the register. */
    serviceAddress: (call: Call<State, Party>) => {
      const entry = readBody(party, call);
      call.state.register.set(registerKey(entry.address), entry);
      return {};
    },
  },
});
