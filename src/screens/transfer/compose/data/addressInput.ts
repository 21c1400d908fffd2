import type { AddressSearchItem } from '@/navigation/params/settings';
import type { Blockchain } from '@/navigation/params/transfer';
import { isSolanaAddress } from '@/solana/address';
import { friendlyText, parseAddress } from '@/ton/address';
import { ellipsiseAddress } from '@/ui/addresses/ellipsiseAddress';
import { zoneOf } from '../../data/domainNames';

/** What the recipient field holds. */
export interface AddressDomainInputState {
  /** The text as it was typed, or the name of a picked recipient. */
  input: string;
  /** The address that `input` stands for. Empty when there is none. */
  target: string;
  /** The name that `target` was resolved from. */
  domain?: string;
  /** The short form of a picked target. */
  suffix?: string;
  addressType?: Blockchain;
}

export type InputAction =
  | { type: 'input'; input: string }
  | { type: 'domain-target'; domain: string; target: string }
  | { type: 'input-target'; input: string; target: string; suffix: string; addressType: Blockchain }
  | { type: 'clear' };

function chainOf(text: string): Blockchain | undefined {
  if (parseAddress(text)) return 'ton';
  return isSolanaAddress(text) ? 'solana' : undefined;
}

function stateOf(input: string): AddressDomainInputState {
  const addressType = chainOf(input);
  return { input, target: addressType ? input : '', addressType };
}

export const initialAddressInput = (target: string, domain?: string): AddressDomainInputState => ({
  ...stateOf(target),
  domain,
});

/** A domain lasts only as long as the text that it was resolved from. */
export function addressInputReducer(state: AddressDomainInputState, action: InputAction): AddressDomainInputState {
  switch (action.type) {
    case 'input':
      return action.input === state.input ? state : stateOf(action.input);
    case 'domain-target':
      if (unresolvedName(state)?.toLowerCase() !== action.domain) return state;
      return { input: state.input, target: action.target, domain: action.domain, addressType: 'ton' };
    case 'input-target':
      return { input: action.input, target: action.target, suffix: action.suffix, addressType: action.addressType };
    case 'clear':
      return stateOf('');
  }
}

/** A pasted address loses all its blanks, a name those around it. Other text may still be growing at its end. */
export function cleanInput(text: string): string {
  const address = text.replace(/\s/g, '');
  if (chainOf(address)) return address;
  return zoneOf(text.trim()) ? text.trim() : text.trimStart();
}

/** A picked recipient has its target already, whatever it is called. */
export const unresolvedName = ({ input, target }: AddressDomainInputState): string | null =>
  target === '' && zoneOf(input) ? input : null;

export const shortTarget = (target: string): string => ellipsiseAddress(target, { start: 4, end: 4 });

export function pickAction(item: AddressSearchItem, testOnly: boolean) {
  const target = friendlyText({ ...item.addr, isBounceable: item.known || item.addr.isBounceable }, testOnly);
  const name = item.title.trim();
  const input = item.type === 'unknown' || name === '' ? target : name;
  return { type: 'input-target', input, target, suffix: shortTarget(target), addressType: 'ton' } as const;
}
