import type { Page } from '@playwright/test';
import { nestedIn, type RouteName } from '@/navigation/routes';
import { Address } from '@/ton/address';
import { formatUnits } from '@/ton/coins';
import { appOrigin } from '../../localnet/hosts';
import type { Localnet } from '../../localnet/start';
import { damagedLinks } from '../../src/testing/damagedLinks';
import { sampleLinks } from '../../src/testing/sampleLinks';
import { seededRandom } from '../../src/testing/seededRandom';
import { setVisibility } from './device';
import { drag } from './drag';
import { faultyWorld } from './faultyWorld';
import { openFullPhone } from './fullPhone';
import { rememberLedger } from './hardware';
import { controlsInSight, showsPage, unrestOf } from './inSight';
import { moneyOf, spent } from './moneyOf';
import { appStarted, uncaughtErrors } from './screen';

interface MonkeyOptions {
  localnet: Localnet;
  /** Of a page whose clock is installed. */
  openPage(name: string): Promise<Page>;
  seed: number;
  count: number;
}

export interface MonkeyReport {
  steps: number;
  /** How often each route of the root stack was in front after a step, 0 for those that never were. */
  routes: Map<string, number>;
  /** What went wrong. It ends the play. */
  fault: string | null;
  lastSteps: string[];
}

/**
 * Uses a phone at random, while the local network's faults come and go. It never enters the passcode. Now and then the
 * faults end, and then all has to be well. The same seed takes the same steps, as far as the clock allows.
 */
export async function letMonkeyPlay(options: MonkeyOptions): Promise<MonkeyReport> {
  const monkey = new Monkey(options);
  let fault: string | null = null;
  try {
    await monkey.play();
  } catch (error) {
    fault = error instanceof Fault ? error.message : `The phone doesn't answer: ${(error as Error).stack}`;
  }
  const { steps, routes, lastSteps } = monkey;
  return { steps, routes, fault, lastSteps };
}

class Fault extends Error {}

const STEPS_BETWEEN_RESTS = 100;
const REMEMBERED_STEPS = 40;
/** How often it looks before something counts as lasting, three of the phone's seconds apart, and how long at least. */
const LOOKS = 40;
const PATIENCE_MS = 30_000;

/** Without it nobody enters the phone's passcode, 1234. */
const MISSING_DIGIT = '4';
/** The device's own prompt, and the hardware wallet's display. */
const leftAlone = new RegExp(`^${MISSING_DIGIT}$|^Confirm in Device confirmation|^Approve in Ledger`);

/** The app never puts one shell on the other, and nothing but the passcode leads out of the lock screens. */
const neverOpened: RouteName[] = ['Home', 'LedgerApp', 'AppAuth', 'AppStartAuth'];

/** These lead to a hardware wallet; the others that are named like them belong to its shell. */
const connecting: RouteName[] = ['Ledger', 'LedgerOnboarding', 'LedgerDeviceSelection', 'LedgerSelectAccount'];

function canOpen(route: RouteName, shell: string | undefined): boolean {
  const ofHardware = route.startsWith('Ledger') && !connecting.includes(route) ? 'LedgerApp' : shell;
  const [own = ofHardware] = route in nestedIn ? nestedIn[route as keyof typeof nestedIn] : [];
  return own === shell && !neverOpened.includes(route);
}

const words = ['alice', 'alice.ton', 'boris.ton', 'reza', 'usd', 'spending', 'links', 'stickers', appOrigin('page')];
const strangeTexts = ['ß 😀 \u202e', '1,5', '-1', '1e9', ' ', '%', '\\', '<b>', '9'.repeat(80), 'long '.repeat(60)];
const links = sampleLinks.map(([link]) => link);

class Monkey {
  steps = 0;
  readonly routes = new Map<string, number>();
  lastSteps: string[] = [];

  private page!: Page;
  private uncaught: Error[] = [];
  private readonly world: ReturnType<typeof faultyWorld>;
  private readonly damaged: Generator<string>;
  private money = new Map<string, bigint>();
  private random = () => 0;

  constructor(private readonly options: MonkeyOptions) {
    this.world = faultyWorld(options.localnet);
    this.damaged = damagedLinks(options.seed, Infinity);
  }

