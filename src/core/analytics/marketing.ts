import { marketing } from '@/platform/outside/marketing';

/** Operations of the marketing service. Screens report them on mainnet only. */
export const MaestraEvent = {
  SessionStart: 'SessionStart',
  WalletSeedImported: 'Authorization',
  ViewStakingPage: 'ViewStakingPage',
  ViewReceivePage: 'ViewReceivePage',
  ViewSwapPage: 'ViewSwapPage',
  ViewScanPage: 'ViewScanPage',
  ViewSendPage: 'ViewSendPage',
  ViewCardIssuePage: 'ViewCardIssuePage',
  SentCurrency: 'SentCurrency',
  SwappedCurrency: 'SwappedCurrency',
} as const;
export type MaestraEvent = (typeof MaestraEvent)[keyof typeof MaestraEvent];

interface Customer {
  /** Friendly address. */
  walletID: string;
  /** The user's id at the card service, when it is known. */
  quillonID?: string;
}

interface Order extends Customer {
  transactionID: string;
}

export const trackMaestraEvent = (
  name: MaestraEvent,
  { customFields, ...customer }: Customer & { customFields?: Record<string, string> },
): void => execute(name, { customer: { ids: idsOf(customer), customFields } });

/** `amount` in whole units, as decimal text. `transactionID` is the sent message's hash in hex, or Solana's signature. */
export function trackMaestraSent(sent: Order & { amount: string; currency: string }): void {
  const totalPrice = roundUp(sent.amount);
  execute(MaestraEvent.SentCurrency, {
    order: {
      totalPrice,
      ids: { CurrencySendingID: sent.transactionID },
      lines: [lineOf(sent, totalPrice, { orderlineCurrency: sent.currency })],
    },
    customer: { ids: idsOf(sent) },
  });
}

/** Amounts in whole units, as decimal text. `transactionID` is the exchange's order id. */
export function trackMaestraSwapped(
  swapped: Order & { amountFrom: string; amountTo: string; currencyFrom: string; currencyTo: string },
): void {
  const { currencyFrom, currencyTo } = swapped;
  const customFields = { exchangeSourceCurrency: currencyFrom, exchangeTargetCurrency: currencyTo };
  execute(MaestraEvent.SwappedCurrency, {
    order: {
      totalPrice: roundUp(swapped.amountFrom),
      ids: { ExchangeID: swapped.transactionID },
      lines: [lineOf(swapped, roundUp(swapped.amountTo), customFields)],
    },
    customer: { ids: idsOf(swapped) },
  });
}

const execute = (operationSystemName: MaestraEvent, operationBody: object): void =>
  marketing.executeAsyncOperation({ operationSystemName, operationBody });

const idsOf = ({ walletID, quillonID }: Customer) => ({ ...(quillonID && { quillonID }), cryptoAccountId: walletID });

const lineOf = ({ walletID }: Customer, basePricePerItem: string, customFields: Record<string, string>) => ({
  basePricePerItem,
  quantity: '1',
  customFields,
  product: { ids: { wallet: walletID } },
});

/** To whole hundredths, on the digits: as a floating-point number 1.1 would become 1.11. Text that is no number stays. */
function roundUp(amount: string): string {
  const [, whole = '', fraction = ''] = /^\s*(\d*)\.?(\d*)/.exec(amount) ?? [];
  if (!whole && !fraction) return amount;
  const hundredths = BigInt(whole + fraction.slice(0, 2).padEnd(2, '0')) + (/[1-9]/.test(fraction.slice(2)) ? 1n : 0n);
  const digits = `${hundredths}`.padStart(3, '0');
  return `${digits.slice(0, -2)}.${digits.slice(-2)}`;
}
