// A button for each call that a page can make. `given` comes from `testSites.ts`, `found` from the page's first script.

const x = () => window['quillon-x'];
/**
 * These look the object up at each call, so one that is absent fails under the button that needs
 * it and not while the page is being built.
 */
const tonconnect = () => window.quillon.tonconnect;
const client = () => window['dapp-client'];
const mainButton = () => window['main-button'];
/**
 * `call` gets the promise's resolve as its first argument, so whatever the wallet passes to its
 * callback becomes the awaited value. If `call` throws at once, the promise rejects.
 */
const answerOf = (call) => new Promise(call);
const post = (message) => window.ReactNativeWebView.postMessage(JSON.stringify(message));

const query = new URLSearchParams(location.search);
/**
 * Built anew for each press, since it expires 300 seconds later. The amount is in nanotons:
 * 1000000000 is 1 TON.
 */
const transfer = () => ({
  valid_until: Math.floor(Date.now() / 1000) + 300,
  messages: [{ address: given.recipient, amount: '1000000000', payload: given.comment }],
});
/**
 * "Hand-made tx" goes around the injected object, so the network falls back to mainnet where that
 * object is absent.
 */
const tx = () => ({ network: x()?.config.network ?? 'mainnet', to: given.recipient, value: '1000000000' });
const connect = (manifestUrl) =>
  tonconnect().connect(2, { manifestUrl, items: [{ name: 'ton_addr' }, { name: 'ton_proof', payload: 'test page' }] });
/**
 * `fetch` doesn't reject on an error status, so a refusal comes back as its JSON and is shown like
 * any other answer.
 */
const verify = async (what, body) =>
  (await fetch(`/verify/${what}`, { method: 'POST', body: JSON.stringify(body) })).json();
/** The wallet's last answer to "sign". */
let signed;
let requests = 0;
/**
 * Each parameter is turned into JSON text by itself, so `params` is a list of strings. Ids are
 * strings too, counted from "1" since the page was loaded.
 */
const request = (method, ...params) =>
  tonconnect().send({ method, params: params.map((one) => JSON.stringify(one)), id: String(++requests) });
/**
 * Asked for at each press, because both requests carry the blockhash that the chain has at that
 * moment.
 */
const solanaRequests = async () => (await fetch('/solana-requests')).json();

/** By section and label. What a call gives, or raises, is shown under its section's buttons. */
const calls = {
  'quillon-bridge': {
    Send: () => answerOf((done) => window['quillon-bridge'].call('send', transfer(), done)),
  },
  'quillon-x': {
    Configuration: () => x().config,
    Transfer: () => answerOf((done) => x().call('tx', { ...tx(), text: 'From the test page' }, done)),
    'Transfer with a body': () => answerOf((done) => x().call('tx', { ...tx(), payload: given.comment }, done)),
    'Verify configuration': () => verify('domain', { config: x().config }),
    // Keeps the answer for "Verify signature", which has to come after it. Before that `signed` is
    // undefined, and JSON leaves `result` out of the body.
    async Sign() {
      signed = await answerOf((done) => x().call('sign', { network: x().config.network, ...given.toSign }, done));
      return signed;
    },
    'Verify signature': () =>
      verify('sign', { publicKey: x().config.publicKey, ...given.toSign, result: signed?.data?.result }),
    'Hand-made tx': () => post({ id: 0, data: { name: 'tx', args: { ...tx(), payload: given.comment } } }),
  },
  'TON Connect': {
    // `?manifest=` in the page's address puts another manifest in place of the one that this
    // origin serves.
    Connect: () => connect(query.get('manifest') ?? `${location.origin}/tonconnect-manifest.json`),
    'Connect as the sample app': () => connect(`${given.sites.webApp}/tonconnect-manifest.json`),
    Restore: () => tonconnect().restoreConnection(),
    'Send transaction': () => request('sendTransaction', transfer()),
    'Sign data': () => request('signData', { type: 'text', text: 'From the test page' }),
    Disconnect: () => tonconnect().disconnect(),
  },
  Solana: {
    'Send a message': async () => tonconnect().sendSolanaTransaction((await solanaRequests()).message),
    'Send a versioned transaction': async () =>
      tonconnect().sendSolanaVersionedTransaction((await solanaRequests()).transaction),
  },
  'main-button': {
    'Show progress': () => mainButton().showProgress(),
    'Hide progress': () => mainButton().hideProgress(),
    Disable: () => mainButton().disable(),
    Enable: () => mainButton().enable(),
    Hide: () => mainButton().hide(),
    Show: () => mainButton().show(),
  },
  'status-bar': {
    'Light on green': () => {
      window['status-bar'].statusBar.setStatusBarStyle('light');
      window['status-bar'].statusBar.setStatusBarBackgroundColor('#0a7d4b');
    },
  },
  toaster: {
    Toast: () => window.toaster.show({ message: 'A toast from the page', type: 'success' }),
    'Clear toasts': () => window.toaster.clear(),
  },
  'dapp-emitter': {
    Ready: () => window['dapp-emitter'].transferEvent('appReady'),
  },
  'quillon-auth': {
    'Last authentication': () => answerOf(window['quillon-auth'].getLastAuthTime),
    // The method is passed bare: it is called without its object as `this`, and with the promise's
    // resolve and reject as arguments.
    Authenticate: () => answerOf(window['quillon-auth'].authenticate),
    'Lock the app': () => answerOf(window['quillon-auth'].lockAppWithAuth),
  },
  'dapp-wallet': {
    'Phone wallet': () => answerOf(window['dapp-wallet'].isEnabled),
  },
  'dapp-client': {
    'Open the currencies': () => client().navigate('Currency'),
    'Open the recovery phrase': () => client().navigate('WalletBackup'),
    'Close the page': () => client().closeApp(),
  },
  'dapp-support': {
    'Ask support': () => window['dapp-support'].openWithMessage('From the test page'),
  },
  'Back key': Object.fromEntries(
    ['back', 'close', 'lock'].map((backPolicy) => [
      `Policy ${backPolicy}`,
      () => post({ data: { name: 'backPolicy', args: { backPolicy } } }),
    ]),
  ),
  Page: {
    'Reload the page': () => location.reload(),
  },
};

