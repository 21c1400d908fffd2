/*
 * Runs one localnet for all the tests and talks to its two chat hosts over WebSocket, checking who
 * is let in and whose sessions can be reached. Tokens come from the localnet's own control, so a
 * test chooses which holder's token goes with which wallet address. A socket ends with the test
 * that opened it, the localnet after the last test.
 */
import { io } from 'socket.io-client';
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest';
import { sampleWallets } from '../people';
import { type Localnet, startLocalnet } from '../start';

const mine = sampleWallets.v5R1.wallet.address.toString();
/**
 * The same account in its testnet spelling. The server compares addresses as text, so this one and
 * `mine` don't stand in for each other.
 */
const mineOnTestnet = sampleWallets.v5R1.wallet.address.toString({ testOnly: true });
const other = sampleWallets.v4R2.wallet.address.toString();

let localnet: Localnet;
beforeAll(async () => {
  localnet = await startLocalnet({ port: 0, seeded: false, pace: 0 });
});
afterAll(() => localnet.close());

/**
 * `handshake` resolves with 'out' instead of rejecting, so a refusal is a plain value to compare.
 * `ask` removes the listener of the question before it, so a socket can wait for one answer at a
 * time.
 */
function connect(host: 'chat' | 'chatStage', auth: { walletAddress: string; token?: string }) {
  const socket = io(localnet.urls[host], { auth, transports: ['websocket'], forceNew: true });
  onTestFinished(() => void socket.disconnect());
  return {
    handshake: new Promise((done) => socket.on('connect', () => done('in')).on('connect_error', () => done('out'))),
    /** Gives the first event that comes back. */
    ask: (name: string, event: object) =>
      new Promise<Record<string, unknown>>((done) =>
        socket
          .offAny()
          .onAny((_name, answer) => done(answer))
          .emit(name, event),
      ),
  };
}

const tokenOf = async (address: string) => (await localnet.control.cardToken({ address })).token;

test.each([
  ['its own token', 'chat', mine, mine, 'in'],
  ['its own token on testnet', 'chatStage', mineOnTestnet, mineOnTestnet, 'in'],
  ['no token', 'chat', mine, undefined, 'out'],
  ["another wallet's token", 'chat', mine, other, 'out'],
  ["the other network's token", 'chatStage', mine, mine, 'out'],
] as const)('the handshake of a wallet with %s', async (_case, host, walletAddress, holder, outcome) => {
  const token = holder && (await tokenOf(holder));
  expect(await connect(host, { walletAddress, token }).handshake).toBe(outcome);
});

test("nobody opens a session as another user, or gets into another's", async () => {
  const { token, userId } = await localnet.control.cardToken({ address: mine });
  const owner = connect('chat', { walletAddress: mine, token });
  const stranger = connect('chat', { walletAddress: other, token: await tokenOf(other) });
  const language = 'en';
  const { sessionId } = await owner.ask('new_session', { userId, language });

  expect(await stranger.ask('new_session', { userId, language })).toMatchObject({ error: 'INVALID_USER_ID' });
  const messages = [{ text: 'Hi', isBot: false, timestamp: '' }];
  // The payload satisfies the schemas of all three events. They are checked before the session is
  // looked up, so a missing field would give INVALID_REQUEST and prove nothing about ownership.
  for (const name of ['join_session', 'send_message', 'history']) {
    const answer = await stranger.ask(name, { sessionId, language, message: 'Hi', messages });
    expect(answer, name).toMatchObject({ error: 'SESSION_NOT_FOUND' });
  }
  // One letter more than a question may have.
  const tooLong = { sessionId, message: 'a'.repeat(1001) };
  expect(await owner.ask('send_message', tooLong)).toMatchObject({ error: 'INVALID_REQUEST' });
  // The empty history shows that the stranger's `history` event changed nothing, and no request is
  // pending because the long message was turned down before its handler ran.
  expect(await owner.ask('join_session', { sessionId, language })).toEqual({
    sessionId,
    hasPendingRequest: false,
    serverHistory: [],
  });
});
