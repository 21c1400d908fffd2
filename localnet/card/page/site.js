// The pages of the card service. `given` comes from `site.ts`; `initialState` and the interfaces come from the wallet.

const query = new URLSearchParams(location.search);
const client = window['dapp-client'];
const tonconnect = window.quillon?.tonconnect;
const token = window.initialState?.user?.token;
/**
 * Read while the script loads, before restore() writes the same key, so it shows what an earlier
 * visit left behind.
 */
const storedBefore = localStorage.getItem('wallet');

/** What the server says of the token's user. */
let user;
/** The reply item "ton_addr" of the restored connection. */
let wallet;
/**
 * Counts the TON requests of this page load; askWallet raises it first, so the ids run "1", "2"
 * and so on.
 */
let requests = 0;

/**
 * Properties are set on the element object, so they take DOM names such as className and onclick.
 * Children may be nested one array deep, and falsy ones are dropped: that is what lets callers
 * write "condition && element".
 */
function make(tag, properties, ...children) {
  const element = Object.assign(document.createElement(tag), properties);
  element.append(...children.flat().filter(Boolean));
  return element;
}

/**
 * One element serves the whole visit. draw() moves it into the new main, so a message outlives a
 * redraw.
 */
const notice = make('output');
const say = (text) => {
  notice.textContent = text;
};

const title = (text) => make('h1', {}, text);
const quiet = (text) => make('p', { className: 'quiet' }, text);
const amount = (text) => make('p', { className: 'amount' }, text);
const section = (name, ...children) => make('section', { ariaLabel: name }, make('h2', {}, name), ...children);
const actions = (...buttons) => make('div', { className: 'actions' }, ...buttons);
const field = (ariaLabel, value) => make('input', { ariaLabel, value });
const face = (left, right) => make('div', { className: 'face' }, make('span', {}, left), make('span', {}, right));

/**
 * Clears the last message, then awaits the action. Whatever the action throws is shown after the
 * button's label, so actions report failure by throwing and need no handler of their own.
 */
function button(text, action, className = '') {
  const onclick = async () => {
    say('');
    try {
      await action();
    } catch (error) {
      say(`${text}: ${error.message}`);
    }
  };
  return make('button', { onclick, className }, text);
}

const isInner = query.get('backPolicy') === 'back';

/** Another page keeps the looks. */
function withLooks(path, more = []) {
  // Other parameters are dropped: from "?lang=en&iban-open=true", a link to /create becomes
  // "/create?lang=en", and an inner one adds "&backPolicy=back".
  const kept = [...query].filter(([name]) => ['lang', 'currency', 'theme', 'theme-style'].includes(name));
  return `${path}${path.includes('?') ? '&' : '?'}${new URLSearchParams([...kept, ...more])}`;
}

/** An inner page asks that the back key leads back. */
const inner = (path) => withLooks(path, [['backPolicy', 'back']]);

/** What a form has made takes its place: nobody goes back to a form that is done. */
const follow = (path) => location.replace(isInner ? inner(path) : withLooks(path));

const link = (text, href) => make('a', { href }, text);
/**
 * With a path the row is a link to an inner page, without one a plain div. Spreading an undefined
 * path adds no property.
 */
const row = (name, value, path, detail) =>
  make(
    path ? 'a' : 'div',
    { className: 'row', ...(path && { href: inner(path) }) },
    make('span', {}, name, detail && make('small', {}, detail)),
    make('span', {}, value),
  );

/**
 * The reply carries the whole user as well as the result, and the user here is replaced by it. A
 * caller that stays on the page has to call draw() to show the change; one that moves on needs
 * just the result.
 */
async function act(name, body) {
  const response = await fetch(`/actions/${name}`, { method: 'POST', body: JSON.stringify({ token, ...body }) });
  const answer = await response.json();
  if (!response.ok) throw new Error(answer.error);
  user = answer.user;
  return answer.result;
}

/**
 * Takes what the server made for "topUp" or "limits". If it has a solana part, that alone is sent;
 * otherwise the remaining fields are the one message of a TON transaction, valid for 300 seconds.
 * The wallet's refusal comes back as a value, not as an exception, hence the check of error.
 */
async function askWallet({ solana, ...message }) {
  if (!wallet) throw new Error('No wallet is connected');
  const { network, address: from } = wallet;
  const order = { valid_until: Math.floor(Date.now() / 1000) + 300, network, from, messages: [message] };
  const { error } = await (solana
    ? tonconnect.sendSolanaTransaction(solana)
    : tonconnect.send({ id: `${++requests}`, method: 'sendTransaction', params: [JSON.stringify(order)] }));
  say(error ? `Not sent: ${error.message}` : 'Sent');
}

/**
 * The data says TON where the page says REZA. Translate for display alone: requests to the server
 * keep TON, as in create().
 */
