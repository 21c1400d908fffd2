import { beginCell } from '@/ton/cell/Builder';
import { addressText, networkInPath } from '../requests';
import { service } from '../service';
import { contractAddress } from '../ton/account';
import { dollarMaster } from '../ton/genesis';
import { scriptedCode } from '../ton/scripted';

const data = beginCell().storeStringTail('gasless relay').endCell();
const relay = contractAddress(scriptedCode, data);

/** Pays the network fee of a transfer, and takes jettons for it. */
export const gasless = service({
  name: 'gasless',
  host: 'service',
  state: ({ ton }) => {
    for (const chain of Object.values(ton)) {
      chain.put({ address: relay, code: scriptedCode, data, balance: 1000n * 10n ** 9n });
    }
    return null;
  },
  routes: {
    'GET /gasless/:network/config': ({ parameters }) => {
      const network = networkInPath(parameters);
      return {
        gas_jettons: [{ master_id: addressText({ address: dollarMaster[network], network }) }],
        relay_address: addressText({ address: relay, network }),
      };
    },
  },
});
