/*
 * Runs `ChatSession` over real sockets against one local service that all the tests share. A test
 * first tells the service through `localnet.control` how to answer or fail, then acts on the chat,
 * and then compares the chat's state with the events the service has logged. Where the order of
 * events must be exact, `hear` hands them straight to the chat's listeners instead. After each
 * test the chats are detached, and storage, logs and service are put back, so no test builds on
 * another.
 */
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { clearAllErrorLogs, getErrorLogs } from '@/core/log';
import { storage } from '@/core/stores/storage';
import { sampleWallets } from '../../../../localnet/people';
import { type Localnet, startLocalnet } from '../../../../localnet/start';
import { type ChatOptions, ChatSession } from './ChatSession';
import { createAIChatSocket } from './createAIChatSocket';

const walletAddress = sampleWallets.v5R1.wallet.address.toString();

let localnet: Localnet;
let token: string;
let userId: string;
const opened: ChatSession[] = [];

beforeAll(async () => {
  // Port 0 lets the system choose a free one, so the address has to be read from `localnet.urls`
  // afterwards.
  localnet = await startLocalnet({ port: 0, seeded: false, pace: 0 });
  ({ token, userId } = await localnet.control.cardToken({ address: walletAddress }));
});
afterEach(async () => {
  // `splice(0)` empties the list while handing out its chats, so the next test doesn't detach them
  // again. This must come before the wait for zero connections below, which an attached chat would
  // keep from ending.
  for (const chat of opened.splice(0)) chat.attach(null);
  for (const key of storedKeys()) storage.delete(key);
  clearAllErrorLogs();
  // Takes back what a test may have set, such as a service that is down.
  await localnet.control.chatService({});
  await until(async () => (await localnet.control.chatLog()).connections.length === 0);
});
afterAll(() => localnet.close());

/**
 * Accepts a plain or an async check and any truthy result. After 20 seconds it throws, which fails
 * the test.
 */
const until = (holds: () => unknown) => vi.waitUntil(holds, { timeout: 20_000, interval: 10 });
const storedKeys = () => storage.keys().filter((key) => key.startsWith('ai_chat_'));
const texts = (chat: ChatSession) => chat.get().messages.map(({ text }) => text);

/** What the service has got since the last call, but for the mirrored lists. */
const heard = async () => (await localnet.control.chatLog()).events.filter(({ name }) => !/history|connect/.test(name));
const heardNames = async () => (await heard()).map(({ name }) => name);

/**
 * Reconnects after about a millisecond, so that tests with many drops don't sit through the usual
 * growing delays.
 */
function connection(given = token) {
  const socket = createAIChatSocket({ isTestnet: false, token: given, walletAddress }, localnet.urls.chat);
  socket.io.reconnectionDelay(1).reconnectionDelayMax(1);
  return socket;
}

async function open(options?: Partial<ChatOptions>) {
  const chat = new ChatSession({ userId, language: 'de', persistHistory: false, ...options });
  const socket = connection();
  // Noted before the wait, so that a chat which never gets its session is still detached
  // afterwards.
  opened.push(chat);
  chat.attach(socket);
  await until(() => chat.get().isConnected && chat.get().sessionId);
  // Calls the listener that the chat put on this very socket, at once and without the network.
  // After another `attach` it would still speak to the old socket.
  return Object.assign(chat, { hear: (name: string, event: unknown) => socket.listeners(name)[0]!(event) });
}

async function ask(chat: ChatSession, question: string, answer: string) {
  // The answer is set before the question goes out, or the service could reply with an earlier
  // setting.
  await localnet.control.chatAnswer({ text: answer, whole: true });
  chat.sendMessage(question);
  await until(() => texts(chat).at(-1) === answer);
}

/** Asks, and waits until the answer stands still in its middle. */
async function askAndHold(chat: ChatSession) {
  await localnet.control.chatAnswer({ text: 'Up <loader/> and the rest', holdAfter: 2 });
  chat.sendMessage('Why?');
  await until(() => texts(chat).at(-1) === 'Up <loader/>');
}

async function inNewSession(chat: ChatSession, cause: () => unknown) {
  // The old id is read before the cause runs. The wait also asks for a truthy id, since having
  // none in between would already differ from the old one.
  const { sessionId } = chat.get();
  await cause();
  await until(() => chat.get().sessionId && chat.get().sessionId !== sessionId);
}