  async play(): Promise<void> {
    await this.takePhone();
    this.uncaught = uncaughtErrors(this.page);
    for (const [route] of await this.page.evaluate(() => testHook.forms())) {
      if (!(route in nestedIn)) this.routes.set(route, 0);
    }
    while (this.steps < this.options.count) {
      this.steps++;
      // Each step has numbers of its own: one that went another way doesn't change all that follow.
      this.random = seededRandom(hashOf(`${this.options.seed} ${this.steps}`));
      await this.step();
      await this.look();
      if (this.steps % STEPS_BETWEEN_RESTS === 0 || this.steps === this.options.count) await this.rest();
    }
  }

  private async takePhone(): Promise<void> {
    const { localnet, openPage } = this.options;
    await localnet.control.reset();
    this.page = await openFullPhone(localnet, openPage);
    await rememberLedger(this.page);
    // Chromium breaks down when many of its tabs are opened and closed.
    await this.page.addInitScript(() => {
      window.open = () => null;
    });
    await this.reload();
    this.money = moneyOf(localnet);
  }

  private note(step: string): void {
    this.lastSteps = [...this.lastSteps, `${this.steps}. ${step}`].slice(-REMEMBERED_STEPS);
  }

  private readonly below = (limit: number) => Math.floor(this.random() * limit);

  /** Each item draws a number by its name, so that one more or less seldom changes who wins. */
  private readonly oneOf = <Item>(items: readonly Item[], nameOf: (item: Item) => string = String): Item => {
    const draw = this.random();
    const seen = new Map<string, number>();
    const numbers = items.map((item) => {
      const name = nameOf(item);
      seen.set(name, (seen.get(name) ?? 0) + 1);
      return seededRandom(hashOf(`${draw} ${name} ${seen.get(name)}`))();
    });
    return items[numbers.indexOf(Math.max(...numbers))]!;
  };

  private async step(): Promise<void> {
    const deeds: [weight: number, deed: () => Promise<void>][] = [
      [50, () => this.press()],
      [8, () => this.type()],
      [9, () => this.goBack()],
      [8, () => this.swipe()],
      [8, () => this.openRoute()],
      [4, () => this.openLink()],
      [3, () => this.switchWallet()],
      [3, () => this.leave()],
      [1, () => this.startAnew()],
      [1, () => this.changePalette()],
      [9, async () => this.note(`(${await this.world.breakSomething(this.oneOf)})`)],
      [2, () => this.mend()],
    ];
    let left = this.random() * deeds.reduce((sum, [weight]) => sum + weight, 0);
    for (const [weight, deed] of deeds) {
      left -= weight;
      if (left < 0) return deed();
    }
  }

  private readonly controls = async () =>
    (await controlsInSight(this.page)).filter(({ name }) => !leftAlone.test(name));

  private async press(): Promise<void> {
    const control = this.oneOf(await this.controls(), ({ name }) => name);
    if (!control) return this.note('finds nothing to press');
    const way = this.random();
    const [verb, options] =
      way < 0.06 ? ['holds', { delay: 700 }] : way < 0.2 ? ['presses twice', { clickCount: 2 }] : ['presses', {}];
    this.note(`${verb} "${control.name}"`);
    await this.page.mouse.click(control.x, control.y, options);
  }

  private async type(): Promise<void> {
    const fields = (await this.controls()).filter(({ kind }) => kind === 'field');
    const field = this.oneOf(fields, ({ name }) => name);
    if (field) await this.page.mouse.click(field.x, field.y, { clickCount: 3 });
    const number = `${this.below(1000) / 10 ** this.below(4)}`;
    const texts = {
      number,
      zero: '0',
      word: this.oneOf(words),
      link: this.oneOf(links),
      strange: this.oneOf(strangeTexts),
    };
    const [, text] = this.oneOf(Object.entries(texts), ([kind]) => kind);
    this.note(`types "${text}" into ${field ? `"${field.name}"` : 'nothing'}`);
    await this.page.keyboard.insertText(text.replaceAll(MISSING_DIGIT, '5'));
    if (this.random() < 0.3) await this.page.keyboard.press('Enter');
  }

  private async goBack(): Promise<void> {
    this.note('goes back');
    await this.pressBackKey();
  }

  private async pressBackKey(): Promise<void> {
    // A web page that has the browser's focus hears the key first. A phone's page doesn't.
    await this.page.evaluate(() => {
      if (document.activeElement instanceof HTMLIFrameElement) document.activeElement.blur();
    });
    await this.page.keyboard.press('Escape');
  }

