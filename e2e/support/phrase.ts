import { Address } from '@/ton/address';

/** A phrase whose wallets begin with EQDSLOFV… (V5R1) and EQAYZ-rc… (V4R2). */
export const phrase =
  'hospital stove relief fringe tongue always charge angry urge sentence again match ' +
  'nerve inquiry senior coconut label tumble carry category beauty bean road solution';

/** The V4 wallet that it opens. */
export const phraseWallet = Address.parse('EQAYZ-rchbaHK4IUkCvcyl3V8spcAnO8IBRCNvS3are-CeFV');
