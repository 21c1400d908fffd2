/*
 * Prints three groups of results, each beside the number expected of it: what one key in the
 * comment redraws and requests, how often a large batch makes a confirmation read accounts, and
 * how payments end under faults. The seed comes from SEED, or is 1, and is printed so that a run
 * can be repeated.
 */
import '../scripts/browserSide';
import { row } from './shared/report';

const PAYMENTS = 3000;
const seed = Number(process.env.SEED ?? 1);

/**
 * Loaded at run time, so after the static import of browserSide has run.
 */
const { payUnderFaults } = await import('../src/testing/paymentsUnderFaults');
const { confirmationReads } = await import('./shared/confirmationReads');
const { typeIntoComment } = await import('./shared/typingComment');

row('', 'measured', 'expected');

const key = await typeIntoComment();
row('Sections drawn for a key typed into the comment', key.sections.join(' '), 'Comment Fees');
row('Requests for that key', key.requests.length, 0);

row('Account reads for 255 messages to 3 recipients', await confirmationReads(255), 4);

const calm = await payUnderFaults({ seed, count: 300, faultRate: 0 });
row('Posts for a payment without faults', (calm.posts / calm.signed).toFixed(2), 1);

const { counts, wrong } = await payUnderFaults({ seed, count: PAYMENTS });
console.log(`${PAYMENTS} payments under faults, seed ${seed}`);
for (const name of Object.keys(counts).sort()) row(`  ${name}`, counts[name]!);
row('  wrong reports', wrong.length, 0);
for (const line of wrong) console.log(`    ${line}`);