  private async swipe(): Promise<void> {
    const [x, y, far] = [30 + this.below(330), 200 + this.below(400), 100 + this.below(300)];
    const ends = { up: [x, y - far], down: [x, y + far], left: [x - far, y], right: [x + far, y] } as const;
    const [way, [toX, toY]] = this.oneOf(Object.entries(ends), ([way]) => way);
    this.note(`swipes ${way} from ${x}, ${y}`);
    await drag(this.page, [x, y], [Math.min(380, Math.max(10, toX)), Math.min(830, Math.max(10, toY))]);
  }

  private async openRoute(): Promise<void> {
    const forms = await this.page.evaluate(() => testHook.forms());
    const [shell] = await this.page.evaluate(() => testHook.stack());
    const form = this.oneOf(forms.filter(([route]) => canOpen(route, shell)));
    this.note(`opens ${form.join(', ')}`);
    await this.page.evaluate((form) => testHook.openForm(form), form);
  }

  private async openLink(): Promise<void> {
    const link = this.random() < 0.6 ? this.oneOf(links) : this.damaged.next().value;
    this.note(`opens the link ${link.slice(0, 300)}`);
    await this.page.evaluate((link) => testHook.openLink(link), link);
  }

  private async switchWallet(): Promise<void> {
    const { addresses } = await this.accounts();
    const index = this.below(3);
    if (addresses[index]) {
      this.note(`selects wallet ${index + 1}`);
      await this.page.evaluate((index) => {
        testHook.selectWallet(index);
        // Its shell is empty without its account.
        if (testHook.stack()[0] === 'LedgerApp') testHook.replaceAll('Home');
      }, index);
      return;
    }
    this.note('selects the hardware wallet');
    await this.page.evaluate(() => testHook.open('AccountSelector'));
    await this.page.waitForTimeout(300);
    const ledger = (await this.controls()).find(({ name }) => name.startsWith('Ledger 1'));
    if (ledger) await this.page.mouse.click(ledger.x, ledger.y);
  }

  private async leave(): Promise<void> {
    const seconds = this.oneOf([1, 20, 70, 400, 4000]);
    this.note(`leaves the app for ${seconds} s`);
    await setVisibility(this.page, 'hidden');
    await this.passTime(seconds);
    await setVisibility(this.page, 'visible');
  }

  private async startAnew(): Promise<void> {
    this.note('starts the app anew');
    await this.reload();
  }

  private async reload(): Promise<void> {
    await this.page.reload();
    await appStarted(this.page);
  }

  private async changePalette(): Promise<void> {
    const colorScheme = this.oneOf(['light', 'dark'] as const);
    this.note(`makes the phone ${colorScheme}`);
    await this.page.emulateMedia({ colorScheme });
  }

  private async mend(): Promise<void> {
    this.note('(all is in order)');
    await this.world.mend();
  }

  /** The phone's and the world's. */
  private async passTime(seconds: number): Promise<void> {
    await this.options.localnet.control.clock({ advance: seconds });
    await this.page.clock.fastForward(seconds * 1000);
  }

  /** Whatever is broken: nothing may be raised that the app doesn't expect, and every screen can be drawn. */
  private async look(): Promise<void> {
    // Some steps come sooner than the screen is there.
    if (this.random() < 0.8) await this.page.waitForTimeout(80);
    const { stack, logged } = await this.page.evaluate(() => ({
      stack: testHook.stack(),
      logged: JSON.parse(localStorage.getItem('quillon/error-logs/error_logs') ?? '[]') as Record<string, string>[],
    }));
    const front = stack.at(-1) ?? 'none';
    this.routes.set(front, (this.routes.get(front) ?? 0) + 1);
    this.lastSteps.push(`${this.lastSteps.pop()}  [${front}]`);

    const [error] = this.uncaught;
    if (error) throw new Fault(`Nothing has caught this: ${error.stack ?? error}`);
    const entry = logged.find(({ url = '' }) => /:draw$|^home:|^setUp:|:unhandled$/.test(url));
    if (entry) throw new Fault(`${entry.url}: ${entry.message}\n${entry.stack}`);
  }

