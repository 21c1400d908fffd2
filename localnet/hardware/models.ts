import { numberedAccount } from './keys';

/** The two devices of the local network. Everybody knows their phrases: they must never hold money. */
export const models = {
  nano: {
    name: 'Nano X 5A1C',
    productName: 'Ledger Nano X',
    phrase:
      'glory promote mansion idle axis finger extra february uncover one trip resource lawn turtle enact monster seven myth punch hobby comfort wild raise skin',
  },
  flex: { name: 'Flex 77B0', productName: 'Ledger Flex', phrase: `${'abandon '.repeat(23)}art` },
};

export type DeviceId = keyof typeof models;
export const deviceIds = ['nano', 'flex'] as const satisfies DeviceId[];

/** The accounts of the first device that have money. */
export const hardwareAccounts = {
  first: numberedAccount(models.nano.phrase, 0),
  second: numberedAccount(models.nano.phrase, 1),
  testnet: numberedAccount(models.nano.phrase, 0, true),
};
