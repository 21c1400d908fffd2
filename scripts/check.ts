import { lint, runSteps, types, unitOfChange } from './steps';

await runSteps([lint, types, unitOfChange]);