test('an answer streams in without its loaders and is mirrored, over polling too, and nothing is stored', async () => {
  await localnet.control.chatService({ noWebSocket: true });
  const chat = await open();
  await askAndHold(chat);
  // While an answer is streaming, a reply is turned down.
  expect(chat.sendReply('Too soon')).toBe(false);
  await localnet.control.chatRelease();
  await until(() => !chat.get().isStreaming);
  // Just the loader is cut out, so the spaces on both sides of it remain, two in a row.
  expect(texts(chat)).toEqual(['Why?', 'Up  and the rest']);

  const { sessionId, messages } = chat.get();
  await expect
    .poll(async () => (await localnet.control.chatLog()).events.at(-1)?.data)
    .toEqual({ sessionId, messages });
  expect(storedKeys()).toEqual([]);
});

test('a message is trimmed, and refused when it is empty, too long or without a connection', async () => {
  const chat = await open();
  const outcome = (text: string) => [chat.sendMessage(text), chat.get().error];
  // White space alone is refused silently: no error is set.
  expect(outcome(' \n')).toEqual([false, null]);
  // The length is taken before trimming: a space and 1000 letters make 1001. The next line shows
  // that exactly 1000 pass.
  expect(outcome(` ${'a'.repeat(1000)}`)).toEqual([false, 'Message too long. Maximum 1000 characters allowed.']);
  await ask(chat, 'a'.repeat(1000), 'One');
  await ask(chat, ' word ', 'Two');
  expect(chat.get().error).toBeNull();
  chat.disconnect();
  expect(outcome('More')).toEqual([false, 'Not connected to chat server']);
  // The first question, with its 1000 letters, is left out of the comparison. The refused texts
  // never became messages.
  expect(texts(chat).slice(1)).toEqual(['One', 'word', 'Two']);
});

/** Drops the connection while an answer runs, until the answer to the repeated question runs. */
async function dropAndAskAgain(chat: ChatSession) {
  // Set before the drop, because the chat repeats its question by itself as soon as it has a new
  // session.
  await localnet.control.chatAnswer({ text: 'Well', holdAfter: 1 });
  await inNewSession(chat, localnet.control.chatDrop);
  await until(() => chat.get().isStreaming);
}

test('after each drop an open question is asked again, once, and an answered one is not', async () => {
  const chat = await open();
  await askAndHold(chat);
  // Empties the log of the first question, so the list below starts with the first drop.
  await heard();
  await dropAndAskAgain(chat);
  await localnet.control.chatAnswer({ text: 'Because' });
  await inNewSession(chat, localnet.control.chatDrop);
  await until(() => texts(chat).at(-1) === 'Because' && !chat.get().isStreaming);
  // 'Up ' stays as the part that had arrived. The held 'Well' leaves no trace, as nothing but a
  // loader had come of it.
  expect(texts(chat)).toEqual(['Why?', 'Up ', 'Because']);
  expect(await heardNames()).toEqual(['new_session', 'send_message', 'new_session', 'send_message']);

  await ask(chat, 'Sure?', 'Yes');
  await heard();
  await inNewSession(chat, localnet.control.chatDrop);
  await ask(chat, 'Thanks', 'Welcome');
  // Exactly two events: the new session and the new question. 'Sure?' had its answer and isn't
  // sent again.
  expect(await heard()).toMatchObject([{ data: { userId, language: 'de' } }, { data: { message: 'Thanks' } }]);
});

test('a question at which the service hangs up is asked five times, and then no longer waited for', async () => {
  const chat = await open();
  await localnet.control.chatAnswer({ text: 'Well', holdAfter: 1 });
  chat.sendMessage('Why?');
  await until(() => chat.get().isStreaming);
  // The question sent above is the first time, and four rounds make it five.
  for (let asked = 1; asked < 5; asked++) await dropAndAskAgain(chat);
  expect(chat.get().hasGivenUp).toBe(false);
  await heard();
  // The first of these drops makes the chat give up, and the second shows that it stays so.
  // Neither leads to a `send_message`; the one expected below is 'Thanks'.
  for (let drops = 0; drops < 2; drops++) {
    await inNewSession(chat, localnet.control.chatDrop);
    expect(chat.get().hasGivenUp).toBe(true);
  }
  await ask(chat, 'Thanks', 'Welcome');
  expect(chat.get().hasGivenUp).toBe(false);
  expect(await heardNames()).toEqual(['new_session', 'new_session', 'send_message']);
});