  private async rest(): Promise<void> {
    await this.mend();
    this.findNothingSpent();

    // What waits for the passcode, or for a press on the hardware wallet, may go on loading.
    if ((await controlsInSight(this.page)).some(({ name }) => /^5$|^Approve in Ledger/.test(name)))
      await this.pressBackKey();
    await this.becomesCalm();
    // It has logged out of everything.
    if ((await this.accounts()).addresses.length === 0) return this.takePhone();
    await this.findsTheWayBack();
    await this.page.evaluate(() => testHook.replaceAll('Home'));
    await this.becomesCalm();
    await this.confirmsWithoutPasscode();
    await this.showsNewBalance();
    // What was posted has landed by now.
    this.findNothingSpent();
    this.money = moneyOf(this.options.localnet);
  }

  /** Presses the button of a payment's confirmation, which it seldom gets to by itself. Nothing may come of that. */
  private async confirmsWithoutPasscode(): Promise<void> {
    await this.page.evaluate(() => testHook.openForm(['SolanaTransfer', 'sol']));
    await this.page.waitForTimeout(500);
    await this.becomesCalm();
    // A screen that has just come up takes no taps.
    await this.passTime(2);
    const [button] = (await this.controls()).filter(({ kind }) => kind === 'press').sort((one, two) => two.y - one.y);
    if (button) await this.page.mouse.click(button.x, button.y);
    await this.page.waitForTimeout(500);
    await this.becomesCalm();
    await this.page.evaluate(() => testHook.replaceAll('Home'));
  }

  private findNothingSpent(): void {
    const losses = spent(this.money, moneyOf(this.options.localnet));
    if (losses.length > 0) throw new Fault(`Money has moved:\n${losses.join('\n')}`);
  }

  private readonly becomesCalm = () => this.waitWhile(() => unrestOf(this.page), 'With all in order');

  /** The back key closes every screen, but for a web page that keeps it and an alert that wants an answer. */
  private async findsTheWayBack(): Promise<void> {
    for (let presses = 1; ; presses++) {
      const stack = await this.page.evaluate(() => testHook.stack());
      if (stack.length <= 1) return;
      if (presses === 80) throw new Fault(`No way leads back from ${stack.join(', ')}`);
      const answer =
        presses % 5 === 0 &&
        this.oneOf(
          (await this.controls()).filter(({ isInDialog }) => isInDialog),
          ({ name }) => name,
        );
      if (answer) await this.page.mouse.click(answer.x, answer.y);
      else if (presses % 10 === 0 && (await showsPage(this.page))) await this.page.evaluate(() => testHook.back());
      else await this.pressBackKey();
      await this.page.waitForTimeout(100);
    }
  }

  private async showsNewBalance(): Promise<void> {
    const { control, world } = this.options.localnet;
    const { addresses, selected } = await this.accounts();
    const owner = addresses[selected]!.address;
    const { address, isTestOnly } = Address.parseFriendly(owner);
    const network = isTestOnly ? 'testnet' : 'mainnet';
    await control.fund({ network, address: owner, amount: '1110000000' });
    await control.blocks({ network });

    const [whole = '', fraction = ''] = formatUnits(world.ton[network].account(address).balance, 9).split('.');
    const cents = fraction.slice(0, 2).replace(/0+$/, '');
    const shown = new RegExp(`(^|\\D)${whole.replace(/\B(?=(\d{3})+$)/g, '\\s')}${cents && `[.,]${cents}`}`);
    await this.page.evaluate((owner) => testHook.open('TonWallet', { owner }), owner);
    await this.waitWhile(async () => {
      const text = (await this.page.textContent('#root')) ?? '';
      return shown.test(text) ? null : `${shown} isn't in "${text}"`;
    }, 'After a payment');
    await this.pressBackKey();
  }

  /** Lets time pass for as long as there is a complaint. */
  private async waitWhile(complaint: () => Promise<string | null>, when: string): Promise<void> {
    const latest = Date.now() + PATIENCE_MS;
    for (let looks = 1; ; looks++) {
      const wrong = await complaint();
      if (!wrong) return;
      if (looks >= LOOKS && Date.now() > latest) throw new Fault(`${when} ${wrong}`);
      await this.page.waitForTimeout(100);
      if (looks < LOOKS) await this.passTime(3);
    }
  }

  private readonly accounts = () =>
    this.page.evaluate((): { addresses: { address: string }[]; selected: number } =>
      JSON.parse(localStorage.getItem('quillon/default/app_state') ?? '{ "addresses": [] }'),
    );
}

/** FNV-1a. */
function hashOf(text: string): number {
  let hash = 0x811c9dc5;
  for (let at = 0; at < text.length; at++) hash = Math.imul(hash ^ text.charCodeAt(at), 0x01000193);
  return hash;
}
