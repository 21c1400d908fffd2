// The two ways to a wallet. Each has `restore()`, `connect(request)`, `send(request)` and `forget()`, and hands all that
// the wallet says, events and answers alike, to `hear`.

const toHex = (bytes) => [...bytes].map((byte) => byte.toString(16).padStart(2, '0')).join('');
/**
 * Needs at least two digits: without a match there is nothing to iterate, and it throws.
 */
const fromHex = (text) => Uint8Array.from(text.match(/../g), (pair) => Number.parseInt(pair, 16));

function overBridge(hear, showLink) {
  /** `{secretKey, id, wallet, lastEventId, connectEvent}`. The wallet's key is known from its connect event alone. */
  let session = JSON.parse(localStorage.getItem('session'));
  let stream;
  const keep = (changes) => {
    // Changes are merged into the session, while null ends it. Null is stored as "null", which
    // reads back as no session after a reload.
    session = changes && { ...session, ...changes };
    localStorage.setItem('session', JSON.stringify(session));
  };

  function receive({ data, lastEventId }) {
    const { from, message } = JSON.parse(data);
    // Kept before the message is opened, so one that cannot be read is not asked for again.
    keep({ lastEventId });
    // Until the wallet's key is known any sender is heard; after that, only the one that
    // connected.
    if (session.wallet && from !== session.wallet) return hear({ event: 'stranger', from });
    const bytes = Uint8Array.from(atob(message), (letter) => letter.charCodeAt(0));
    // A message is a nonce of 24 bytes and then the box. `open` gives null if the keys do not fit
    // or the bytes were changed.
    const opened = nacl.box.open(bytes.subarray(24), bytes.subarray(0, 24), fromHex(from), fromHex(session.secretKey));
    const said = opened ? JSON.parse(new TextDecoder().decode(opened)) : { event: 'unreadable', from };
    // Kept before `hear`, so that a request sent in response can already be sealed for this
    // wallet.
    if (said.event === 'connect') keep({ wallet: from, connectEvent: said });
    hear(said);
  }

  function listen() {
    stream?.close();
    const after = session.lastEventId ? `&last_event_id=${session.lastEventId}` : '';
    stream = new EventSource(`${given.bridge}/events?client_id=${session.id}${after}&trace_id=sample`);
    stream.onmessage = receive;
    stream.onerror = () => {
      // The browser's own retry would use the old URL with its old event id. `listen` builds a new
      // one, unless the session has ended meanwhile.
      stream.close();
      setTimeout(() => session && listen(), 200);
    };
  }

  // Works only once connected, since it needs the wallet's key. The nonce goes in front, where the
  // receiver looks for it.
  function seal(request) {
    const nonce = nacl.randomBytes(24);
    const text = new TextEncoder().encode(JSON.stringify(request));
    const box = nacl.box(text, nonce, fromHex(session.wallet), fromHex(session.secretKey));
    return btoa([...nonce, ...box].map((byte) => String.fromCharCode(byte)).join(''));
  }

  return {
    restore() {
      if (session) listen();
      if (session?.connectEvent) hear(session.connectEvent, { isRestored: true });
    },
    connect(request, { ret }) {
      const { publicKey, secretKey } = nacl.box.keyPair();
      // Without this, `keep` would merge the new keys into the old session, with its wallet and
      // last event id.
      keep(null);
      keep({ id: toHex(publicKey), secretKey: toHex(secretKey) });
      listen();
      const query = { v: 2, id: session.id, trace_id: 'sample', r: JSON.stringify(request), ...(ret && { ret }) };
      showLink(`tc://?${new URLSearchParams(query)}`);
    },
    async send(request, { link, isPosted = true } = {}) {
      const message = seal(request);
      if (link) showLink(`tc://sendtransaction?${new URLSearchParams({ ...link, from: session.id, message })}`);
      if (!isPosted) return;
      const query = new URLSearchParams({ client_id: session.id, to: session.wallet, ttl: 300, topic: request.method });
      const { ok, status } = await fetch(`${given.bridge}/message?${query}`, { method: 'POST', body: message });
      if (!ok) throw new Error(`The bridge answered ${status}`);
    },
    forget() {
      stream?.close();
      keep(null);
    },
  };
}

function insideWallet(hear, wallet) {
  wallet.listen(hear);
  return {
    async restore() {
      const said = await wallet.restoreConnection();
      if (said.event === 'connect') hear(said, { isRestored: true });
    },
    connect: async (request) => hear(await wallet.connect(2, request)),
    // Returns at once. A rejection becomes an answer with the request's id, so the page still
    // finds the request that waits for it.
    send: (request) =>
      void wallet.send(request).then(hear, (error) => hear({ id: request.id, error: { message: error.message } })),
    forget() {},
  };
}

window.openTransport = (hear, showLink) =>
  window.quillon?.tonconnect ? insideWallet(hear, window.quillon.tonconnect) : overBridge(hear, showLink);
