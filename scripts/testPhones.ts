/*
 * Runs the phone steps whole when no name is given, else narrows each to the test files of that
 * name.
 */
import { readdir } from 'node:fs/promises';
import { phoneBuilds, phoneCode, runSteps, type Step } from './steps';

const [wanted] = process.argv.slice(2);
if (!wanted) await runSteps([phoneBuilds], [phoneCode]);

// Both runners may have a file of that name.
const steps: Step[][] = [];
const names = new Set<string>();
for (const [folder, step] of Object.entries({ builds: phoneBuilds, jest: phoneCode })) {
  for (const file of await readdir(`phones/${folder}`)) {
    // `Card.test.tsx` gives `Card`; a file of another pattern gives undefined, and so isn't listed
    // in the usage text.
    const name = /^(.*)\.test\.tsx?$/.exec(file)?.[1];
    if (name === wanted) steps.push([{ ...step, args: [...step.args, `phones/${folder}/${file}`] }]);
    if (name) names.add(name);
  }
}
if (steps.length > 0) await runSteps(...steps);
console.log(`npm run test:phones [NAME], with one of: ${[...names].join(', ')}`);
process.exit(1);