/**
 * Addresses that begin with a slash stay on whichever of the origins shows the page; those from
 * `given.sites` may lead to another. The transfer link asks for 2000000000 nanotons, which is 2
 * TON.
 */
const links = {
  'Second page': '/?second',
  'First site': given.sites.page,
  'Allowed site': given.sites.allowedPage,
  'Foreign site': given.sites.foreignPage,
  'Redirect to the foreign site': `/redirect?to=${encodeURIComponent(given.sites.foreignPage)}`,
  'Plain page': '/plain',
  'Transfer link': `ton://transfer/${given.recipient}?amount=2000000000`,
  'Close by address': '/?closeApp=true',
};

/**
 * Sets properties, not attributes, so `onclick` can be a function and `textContent` is never read
 * as HTML. Returns the new element, for the caller to fill.
 */
function add(parent, tag, properties) {
  return parent.appendChild(Object.assign(document.createElement(tag), properties));
}

function section(name) {
  const element = add(document.body, 'section', { ariaLabel: name });
  add(element, 'h2', { textContent: name });
  return element;
}

// `found` was gathered before this script ran. An empty list joins to an empty string, which gives
// "nothing".
add(section('Found'), 'output', { textContent: found.join(', ') || 'nothing' });

if (mainButton()) {
  const presses = add(section('Presses'), 'output', { textContent: '0' });
  mainButton().setParams({ text: 'Press me', textColor: '#ffffff', color: '#0a7d4b', isVisible: true, isActive: true });
  // `++` turns the text into a number and the assignment turns it back: "0" becomes 1 and is shown
  // as "1".
  mainButton().onClick(() => presses.textContent++);
}

for (const [name, buttons] of Object.entries(calls)) {
  const element = section(name);
  const row = add(element, 'div');
  // One output serves all the buttons of a section, so of two calls under way the one that ends
  // last leaves its result.
  const output = add(element, 'output');
  for (const [textContent, call] of Object.entries(buttons)) {
    const onclick = async () => {
      output.textContent = 'waiting';
      try {
        // `await` takes plain values and promises alike. An undefined result has no JSON and shows
        // as "done", while null shows as "null". Calling inside the `try` also catches what is
        // thrown before any promise exists.
        output.textContent = JSON.stringify(await call()) ?? 'done';
      } catch (error) {
        output.textContent = `failed: ${error.message}`;
      }
    };
    add(row, 'button', { textContent, onclick });
  }
}

const linkRow = add(section('Links'), 'div');
for (const [textContent, href] of Object.entries(links)) add(linkRow, 'a', { textContent, href });