const tickerOf = (ticker) => (ticker === 'TON' ? 'REZA' : ticker);
const balanceOf = ({ balance, ticker }) => `${balance} ${tickerOf(ticker)}`;
const byId = (list, id) => list.find((one) => one.id === id);

/**
 * A name of its own wins. Otherwise the type and the index, which counts from 1, decide: a vesting
 * account with index 2 is "Trust account 2", another kind with index 2 is "Spending account 2".
 */
function nameOf({ name, type, index }) {
  if (name) return name;
  if (type === 'vesting') return index === 1 ? 'Trust account' : `Trust account ${index}`;
  return index === 1 ? 'Main account' : `Spending account ${index}`;
}

const eventName = ({ merchant, category }) => merchant ?? (category === 'DEPOSIT' ? 'Deposit' : 'Payment');
/**
 * Event times are in seconds, while Date takes milliseconds.
 */
const eventTime = ({ time }) => new Date(time * 1000).toLocaleString('en', { dateStyle: 'medium', timeStyle: 'short' });
/**
 * Categories not listed here get a minus, failed purchases too: a PURCHASE_REVERSAL of 6.00 EUR
 * reads "+6.00 EUR", a PURCHASE of it "−6.00 EUR".
 */
const eventAmount = ({ category, amount, currency }) =>
  `${['DEPOSIT', 'PURCHASE_REVERSAL'].includes(category) ? '+' : '−'}${amount} ${tickerOf(currency)}`;

const eventList = (events) =>
  section(
    'Transactions',
    events.map((event) => row(eventName(event), eventAmount(event), `/transaction/${event.id}`, eventTime(event))),
    events.length === 0 && 'Nothing yet',
  );

function landing() {
  return [
    face('NUVELA', 'VISA'),
    title('A card for your wallet'),
    quiet('Pay anywhere with the coins that you already have.'),
    section('What you get', row('Accounts', 'REZA, USDT, USDC'), row('Limits', 'Yours to set'), row('Fees', 'None')),
    actions(button('Get started', () => client.openEnrollment('nuvela-landing'), 'main')),
  ];
}

function exchanges() {
  const facts = { Address: 'address', Ticker: 'ticker', Chain: 'chain', Token: 'tokenContract' };
  // A parameter missing from the query gives false in place of a row, which make() drops.
  const rows = Object.entries(facts).map(([name, key]) => query.has(key) && row(name, query.get(key)));
  return [title('Deposit from an exchange'), section('Withdraw there to', rows)];
}

/** What the user still owes: a title, the action, its button, and a field with a suggestion. */
const steps = new Map([
  ['no-ref', ['Your invitation', 'referral', 'Join without one']],
  ['need-phone', ['Your phone number', 'phone', 'Confirm phone', 'Phone']],
  ['need-kyc', ['Your identity', 'identity', 'Verify identity']],
  ['need-email', ['Your e-mail address', 'email', 'Confirm e-mail', 'E-mail']],
]);

function step([heading, action, label, asked]) {
  // The action's name is also the profile's key, so "phone" suggests profile.phone. Steps without
  // a fourth entry have no input.
  const input = asked && field(asked, user.profile[action]);
  // act() has replaced the user by the time draw() runs, so the page moves on to whatever the new
  // state asks for. Without an input the text is undefined, and JSON leaves it out.
  const send = () => act(action, { text: input?.value }).then(draw);
  return [
    title(heading),
    quiet('Nothing is checked here: one press does it.'),
    input && section(asked, input),
    actions(button(label, send, 'main')),
  ];
}

function create() {
  // The result of "account" is the new account's id, awaited before the page is left. If the
  // request fails, follow() isn't reached and the button shows the error.
  const open = (text) => async () => follow(`/account/${await act('account', { text })}`);
  return [
    title('New account'),
    quiet('An account holds the money that your cards spend. It is in USDT, unless you choose REZA.'),
    actions(button('Create account', open('USDT'), 'main'), button('Create REZA account', open('TON'))),
  ];
}

const accounts = () => [
  title('Your accounts'),
  section(
    'Accounts',
    user.accounts.map((one) => row(nameOf(one), balanceOf(one), `/account/${one.id}`)),
  ),
  actions(link('New account', inner('/create'))),
];

/**
 * The plain route passes the id alone, so the query decides about the deposit section; the route
 * ending in /deposit passes true.
 */
