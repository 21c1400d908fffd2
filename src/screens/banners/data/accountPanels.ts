import type { NuvelaAppParams } from '@/navigation/params/card';
import type { GeneralNuvelaAccount } from '@/sync/card/cardRecords';

/** An account's page with one of its panels open. */
export const accountPanel = (id: string, panel: 'iban' | 'deposit'): NuvelaAppParams => ({
  type: 'path',
  path: `/account/${encodeURIComponent(id)}?${panel}-open=true`,
  query: {},
});

type Dated = Pick<GeneralNuvelaAccount, 'id' | 'createdAt' | 'cryptoCurrency'>;

/** An account without a date counts as older than all others. */
export function newestUsdtAccount(accounts: readonly Dated[] = []): Dated | undefined {
  const timeOf = ({ createdAt }: Dated) => Date.parse(createdAt ?? '') || 0;
  return accounts
    .filter(({ cryptoCurrency }) => cryptoCurrency?.ticker === 'USDT')
    .sort((a, b) => timeOf(b) - timeOf(a))[0];
}
