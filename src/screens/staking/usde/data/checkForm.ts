import { t } from '@/i18n/t';
import type { LiquidUSDeStakingTransferParams } from '@/navigation/params/staking';
import { heldAmount, type JettonFull } from '@/sync/jettons/hintsFull';
import type { EthenaConfig } from '@/sync/prices/usde';
import { timesRate, USDE_DECIMALS } from '@/sync/staking/rates';
import { type Address, parseAddress } from '@/ton/address';
import {
  createDepositLiquidUSDeStakingPayload,
  createUnstakeLiquidUSDeStakingPayload,
  USDE_MESSAGE_VALUE,
} from '@/ton/contracts/usdeStaking';
import { validAmount } from '../../form/data/amounts';
import { invalidAmount, type Verdict, zeroCoins } from '../../form/data/verdict';

/** What the form of USDe knows. */
export interface USDeForm extends Pick<LiquidUSDeStakingTransferParams, 'action'> {
  owner: Address;
  isTestnet: boolean;
  ethena: EthenaConfig;
  /** The token that is given. Undefined until the owner's tokens have been read; null if it isn't among them. */
  source: JettonFull | null | undefined;
}

export const decimalsOf = ({ source }: USDeForm): number => source?.jetton.decimals ?? USDE_DECIMALS;

/** In the given token's smallest units. Undefined until it has been read. */
export const availableFor = ({ source }: USDeForm): bigint | undefined =>
  source === null ? 0n : source && heldAmount(source.balance);

/** What the first field's text comes to in USDe, in billionths. */
export function dollarsOf(form: USDeForm, text: string, rate: number | undefined): bigint | undefined {
  const amount = validAmount(text);
  if (!amount || form.action !== 'unstake') return amount;
  return rate === undefined ? undefined : timesRate(amount, rate);
}

/** Stands under the first field while the user types. */
export function fieldErrorOf(form: USDeForm, text: string): string | undefined {
  if (text === '') return undefined;
  const amount = validAmount(text, decimalsOf(form));
  const available = availableFor(form);
  if (amount === 0n) return t('transfer.error.zeroCoins');
  if (amount === undefined || available === undefined || amount <= available) return undefined;
  return t('transfer.error.notEnoughJettons', { symbol: form.action === 'deposit' ? 'USDe' : 'tsUSDe' });
}

/** `text` is what the first field holds: the other one only shows what comes of it. */
export function checkUSDeForm(form: USDeForm, text: string): Verdict {
  const { action, owner, ethena, source, isTestnet } = form;
  const amount = validAmount(text, decimalsOf(form));
  if (amount === 0n) return zeroCoins();
  if (!amount || amount < 0n) return invalidAmount();
  const target = parseAddress(source?.walletAddress.address ?? '')?.toString({ testOnly: isTestnet });
  if (!target) return { alert: t('transfer.error.invalidAddress') };
  const { minter, tsMinter, vault } = ethena;
  const [tokenMaster, body] =
    action === 'deposit'
      ? [minter, createDepositLiquidUSDeStakingPayload({ owner, amount, vaultAddress: vault })]
      : [tsMinter, createUnstakeLiquidUSDeStakingPayload({ owner, amount, minterAddress: tsMinter })];
  return { message: { target, value: USDE_MESSAGE_VALUE, body, tokenMaster } };
}