function account(id, isDeposit = query.get('deposit-open') === 'true') {
  const one = byId(user.accounts, id);
  // Giving nothing for an unknown id makes page() say "No such page".
  if (!one) return;
  const input = field('Amount', '1');
  // Names and limits are paired by position, so their order has to match that of the server's
  // list.
  const limits = ['One payment', 'A day', 'A month'].map((name, index) =>
    row(name, `${one.limits[index]} ${tickerOf(one.ticker)}`),
  );
  // Takes two steps: the server makes the message, then the wallet is asked to send it. The limits
  // shown here don't change by this.
  const changeLimits = async () => askWallet(await act('limits', { id }));
  return [
    title(nameOf(one)),
    amount(balanceOf(one)),
    isDeposit && section('Deposit', row('Address', one.address), one.kind === 'coin' && row('Comment', 'Top Up')),
    query.get('iban-open') === 'true' && section('IBAN', 'NL00 NUVE 0000 0000 01'),
    section(
      'From your wallet',
      input,
      actions(
        button('Top up', async () => askWallet(await act('topUp', { id, text: input.value })), 'main'),
        one.kind !== 'solana' && button('Change limits', changeLimits),
      ),
    ),
    one.type === 'crypto' &&
      section(
        'Cards',
        one.cards.map((card) => row(`Card ${card.lastFourDigits}`, '›', `/card/${card.id}`)),
        actions(link('New card', inner(`/create/product/${id}`))),
      ),
    section('Limits', limits),
    eventList(user.events.filter(({ accountId }) => accountId === id).slice(0, 5)),
  ];
}

function card(found, name) {
  if (!found) return;
  const { id, lastFourDigits, schema, fiatBalance, fiatCurrency } = found;
  // The phone's methods take a callback as the last argument; this turns such a call into a
  // promise of the callback's value.
  const phone = (call, ...values) => new Promise((done) => window['dapp-wallet'][call](...values, done));
  const status = make('p');
  // Compares with true itself, so another truthy answer, such as a text, doesn't count as added.
  const show = (isAdded) => {
    status.textContent = isAdded === true ? 'Added' : 'Not in your phone';
  };
  if (window['dapp-wallet']) phone('checkIfCardIsAlreadyAdded', lastFourDigits).then(show);
  const cardholderName = `${user.profile.firstName} ${user.profile.lastName}`;
  // Asks first whether the phone can hold cards. The throw ends up in the notice through button(),
  // and the status line keeps its text.
  async function add() {
    if ((await phone('isEnabled')) !== true) throw new Error('This phone has none');
    status.textContent = 'Asking your phone';
    show(await phone('addCardToWallet', { cardId: id, cardholderName, primaryAccountNumberSuffix: lastFourDigits }));
  }
  return [
    title(`${name} ${lastFourDigits}`),
    fiatBalance && amount(`${fiatBalance} ${fiatCurrency}`),
    face(`•••• ${lastFourDigits}`, schema.toUpperCase()),
    section('Pay with your phone', status, actions(button('Add to phone wallet', add, 'main'))),
    eventList(user.events.filter(({ cardId }) => cardId === id).slice(0, 5)),
  ];
}

function newCard(id) {
  const one = byId(user.accounts, id);
  const order = async () => follow(`/card/${await act('card', { id })}`);
  return (
    one && [
      title('New card'),
      quiet(`For ${nameOf(one)}`),
      face('NUVELA', 'VISA'),
      actions(button('Order card', order, 'main')),
    ]
  );
}

function transfer(id) {
  const one = byId(user.accounts, id);
  return (
    one && [title('Transfer'), section('From', row(nameOf(one), balanceOf(one))), quiet('This sample sends nothing.')]
  );
}

function transaction(id) {
  const event = byId(user.events, id);
  if (!event) return;
  return [
    title(eventName(event)),
    amount(eventAmount(event)),
    section('Details', row('Time', eventTime(event)), row('Number', id)),
    actions(button('Ask about this payment', () => client.aiChatTx(user.userId, id), 'main')),
  ];
}

/**
 * A transactionId in the query opens that payment. Without one, or with an id that isn't found,
 * transaction() gives undefined and the list is shown.
 */
const transactions = () => transaction(query.get('transactionId')) ?? [title('Your payments'), eventList(user.events)];

function settings() {
  const { userId, profile } = user;
  const raise = () => act('payment').then(() => say('A payment waits on the home screen'));
  return [
    title('Card settings'),
    section(
      `${profile.firstName} ${profile.lastName}`,
      row('Phone', profile.phone),
      row('E-mail', profile.email),
      actions(
        button('Main account', () => client.navigate('SelectNuvelaMainAccount')),
        button('Raise a payment', raise),
      ),
    ),
    section(
      'Help',
      actions(
        button('Ask the assistant', () => client.aiChat(userId)),
        button('Ask about my spending', () => client.aiChatMessage(userId, 'How is my spending?')),
        button('Write to support', () => window['dapp-support'].show()),
      ),
    ),
  ];
}

/**
 * What a pattern captures becomes the arguments of its page. The patterns are anchored at both
 * ends and a capture stops at a slash, so /account/5/deposit doesn't match the route of
 * /account/5.
 */