test('a refused question waits for no answer, and no drop asks it again', async () => {
  const chat = await open();
  await localnet.control.chatAnswer({ text: "You have reached today's limit", refused: true });
  chat.sendMessage('Why?');
  await until(() => chat.get().hasGivenUp);
  expect(chat.get().error).toBe("You have reached today's limit");
  await heard();
  await inNewSession(chat, localnet.control.chatDrop);
  await ask(chat, 'And now?', 'Yes');
  expect(chat.get().hasGivenUp).toBe(false);
  // The first question was taken out of the log before the drop, so the one that is left is 'And
  // now?'.
  expect((await heardNames()).filter((name) => name === 'send_message')).toHaveLength(1);
});

test('an answer that comes to its end in spite of an error is not asked for again', async () => {
  const chat = await open();
  await askAndHold(chat);
  chat.hear('error', { error: 'BUSY' });
  // The end comes after the error, for the same message, and still closes the question.
  chat.hear('stream_end', { messageId: chat.get().messages.at(-1)!.id, fullText: 'Up  and the rest' });
  await heard();
  await inNewSession(chat, localnet.control.chatDrop);
  await ask(chat, 'Thanks', 'Welcome');
  expect(await heardNames()).toEqual(['new_session', 'send_message']);
});

test('two answers at once both lose their loaders in a drop, and one without a word yet outlives an error', async () => {
  const chat = await open();
  chat.hear('stream_start', { messageId: 'a' });
  // Comes between the start of 'a' and its first chunk: the answer has no text yet, but its later
  // chunks must still find it.
  chat.hear('error', { error: 'BUSY' });
  chat.hear('stream_chunk', { messageId: 'a', chunk: 'One <loader/>' });
  chat.hear('stream_start', { messageId: 'b' });
  chat.hear('stream_chunk', { messageId: 'b', chunk: 'Two <loader/>' });
  chat.hear('stream_start', { messageId: 'c' });
  chat.hear('stream_chunk', { messageId: 'c', chunk: '<loader/>' });
  expect(texts(chat)).toEqual(['One <loader/>', 'Two <loader/>', '<loader/>']);
  await inNewSession(chat, localnet.control.chatDrop);
  // 'c' was nothing but a loader, so the whole message goes, while the other two keep their words.
  expect(texts(chat)).toEqual(['One ', 'Two ']);
});

test.each([
  ['Look: <tx type="nuvela" id="ev', 'Look: '],
  ['Pick: <chips><chip title="A"/></chi', 'Pick: '],
  ['<chips><chip title="A"/></chips> <', '<chips><chip title="A"/></chips> '],
  ['I <3 it, 1 < 2', 'I <3 it, 1 < 2'],
])('of the answer %j a drop leaves %j', async (chunk, left) => {
  const chat = await open();
  chat.hear('stream_start', { messageId: 'a' });
  chat.hear('stream_chunk', { messageId: 'a', chunk });
  // Detaching cuts the answer at once, so the texts can be compared without a wait. An unfinished
  // tag is cut off from its opening bracket, an element that is complete stays, and a '<' before a
  // digit or a space is plain text.
  chat.attach(null);
  expect(texts(chat)).toEqual([left]);
});

test('a double tap asks once', async () => {
  const chat = await open();
  // The three calls follow each other without a wait, before an answer can start. The same text is
  // refused the second time, but a different one goes through.
  expect(chat.sendReply('Spending')).toBe(true);
  expect(chat.sendReply('Spending')).toBe(false);
  expect(chat.sendReply('Links')).toBe(true);
});

test('a session that the service forgot is replaced by one new one, which gets the question', async () => {
  const chat = await open();
  await localnet.control.chatForget();
  await heard();
  await ask(chat, 'Still there?', 'Yes');
  // The first sending meets the forgotten session, a new one is made, and the question goes out
  // again. In the chat it still stands once.
  expect(await heardNames()).toEqual(['send_message', 'new_session', 'send_message']);
  expect(texts(chat)).toEqual(['Still there?', 'Yes']);
});

