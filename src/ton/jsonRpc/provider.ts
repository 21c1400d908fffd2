/*
 * Gives a contract wrapper its access to the chain by translating each provider call into calls of
 * the client. Address and initial state are fixed when the provider is made, while everything
 * about the account is asked for anew. Both ways of sending first find out whether the contract is
 * deployed, and attach the initial state only if it isn't.
 */
import type { Address } from '../address';
import { fromBase64, toBase64 } from '../bytes';
import { beginCell } from '../cell/Builder';
import { openContract } from '../client/openContract';
import { internalArguments } from '../client/provider';
import type { Contract, ContractInit, ContractProvider, ContractState } from '../client/provider.types';
import { external, storeMessage } from '../tlb/message';
import type { TonClient } from './TonClient';

/** Binds one contract to the latest state of the chain. */
export function contractProvider(client: TonClient, address: Address, init: ContractInit | null): ContractProvider {
  /** The initial state, if a message has to bring it along. */
  const missingInit = async () => (init && !(await client.isContractDeployed(address)) ? init : null);

  return {
    async getState(): Promise<ContractState> {
      const { balance, extra_currencies, lastTransaction, state, code, data } = await client.getContractState(address);
      // Without extra currencies, or with an empty list, the field is null and not an empty
      // object. An amount of 5 under id 100 becomes { 100: 5n }.
      return {
        balance,
        extracurrency: extra_currencies?.length
          ? Object.fromEntries(extra_currencies.map(({ id, amount }) => [id, BigInt(amount)]))
          : null,
        last: lastTransaction && { lt: BigInt(lastTransaction.lt), hash: fromBase64(lastTransaction.hash) },
        state:
          state === 'active'
            ? { type: 'active', code, data }
            : state === 'frozen'
              ? { type: 'frozen', stateHash: new Uint8Array() }
              : { type: 'uninit' },
      };
    },

    async get(name, args) {
      if (typeof name !== 'string') {
        throw new Error('Method name must be a string for TonClient provider');
      }
      // Rejects on any exit code but 0, so a stack that is returned comes from a successful run.
      const { stack } = await client.runMethod(address, name, args);
      return { stack };
    },

    async external(body) {
      const message = external({ to: address, init: await missingInit(), body });
      await client.sendFile(beginCell().storeWritable(storeMessage(message)).endCell().toBoc());
    },

    async internal(via, args) {
      await via.send(internalArguments(address, await missingInit(), args));
    },

    open<T extends Contract>(contract: T) {
      // The opened contract gets a provider of its own, on the same client.
      return openContract(contract, (to, toInit) => contractProvider(client, to, toInit));
    },

    getTransactions(of, lt, hash, limit) {
      // Inclusive, so the list begins with the transaction at lt itself.
      return client.getTransactions(of, {
        limit: limit ?? 100,
        lt: lt.toString(),
        hash: toBase64(hash),
        inclusive: true,
      });
    },
  };
}
