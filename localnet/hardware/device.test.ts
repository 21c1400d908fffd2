/*
 * Drives a TestDevice with commands in hex and compares its answers and screens with what is
 * expected. Each play makes a fresh device, so no half-sent request or switch passes from one case
 * to the next. Several refusals are made by editing a recorded transfer at a fixed place, so they
 * depend on the byte layout that readTransfer expects. The command helper computes the length byte
 * from the data, which leaves only the intended mistake in such a case.
 */
import { expect, test } from 'vitest';
import { fromHex, toHex } from '@/ton/bytes';
import { TestDevice } from './device';
import { hardwareAccounts, models } from './models';
import recorded from './recorded.json' with { type: 'json' };
import type { Screen } from './signing';

/**
 * One count byte, then six elements of four bytes, each with its top bit set: 8000002c is 44 and
 * 8000025f is 607.
 */
const path = '068000002c8000025f80000000800000008000000080000000';
const zero = 'EQAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAM9c';

type Example = keyof typeof recorded;
const commandsOf = (name: Example) => recorded[name].map(([command]) => command!);
/**
 * Ten hex digits are the five bytes of the head. Only the last command is taken, so this suits
 * requests that fit one chunk.
 */
const requestOf = (name: Example) => commandsOf(name).at(-1)!.slice(10);
const command = (head: string, data = '') => `${head}${(data.length / 2).toString(16).padStart(2, '0')}${data}`;
const transfer = (request: string) => [command('e0060003', path), command('e0060000', request)];
const plain = requestOf('a transfer without a body');

function play(commands: string[], switches: Partial<TestDevice> = {}, approve = true) {
  const device = Object.assign(new TestDevice(models.nano.phrase), switches);
  const screens: Screen[] = [];
  // The push returns the new length, at least 1, so the screen is noted and the result is still
  // that of approve.
  const decide = (screen: Screen) => screens.push(screen) > 0 && approve;
  return { answers: commands.map((one) => toHex(device.exchange(fromHex(one), decide))), screens };
}

test('the phrase gives the known addresses', () => {
  const { first, second, testnet } = hardwareAccounts;
  expect([
    first.wallet.address.toString({ bounceable: false }),
    second.wallet.address.toString({ bounceable: false }),
    testnet.wallet.address.toString({ bounceable: false, testOnly: true }),
  ]).toEqual([
    'UQDWey_FGPhd3phmerdVXi-zUIujfyO4-29y_VT1yD0meY1n',
    'UQDTWhrwleGugQz-WAJmEQ1GJ-Fix6DsfhwqASR0uqTvW9-g',
    '0QAgp_cK83yEIVYKbQNQ-k1snFqCCfELb7PT2hbbGvRBbCOH',
  ]);
});

test.each(Object.keys(recorded) as Example[])('answers %s as recorded', (name) => {
  const blindSigning = name === 'small commands' || name === 'a blind transfer';
  expect(play(commandsOf(name), { blindSigning }).answers).toEqual(recorded[name].map(([, answer]) => answer));
});

test('shows what the bytes say', () => {
  const shown = (commands: string[]) =>
    play(commands).screens.map(({ title, lines }) => [title, ...lines.flat()].join(' | '));
  expect(shown(commandsOf('a comment'))).toEqual([`Transfer | Amount | 0.1 TON | To | ${zero} | Comment | test`]);
  expect(shown(commandsOf('a jetton transfer'))[0]).toContain(`Jetton wallet | ${zero} | Jetton units | 100 |`);
  expect(shown(transfer(`${plain.slice(0, -8)}80000000`))[0]).toContain('All your TON');
  expect(shown([command('e0050101', path)])[0]).toContain('Address | 0QDWey_F');
  expect(shown(commandsOf('small commands'))).toEqual([]);
});

const [opening, middle] = commandsOf('a transfer in two chunks') as [string, string];
/**
 * Turns the top byte of the query id from 00 into 40, which sets bit 62 and leaves the body's hash
 * as it was.
 */
const highQueryId = commandsOf('a transfer in two chunks').map((one) => one.replace('950100', '950140'));

// The edits count from the end of a plain transfer, whose last five bytes are bounce, send mode
// and the flags of state init, body and hint. So 0201000000 in place of them puts 2 into the
// bounce flag, and 01000000000000 in place of the last byte is a hint of kind 0 and length 0 where
// no body came.
test.each<[string, string[], string, Partial<TestDevice>?]>([
  ['a blind transfer', commandsOf('a blind transfer'), 'bd00'],
  ['a hint of an unknown kind', transfer(requestOf('a comment').replace('000000000004746', '000000090004746')), 'bd00'],
  ['a hint that lies', transfer(requestOf('a comment').replace(/74$/, '75')), 'b010'],
  ['a hint without a body', transfer(`${plain.slice(0, -2)}01000000000000`), 'b010'],
  ['a byte too many', transfer(`${plain}00`), 'b010'],
  ['a byte too few', transfer(plain.slice(0, -2)), 'b010'],
  ['a flag of 2', transfer(`${plain.slice(0, -10)}0201000000`), 'b010'],
  ['the test-only bit on the silent key', [command('e0050001', path)], '6a86'],
  ['a path of another coin', [command('e0050000', path.replace('025f', '003c'))], 'b0bd'],
  ['a path cut short', [command('e0050000', path.slice(0, -2))], '6a87'],
  ['a wrong length byte', ['e003000001'], '6a87'],
  ['an empty chunk', [opening, command('e0060000')], '6a87'],
  ['chunk bits 01', [command('e0060001', path)], '6a86'],
  ['a chunk without its first', [command('e0060000', plain)], 'b007'],
  ['a chunk after a key command', [opening, command('e0050000', path), command('e0060000', plain)], 'b007'],
  ['511 bytes', [opening, middle, middle, command('e0060000', '00')], 'b004'],
  ['a long proof payload', [command('e0080100', `${path}00${'00'.repeat(8 + 129)}`)], 'b00b'],
  ['data for nobody', [command('e0090003', path), command('e0090000', `54b58535${'00'.repeat(45)}`)], 'b011'],
  ['an unknown instruction', ['e07f000000'], '6d00'],
  ['an unknown class', ['a003000000'], '6e00'],
  ['while locked', ['e003000000'], '5515', { locked: true }],
  ['while the app is closed', ['e003000000'], '6d00', { appOpen: false }],
])('refuses %s without asking', (_, commands, status, switches) => {
  // Only the last answer is compared, as the chunks before it are accepted. No screen may have
  // come up at any step.
  const { answers, screens } = play(commands, switches);
  expect([answers.at(-1), screens]).toEqual([status, []]);
});

test('version 2.8.0 loses the highest bits of a query id', () => {
  // The body's hash equals the hash of the id without them.
  expect(play(highQueryId).answers.at(-1)).toBe('b010');
  expect(play(highQueryId, { version: '2.8.0' }).answers.at(-1)).toMatch(/9000$/);
});

test("the owner's refusal has no data, and the home screen names itself", () => {
  expect(play(transfer(plain), {}, false).answers).toEqual(['9000', '6985']);
  // After 01 comes the length 05, then BOLOS in ASCII.
  expect(play(['b001000000'], { appOpen: false }).answers[0]).toMatch(/^0105424f4c4f53/);
});
