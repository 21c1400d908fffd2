import { readdir } from 'node:fs/promises';
import { phoneBuilds, phoneCode, runSteps } from './steps';

const [wanted] = process.argv.slice(2);
if (!wanted) await runSteps([phoneBuilds], [phoneCode]);

// One file, of whichever runner has it.
const steps = { builds: phoneBuilds, jest: phoneCode };
const names: string[] = [];
for (const [folder, step] of Object.entries(steps)) {
  for (const file of await readdir(`phones/${folder}`)) {
    const name = /^(.*)\.test\.tsx?$/.exec(file)?.[1];
    if (name === wanted) await runSteps([{ ...step, args: [...step.args, `phones/${folder}/${file}`] }]);
    if (name) names.push(name);
  }
}
console.log(`npm run test:phones [NAME], with one of: ${names.join(', ')}`);
process.exit(1);
