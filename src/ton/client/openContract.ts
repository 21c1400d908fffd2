import { Address } from '../address';
import { Cell } from '../cell/Cell';
import type { Contract, ContractInit, ContractProvider, OpenedContract } from './provider.types';

/**
 * Gives a contract its provider: on the returned handle, operations named "get…", "send…" and "is…" are called
 * without it. Every other member passes through.
 */
export function openContract<T extends Contract>(
  contract: T,
  provide: (address: Address, init: ContractInit | null) => ContractProvider,
): OpenedContract<T> {
  const init = contract.init ?? null;
  if (!Address.isAddress(contract.address)) {
    throw new Error('Invalid address');
  }
  if (init && !(init.code instanceof Cell && init.data instanceof Cell)) {
    throw new Error('Invalid init: code and data must be cells');
  }
  const provider = provide(contract.address, init);

  return new Proxy(contract, {
    get(target, name) {
      const member: unknown = Reflect.get(target, name);
      if (typeof member === 'function' && typeof name === 'string' && /^(get|send|is)/.test(name)) {
        return (...args: unknown[]) => member.call(target, provider, ...args);
      }
      return member;
    },
  }) as OpenedContract<T>;
}