test('clearing ends the running answer, and brings back a chat whose attempts are spent', async () => {
  const chat = await open();
  await askAndHold(chat);
  // `clearHistory` is passed on bare and called without its chat, so it has to work without a
  // `this` from the caller.
  await inNewSession(chat, chat.clearHistory);
  expect(chat.get()).toMatchObject({ messages: [], isStreaming: false });

  // Made here rather than in `open`, as the test needs the socket itself to learn when its
  // attempts are spent.
  const socket = connection();
  await inNewSession(chat, () => chat.attach(socket));
  await askAndHold(chat);
  // Listens before the service goes down, so the event can't be missed.
  const spent = new Promise<void>((done) => socket.io.once('reconnect_failed', done));
  await localnet.control.chatService({ down: true });
  await spent;
  expect(chat.get()).toMatchObject({ isConnected: false, isConnecting: false, isStreaming: false });
  await localnet.control.chatService({});
  await heard();
  await inNewSession(chat, chat.clearHistory);
  await ask(chat, 'Back?', 'Yes');
  // Clearing alone has to reconnect, as nothing attaches a new socket here. The question that was
  // open before isn't repeated.
  expect(await heardNames()).toEqual(['new_session', 'send_message']);
});

test('a refused token is an error, and the next token goes on with the conversation', async () => {
  const chat = await open();
  await ask(chat, 'Hi', 'Hello');
  chat.attach(connection('stale'));
  await until(() => chat.get().error);
  // Not connecting either: a refused token isn't tried over and over in the background.
  expect(chat.get()).toMatchObject({ isConnected: false, isConnecting: false });
  await inNewSession(chat, () => chat.attach(connection()));
  expect(chat.get().error).toBeNull();
  expect(texts(chat)).toEqual(['Hi', 'Hello']);
});

test('with persistence the next chat joins the session, and repeats the request that is pending', async () => {
  const first = await open({ persistHistory: true });
  await localnet.control.chatAnswer({ text: 'Never', holdAfter: 1 });
  first.sendMessage('Why?');
  // The service holds before any word of the answer, so the request is still pending when the chat
  // is detached.
  await until(() => texts(first).at(-1) === '<loader />');
  first.attach(null);
  const { sessionId } = first.get();
  await heard();

  // Has to be set before the second chat opens, which sends the pending question without being
  // told to.
  await localnet.control.chatAnswer({ text: 'Because', whole: true });
  const second = await open({ persistHistory: true });
  await until(() => texts(second).at(-1) === 'Because');
  expect(texts(second)).toEqual(['Why?', 'Because']);
  expect(second.get().hasPendingRequest).toBe(false);
  // The order matters: the session is joined first, and the question then goes out under that same
  // session id.
  expect(await heard()).toMatchObject([
    { name: 'join_session', data: { sessionId, language: 'de' } },
    { name: 'send_message', data: { sessionId, message: 'Why?', requestId: expect.any(String) } },
  ]);
  expect(storedKeys().sort()).toEqual([`ai_chat_history_${userId}`, `ai_chat_session_${userId}`]);

  // Spoils the stored messages but not the stored session, and the question still turns up in the
  // third chat.
  storage.set(`ai_chat_history_${userId}`, 'damaged');
  const third = await open({ persistHistory: true });
  await until(() => texts(third).includes('Why?'));
});

test('events of a wrong shape are logged and dropped, and an error of the service unlocks the chat', async () => {
  const chat = await open();
  await askAndHold(chat);
  const before = chat.get();
  const messageId = before.streamingMessageId;
  chat.hear('stream_chunk', { messageId, chunk: {} });
  chat.hear('stream_end', { messageId });
  chat.hear('receive_message', { text: 1, isBot: true, timestamp: '' });
  chat.hear('session_created', null);
  // `toBe` asks for the same object: a malformed event must not even replace the state with an
  // equal copy.
  expect(chat.get()).toBe(before);
  expect(getErrorLogs().filter(({ url }) => url === 'aiChat:event')).toHaveLength(4);

  // Well formed, but for a message that isn't there: the state stays equal, and the running answer
  // goes on.
  chat.hear('stream_end', { messageId: 'another', fullText: 'x' });
  expect(chat.get()).toEqual(before);
  // When an error brings both a code and a message, the message is the one shown.
  chat.hear('error', { error: 'BUSY', message: 'Try later' });
  expect(chat.get()).toMatchObject({ isStreaming: false, error: 'Try later' });
  expect(texts(chat)).toEqual(['Why?', 'Up ']);
});
