import { phoneBuilds, phoneCode, runSteps } from './steps';

await runSteps([phoneBuilds], [phoneCode]);
