import { needChromium } from './chromium';
import { browser, bytecode, circles, lint, phoneBuilds, phoneCode, runSteps, types, unit } from './steps';

needChromium();
const withBytecode = process.argv.includes('--bytecode');
await runSteps([lint, types, circles, unit], [phoneBuilds], [phoneCode], [browser], withBytecode ? [bytecode] : []);
