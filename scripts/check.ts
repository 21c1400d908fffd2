import { unbuilt } from '@/app/unbuilt';
import { lint, runSteps, types, unit } from './steps';

const left: number = unbuilt.length;
if (left > 0) console.log(`${left} screens and services are named and still to be built`);
await runSteps([lint, types, unit]);
