import { renderHook, waitFor } from '@testing-library/react';
import { expect, test } from 'vitest';
import { Address } from '@/ton/address';
import { queries } from '../cache/queries';
import { forgetAnswersNaming, queryClient } from '../cache/queryClient';

const address = (byte: number) => new Address(0, new Uint8Array(32).fill(byte));
const account = (address: string, network: string, ticker = 'TON', decimals = 9) => ({
  address,
  network,
  cryptoCurrency: { ticker, decimals },
});

test("the accounts of all the app's wallets are its own once their lists are known, and no longer than the wallet", async () => {
  queryClient.setQueryData(queries.nuvela('one').cards('private'), {
    accounts: [account(address(1).toString({ bounceable: false }), 'ton-mainnet'), { address: null }],
  });
  // The first screen that asks is loaded late.
  const { useOwnNuvelaAccounts } = await import('./ownNuvelaAccounts');
  const { result } = renderHook(useOwnNuvelaAccounts);
  const expectAccounts = (...accounts: object[]) => waitFor(() => expect([...result.current]).toEqual(accounts));
  const ofOne = [address(1).toString(), { symbol: 'REZA', decimals: 9 }];
  await expectAccounts(ofOne);
  queryClient.setQueryData(queries.nuvela('other').cards('public'), {
    accounts: [
      account(address(2).toString(), 'ton-mainnet', 'USDT', 6),
      account(address(3).toString(), 'ton-testnet'),
      account('SolanaAccount', 'solana', 'USDC', 6),
    ],
  });
  const ofOther = [
    [address(2).toString(), { symbol: 'USDT', decimals: 6 }],
    ['SolanaAccount', { symbol: 'USDC', decimals: 6 }],
  ];
  await expectAccounts(ofOne, ...ofOther);
  forgetAnswersNaming(['other']);
  await expectAccounts(ofOne);
});
