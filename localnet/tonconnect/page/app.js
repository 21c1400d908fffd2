/**
 * Runs the sample page: its buttons send requests through `transport`, and what the wallet says
 * comes back through `hear`. Events change the connection that is shown, while answers are matched
 * by id with the requests in `asked` and then checked by the server under `/verify`. Sending does
 * not yield the result itself; its verdict appears once the answer is heard.
 */
const element = (id) => document.getElementById(id);
const say = (id, text) => {
  element(id).textContent = text;
};
const verify = async (what, body = {}) =>
  (await fetch(`/verify/${what}`, { method: 'POST', body: JSON.stringify(body) })).json();
const verdict = ({ ok, reason }, accepted) => (ok ? accepted : `Refused: ${reason}`);

/** Requests that wait for their answer, by id, and the last id. They outlive a reload, as the session does. */
const asked = JSON.parse(localStorage.getItem('asked')) ?? { lastId: -1, waiting: {} };
const keepAsked = () => localStorage.setItem('asked', JSON.stringify(asked));
let account = null;
let lastEventId;

/** All that the wallet said, for tests to read. */
window.heard = [];

function show(text) {
  const line = document.createElement('li');
  line.textContent = text;
  element('answers').append(line);
  return line;
}

function showLink(link) {
  say('link', link);
  element('open').href = `${given.wallet}/?link=${encodeURIComponent(link)}`;
  element('open').hidden = !link;
}

function showAccount(item, device) {
  account = item;
  const limit = device?.features.find(({ name }) => name === 'SendTransaction')?.maxMessages;
  say('status', item ? 'Connected' : 'Not connected');
  say('address', item?.address ?? '');
  say('limit', item ? `Up to ${limit} messages` : '');
  say('proof', '');
  showLink('');
}

function end() {
  transport.forget();
  lastEventId = undefined;
  showAccount(null);
}

async function hearEvent({ event, id, payload }, isRestored) {
  if (id !== undefined && event !== 'connect_error' && !isRestored) {
    // Drops an event that was heard before, since ids only grow within a connection. While
    // `lastEventId` is undefined the comparison is false, so the first event passes.
    if (id <= lastEventId) return;
    lastEventId = id;
  }
  if (event === 'connect') {
    const item = (name) => payload.items.find((one) => one.name === name);
    showAccount(item('ton_addr'), payload.device);
    // A restored connect only shows its account. Its proof was signed at the first connect, and
    // the server takes proofs for 15 minutes only.
    if (isRestored) return;
    say('proof', verdict(await verify('proof', { account, proof: item('ton_proof')?.proof }), 'Proof accepted'));
  } else if (event === 'connect_error') show(`connect: error ${payload.code} ${payload.message}`);
  else if (event === 'disconnect') {
    // The wallet tells every session, also the one that asked and still waits for its result.
    if (asked.waiting[id]?.method === 'disconnect') return;
    end();
    show('The wallet disconnected');
  } else show(`Unexpected: ${event}`);
}

async function hearAnswer({ id, result, error }) {
  // `hasOwn` keeps an id such as "toString" from finding an inherited member.
  const request = Object.hasOwn(asked.waiting, id) && asked.waiting[id];
  if (!request) return show(`Unexpected: an answer to ${id}`);
  // Removed before anything is awaited, so a second answer with this id is reported as unexpected.
  delete asked.waiting[id];
  keepAsked();
  if (element('follow').checked) {
    // Cleared before sending, so that the answer to this payment does not send yet another.
    element('follow').checked = false;
    send([payment(given.alice)]);
  }
  const { method, params } = request;
  if (error) return show(`${method}: error ${error.code} ${error.message}`);
  // The line is added before the check and filled in after it, so the list keeps the order in
  // which answers came.
  const line = show(`${method}: ...`);
  let outcome = 'done';
  if (method === 'sendTransaction') outcome = verdict(await verify('transaction', { result }), 'Found on the chain');
  if (method === 'signData') {
    outcome = verdict(await verify('data', { account, asked: JSON.parse(params[0]), result }), 'Signature accepted');
  }
  // `hearEvent` left the session alone while this request was waiting, so it ends here.
  if (method === 'disconnect') end();
  line.textContent = `${method}: ${outcome}`;
}

function hear(said, { isRestored = false } = {}) {
  if (!isRestored) window.heard.push(said);
  return said.event ? hearEvent(said, isRestored) : hearAnswer(said);
}

const transport = window.openTransport(hear, showLink);

async function ask(request, options) {
  // Ids are strings, and the first is "0" because `lastId` starts at -1. A raw request may bring
  // its own id, which then also replaces this one in what is sent.
  const id = String(request.id ?? ++asked.lastId);
  // Stored before sending, because the answer can arrive before `send` is done.
  asked.waiting[id] = request;
  keepAsked();
  await transport.send({ id, ...request }, options);
}

const payment = (address, amount = '1500000000', more = {}) => ({ address, amount, ...more });

function send(messages, { asLink = false } = {}) {
  const validUntil = Math.floor(Date.now() / 1000) + 300;
  const params = { valid_until: validUntil, network: account.network, from: account.address, messages, origin: 'shop' };
  // The link carries the same deadline as the request. With "Over the bridge" unchecked the
  // request travels in the link alone.
  const options = asLink && { link: { validUntil, to: account.address }, isPosted: element('overBridge').checked };
  return ask({ method: 'sendTransaction', params: [JSON.stringify(params)] }, options || undefined);
}

const sign = (payload) => {
  // The wallet has to return all these fields, `note` too, because the server compares the
  // returned payload with the request.
  const params = { ...payload, network: account.network, from: account.address, note: 'comes back unread' };
  return ask({ method: 'signData', params: [JSON.stringify(params)] });
};

const buttons = {
  connecting: {
    async Connect() {
      showAccount(null);
      lastEventId = undefined;
      // Asks for a new payload at each connect; the server accepts a proof only over one that it
      // gave out.
      const items = [{ name: 'ton_addr' }, { name: 'ton_proof', ...(await verify('payload')) }];
      const request = { manifestUrl: location.origin + element('manifest').value, items };
      await transport.connect(request, { ret: element('ret').value });
    },
    Disconnect: () => ask({ method: 'disconnect', params: [] }),
  },
  requests: {
    Send: () => send([payment(given.alice, '1500000000', { payload: given.comment })]),
    'Send three': () =>
      send([
        payment(given.alice, '100000000'),
        payment(given.boris, '200000000', { payload: given.comment }),
        payment(given.boris, '300000000', { extra_currency: { 100: '500000000' } }),
      ]),
    'Request link': () => send([payment(given.alice)], { asLink: true }),
    'Sign text': () => sign({ type: 'text', text: 'I agree to the terms of Sample app. Согласен ✓' }),
    'Sign binary': () => sign({ type: 'binary', bytes: 'AAECA/7/' }),
    'Sign cell': () => sign({ type: 'cell', schema: 'comment#00000000 text:Text = Comment;', cell: given.cell }),
  },
  rawButton: { 'Send raw': () => ask(JSON.parse(element('raw').value)) },
};

for (const [place, actions] of Object.entries(buttons)) {
  for (const [name, action] of Object.entries(actions)) {
    const button = document.createElement('button');
    button.textContent = name;
    button.onclick = async () => {
      try {
        if (!account && name !== 'Connect') throw new Error('Connect first');
        await action();
      } catch (error) {
        show(`${name}: ${error.message}`);
      }
    };
    element(place).append(button);
  }
}

// Comes last, as it may hear the stored connect event at once, which needs everything above to be
// set up.
transport.restore();
