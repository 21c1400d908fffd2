import { circles, lint, runSteps, types, unitOfChange } from './steps';

await runSteps([lint, types, circles, unitOfChange]);
