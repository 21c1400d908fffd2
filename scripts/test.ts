import { needChromium } from './chromium';
import { browser, bytecode, lint, phoneBuilds, phoneCode, runSteps, types, unit } from './steps';

needChromium();
const withBytecode = process.argv.includes('--bytecode');
await runSteps([lint, types, unit], [phoneBuilds], [phoneCode], [browser], withBytecode ? [bytecode] : []);
