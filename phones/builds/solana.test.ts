/*
 * Runs each platform's bundle against a local Solana chain and has the bundle's own functions pay
 * on it. First the app builds, signs and sends a USDC order; then it reads a transaction made by
 * the test, signs it and sends it. The app's requests are led to the local chain, and the results
 * are read from the chain's state, not from the app.
 */
import { getBase64EncodedWireTransaction } from '@solana/kit';
import { expect, onTestFinished, test } from 'vitest';
import type * as Open from '@/screens/transfer/solana/data/openSolanaTransfers';
import type * as Reading from '@/screens/transfer/solana/data/paramsToTransfer';
import type * as Signing from '@/screens/transfer/solana/data/signAndSend';
import { minting, payerNamed, solTransfer, treasury, unsignedTransaction } from '../../localnet/solana/payers';
import { solanaChain } from '../../localnet/solana/SolanaChain';
import { mints, readTokenAccount, tokenAccountOf } from '../../localnet/solana/tokens';
import { startLocalnet } from '../../localnet/start';
import { release } from './release';
import { startBundle } from './startBundle';

const SOL = 1_000_000_000n;

test.each(['android', 'ios'] as const)(
  'the bundle for %s builds, reads and signs what a Solana chain takes',
  async (platform) => {
    // With port 0 the system picks a free port, so runs side by side don't collide.
    const localnet = await startLocalnet({ port: 0, pace: 0, seeded: false });
    onTestFinished(() => localnet.close());
    const chain = solanaChain(localnet.world);
    const [me, you] = [payerNamed('me'), payerNamed('you').address];
    // Gives the payer 2 SOL and 9 of the smallest units of USDC. The payments below take 1 SOL and
    // 5 units, and what is left of the SOL has to cover the fees.
    chain.act(treasury, solTransfer(treasury.address, me.address, 2n * SOL), ...minting(me.address, mints.usdc, 9n));

    const app = await startBundle(platform, {
      fetch(url, { method, headers, body }) {
        // Other servers never answer, as in native.js.
        if (!url.includes('/solana-rpc/')) return new Promise(() => {});
        // Each request moves the chain on, so an app that polls for its transaction sees progress.
        chain.passSlots(2);
        // The bundle knows only the made-up service address, which is swapped for the one that
        // really listens.
        return fetch(url.replace(release.SERVICE_URL, localnet.urls.service), { method, headers, body });
      },
    });
    await app.shows('Get a new wallet');
    const signing = app.exported<typeof Signing>('signAndSendSolanaOrder');
    const transfers = app.exported<typeof Open>('openSolanaTransfers').openSolanaTransfers;
    const signer = { keyPair: me.keys, network: { isTestnet: false }, transfers, agreedRent: SOL };

    const token = { mint: mints.usdc, symbol: 'USDC', decimals: 6 };
    // Amounts are in the smallest units: 5n with 6 decimals is 0.000005 USDC. The comment isn't
    // ASCII, so its encoding is tried too.
    const order = { target: you, amount: 5n, token, comment: 'Обед', reference: [payerNamed('bill').address] };
    const { signature } = await signing.signAndSendSolanaOrder({ type: 'solana', ...order }, signer);
    expect(readTokenAccount(chain.machine, tokenAccountOf(you, mints.usdc))?.amount).toBe(5n);
    // The comment has to be in the last step but one.
    expect(`${chain.landed.get(signature)?.steps.at(-2)?.data}`).toBe('Обед');

    const asked = unsignedTransaction(me.address, chain.blockhash, [solTransfer(me.address, you, SOL)], 0);
    const request = await app.exported<typeof Reading>('paramsToTransfer').paramsToTransfer({
      type: 'versioned-transaction',
      transaction: getBase64EncodedWireTransaction(asked),
      callback() {},
    });
    expect(request).toMatchObject({ instructions: [{ name: 'systemTransfer', args: { amount: `${SOL}` } }] });
    await signing.signAndSendSolanaTransaction(request as Reading.InstructionsTransfer, signer);
    // Exactly 1 SOL, so the USDC order before it must have left none at this address.
    expect(chain.balance(you)).toBe(SOL);
  },
);
