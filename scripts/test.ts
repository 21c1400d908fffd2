import { needChromium } from './chromium';
import { browser, lint, phones, runSteps, types, unit } from './steps';

needChromium();
const withPhones = process.argv.includes('--phones');
await runSteps([lint, types, unit], [browser], withPhones ? [phones] : []);
