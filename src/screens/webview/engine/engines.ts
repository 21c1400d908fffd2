/*
 * Builds the two engines through which a web page asks the wallet to act: one answers "tx" and
 * "sign", the other "send". Each method names a codec for its arguments and one for its outcome;
 * the handler takes the parsed arguments, opens a native screen through the host's navigation and
 * hands it a callback. The page's answer waits until that callback is called. A refusal by the
 * user and a question that may not be asked both end as the same "rejected" outcome, while a wrong
 * network throws.
 */
import { z } from 'zod';
import { bignum, cell } from '@/core/service/typedValues';
import type { OrderApp, OrderMessage, TransferCallback } from '@/navigation/params/transfer';
import type { TypedNavigation } from '@/navigation/typedNavigation';
import { type FriendlyAddress, friendlyText, parseFriendlyAddress } from '@/ton/address';
import { concatBytes, utf8 } from '@/ton/bytes';
import type { Cell } from '@/ton/cell/Cell';
import { createQuestionLimit } from '../../tonconnect/page/questionLimit';
import { InjectEngine } from './InjectEngine';

/** What an engine has of the screen that shows its page. */
export interface EngineHost {
  app: OrderApp;
  isTestnet: boolean;
  navigation: Pick<TypedNavigation, 'navigateTransfer' | 'navigateSimpleTransfer' | 'navigateSign'>;
  /** False while another wallet is selected than the one that the page knows. */
  isWalletSelected(): boolean;
}

const network = z.enum(['testnet', 'mainnet']);
/** What a message's field for coins can hold. */
const coins = bignum.refine((amount) => amount >= 0n && amount < 1n << 120n);
/**
 * A missing field and an empty string both become null before the cell codec sees them, so
 * handlers get a cell or null and need not deal with undefined.
 */
const optionalCell = z
  .string()
  .optional()
  .transform((text) => text || null)
  .pipe(cell.nullable());

/**
 * The parser answers null for text it can't read. The second step turns that null into a failed
 * validation and narrows the type for the handlers.
 */
const friendlyAddress = z
  .string()
  .transform(parseFriendlyAddress)
  .pipe(z.custom<FriendlyAddress>((address) => address !== null));

export const transCodec = z.object({
  network,
  to: friendlyAddress,
  value: coins,
  stateInit: cell.nullish(),
  text: z.string().nullish(),
  payload: cell.nullish(),
});
const signCodec = z.object({ network, textCell: cell, payloadCell: cell });
/**
 * The address stays plain text here, unlike "to" above, and valid_until may be zero, negative or a
 * fraction; the "send" handler sorts those out.
 */
const sendCodec = z.object({
  valid_until: z.number(),
  messages: z.array(z.object({ address: z.string(), amount: coins, payload: optionalCell, stateInit: optionalCell })),
});

const outcomeCodec = z.object({ state: z.enum(['sent', 'rejected']), result: cell.nullable() });
type Outcome = z.output<typeof outcomeCodec>;
const rejected: Outcome = { state: 'rejected', result: null };

/** The methods of the page interface "quillon-x". */
export function createInjectEngine(host: EngineHost): InjectEngine {
  const { app, isTestnet, navigation } = host;
  // One limit per engine: "tx" and "sign" go through the same asking function, so they are counted
  // together.
  const askUser = createAsking(host);
  // Runs before the user is asked, so a mismatch opens no screen. With isTestnet true, "mainnet"
  // gives false !== true and throws; "testnet" gives true !== true and passes.
  const checkNetwork = (asked: z.output<typeof network>) => {
    if ((asked === 'testnet') !== isTestnet) throw new Error('Invalid network');
  };

  return new InjectEngine()
    .registerMethod('tx', transCodec, outcomeCodec, async (args) => {
      const { to, value: amount, stateInit = null, text = null, payload } = args;
      checkNetwork(args.network);
      // The flag comes after the spread, so it overrides whatever form the page wrote the address
      // in.
      const target = friendlyText({ ...to, isBounceable: true }, isTestnet);
      return askUser((callback) => {
        // A payload needs the full order screen. Without one the simple transfer screen is enough,
        // and the text goes there as the comment.
        if (payload)
          return confirm(host, [{ target, amount, amountAll: false, payload, stateInit }], { text, callback });
        const params = { target, amount, isBill: true, stateInit, comment: text, asset: null, app, callback, back: 1 };
        navigation.navigateSimpleTransfer(params, { push: true });
      });
    })
    .registerMethod('sign', signCodec, outcomeCodec, async ({ textCell, payloadCell, ...args }) => {
      checkNetwork(args.network);
      const text = parseString(textCell);
      return askUser((callback) => navigation.navigateSign({ textCell, payloadCell, text, callback, app }));
    });
}

/** The method of the page interface "quillon-bridge". */
export function createQuillonBridgeEngine(host: EngineHost): InjectEngine {
  const askUser = createAsking(host);
  return new InjectEngine('quillon-bridge').registerMethod('send', sendCodec, outcomeCodec, async (args) => {
    // An order without messages is refused at once, with no screen and without going through the
    // question limit.
    if (args.messages.length === 0) return rejected;
    const messages = args.messages.map(({ address: target, ...rest }) => ({ ...rest, target, amountAll: false }));
    // Zero or less means no deadline. A fraction is rounded up to a whole number: 1000.2 becomes
    // 1001.
    const validUntil = args.valid_until > 0 ? Math.ceil(args.valid_until) : undefined;
    return askUser((callback) => confirm(host, messages, { text: null, callback, validUntil }));
  });
}

/**
 * isWalletSelected is taken out of the host and called on its own, so it must not rely on "this".
 */
function createAsking({ isWalletSelected }: EngineHost) {
  const ask = createQuestionLimit()(
    async ({ mayAsk }, open: (callback: TransferCallback) => void): Promise<Outcome> => {
      // Checked when the question is about to open, not when the engine was made, so a change of
      // wallet in between ends in a refusal.
      if (!mayAsk()) return rejected;
      // The promise stays pending until the screen calls back. Only the first call settles it, and
      // a result that comes with a refusal is dropped.
      return new Promise((resolve) => open((ok, result) => resolve(ok ? { state: 'sent', result } : rejected)));
    },
  );
  return (open: (callback: TransferCallback) => void) => ask({ mayAsk: isWalletSelected }, open);
}

/**
 * validUntil is taken out of the parameters because it belongs to the order; text and callback go
 * to the screen itself.
 */
const confirm = (
  { app, navigation }: EngineHost,
  messages: OrderMessage[],
  { validUntil, ...params }: { text: string | null; callback: TransferCallback; validUntil?: number },
) => navigation.navigateTransfer({ ...params, order: { type: 'order', messages, app, validUntil }, back: 1 });

/** The whole bytes of a chain of cells, to its end: all of it is signed. A letter may lie across two. */
function parseString(textCell: Cell): string {
  const parts: Uint8Array[] = [];
  for (let cell: Cell | undefined = textCell; cell; cell = cell.refs[0]) {
    // A shift by 3 divides by 8 and drops the rest: 20 bits give 2 bytes and leave 4 bits unread.
    // A cell without data adds nothing, yet the walk goes on to its reference.
    parts.push(cell.beginParse().loadBytes(cell.bitLength >>> 3));
  }
  // Decoding waits until the parts are joined: with C3 at the end of one cell and A9 at the start
  // of the next, decoding each alone would lose the "é".
  return utf8.decode(concatBytes(...parts));
}
