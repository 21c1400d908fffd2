import { lint, runSteps, types, unit } from './steps';

await runSteps([lint, types, unit]);
