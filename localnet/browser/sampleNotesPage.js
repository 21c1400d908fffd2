// Runs in the page "Sample notes", after a line that defines `given`.

const element = (id) => document.getElementById(id);
const show = (id, text) => {
  element(id).textContent = text;
};
const post = async (path, body = {}) => (await fetch(path, { method: 'POST', body: JSON.stringify(body) })).json();

async function runAsExtension(wallet) {
  const { config } = wallet;
  const { network, publicKey } = config;
  const { to, textCell, payloadCell } = given;

  // Ties a button to the wallet method of the same name, so the element's id and the method must
  // match. `judge` runs only when the answer is of type ok and its state is "sent"; another state
  // is shown as it is, and a failure shows its message.
  const offer = (name, args, judge) =>
    element(name).addEventListener('click', () =>
      wallet.call(name, { network, ...args }, async ({ type, data, message }) => {
        const outcome = type !== 'ok' ? message : data.state === 'sent' ? await judge(data.result) : data.state;
        element('answers').append(Object.assign(document.createElement('li'), { textContent: `${name}: ${outcome}` }));
      }),
    );
  offer('tx', { to, value: '250000000', text: 'A month of storage' }, () => 'sent');
  offer('sign', { textCell, payloadCell }, async (result) => {
    // The cells sent for checking are the ones the wallet was asked to sign, along with its result
    // and public key.
    const { ok, reason } = await post('/verify/sign', { publicKey, textCell, payloadCell, result });
    return ok ? 'Signature accepted' : reason;
  });

  element('inside').hidden = false;
  show('address', config.address);
  const { ok, reason } = await post('/verify/domain', { config });
  show('status', ok ? 'Domain signature accepted' : reason);
}

async function offerSignIn() {
  const { session, link } = await post('/sessions');
  Object.assign(element('link'), { href: link, textContent: link });
  element('walletLink').href = `http://127.0.0.1:8081/?link=${encodeURIComponent(link)}`;
  element('outside').hidden = false;
  show('status', 'Open this link in your wallet to sign in.');

  // Asks twice a second until the session has an address. A failed fetch becomes an empty object,
  // which counts as no address yet, so the next tick tries again.
  const asking = setInterval(async () => {
    const { address } = await fetch(`/sessions?session=${encodeURIComponent(session)}`).then(
      (answer) => answer.json(),
      () => ({}),
    );
    if (!address) return;
    clearInterval(asking);
    element('outside').hidden = true;
    show('status', 'Signed in');
    show('address', address);
  }, 500);
}

// The object that the wallet puts on `window` decides which part the page plays.
if (window['quillon-x']) runAsExtension(window['quillon-x']);
else offerSignIn();