const routes = [
  [/^\/(?:accounts)?$/, accounts],
  [/^\/account\/([^/]+)$/, account],
  [/^\/account\/([^/]+)\/deposit$/, (id) => account(id, true)],
  [
    /^\/card\/([^/]+)$/,
    (id) =>
      card(
        byId(
          user.accounts.flatMap(({ cards }) => cards),
          id,
        ),
        'Card',
      ),
  ],
  [/^\/card-prepaid\/([^/]+)$/, (id) => card(byId(user.prepaidCards, id), 'Prepaid card')],
  [/^\/create$/, create],
  [/^\/create\/product\/([^/]+)$/, newCard],
  [/^\/transfer\/([^/]+)$/, transfer],
  [/^\/transactions$/, transactions],
  [/^\/transaction\/([^/]+)$/, transaction],
  [/^\/user\/settings$/, settings],
];

/**
 * The order matters. The first two pages need no user; from there on the user must be known, and
 * an unfinished step hides the other pages. A user without accounts gets the form for one, except
 * on the settings page.
 */
function page() {
  const path = location.pathname;
  if (path === '/about') return landing();
  if (path === '/deposit-direct-exchanges') return exchanges();
  if (!user) return [title('Not signed in'), quiet('Open this page from your wallet.')];
  if (steps.has(user.state)) return step(steps.get(user.state));
  if (user.accounts.length === 0 && path !== '/user/settings') return create();
  // If no route matches, open is undefined and the optional call skips its arguments too, so
  // pattern.exec isn't run on a missing pattern.
  const [pattern, open] = routes.find(([pattern]) => pattern.test(path)) ?? [];
  return open?.(...pattern.exec(path).slice(1).map(decodeURIComponent)) ?? [title('No such page')];
}

/** Never the token itself. */
function whatItGot() {
  // Reads the state that was put into the page at load, not the user that act() fetched, so the
  // two can be compared.
  const { user: known, accountsList, prepaidCards } = window.initialState ?? {};
  const lines = [
    `Path: ${location.pathname}`,
    `Query: ${query}`,
    `State: ${known ? `${known.status.state}, ${token ? 'with' : 'without'} a token` : 'none'}`,
    `Lists: ${accountsList ? `${accountsList.length} accounts, ${prepaidCards?.length} prepaid cards` : 'none'}`,
    `Stored: ${storedBefore ?? 'nothing'}`,
  ];
  const got = section(
    'What this page got',
    lines.map((line) => make('p', {}, line)),
    user && actions(link('Allowed site', given.allowedSite), link('Foreign site', given.foreignSite)),
  );
  got.className = 'got';
  return got;
}

/**
 * Rebuilds the whole main element from the current user, wallet and address. Text typed into a
 * field is lost, as inputs are made anew.
 */
function draw() {
  // These two are tabs of the wallet, where there is nothing to close.
  const isTab = ['/transactions', '/user/settings'].includes(location.pathname) && !query.has('transactionId');
  // Back goes before Close. Outside the wallet there is no client, so a page that isn't an inner
  // one has neither.
  const way = isInner
    ? button('Back', () => history.back())
    : client && !isTab && button('Close', () => client.closeApp());
  const header = make('header', {}, make('img', { src: '/icon.svg', alt: '' }), make('b', {}, 'Nuvela'), way);
  const greeting =
    tonconnect &&
    make(
      'p',
      { className: 'quiet' },
      user && make('span', {}, `Hello, ${user.address.slice(0, 4)}...${user.address.slice(-4)}`),
      user && ' · ',
      make('span', {}, wallet ? 'Connected' : 'No connection to the wallet'),
    );
  document.querySelector('main').replaceWith(make('main', {}, header, greeting, page(), whatItGot(), notice));
}

async function restore() {
  const { event, payload } = await tonconnect.restoreConnection();
  // Another event than "connect" leaves the wallet undefined, which the greeting shows and
  // askWallet() refuses.
  if (event === 'connect') wallet = payload.items.find(({ name }) => name === 'ton_addr');
  if (wallet) localStorage.setItem('wallet', wallet.address);
}

document.documentElement.style.colorScheme = query.get('theme-style') ?? '';
document.documentElement.style.setProperty('--top', `${window['status-bar']?.safeArea.top ?? 0}px`);
// Waits for both, so the first drawing knows the user and the connection. allSettled lets one fail
// without stopping the page: if "look" fails, the user stays undefined and the page says "Not
// signed in". A missing token or connection is a falsy entry, which counts as settled.
await Promise.allSettled([token && act('look'), tonconnect && restore()]);
draw();
// Sent after the drawing, so the app hears of readiness once there is content to show.
if (!given.neverReady) window['dapp-emitter']?.transferEvent('appReady');
