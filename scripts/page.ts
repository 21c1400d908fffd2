/*
 * Serves the one test page named on the command line; a name that is missing or unknown prints the
 * choices and exits with 1.
 */
import './endWithParent';
import { pageNames } from './bundle';
import { servePage } from './servePages';

const [name = '', port = '8090'] = process.argv.slice(2);
const names = await pageNames();
if (!names.includes(name)) {
  console.log(`npm run page NAME [PORT], with one of: ${names.join(', ')}`);
  process.exit(1);
}
const served = await servePage(name, Number(port));
console.log(`${served.url}/${name}   (reload to see changes, Ctrl-C to end)`);
