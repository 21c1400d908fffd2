/*
 * Lists the open card accounts of the owner under a heading, each as a row that leads to the
 * card's pages. A tap on a row closes the chooser and opens that account's deposit page, and a tap
 * on its warning opens the creation page instead.
 */
import { t } from '@/i18n/t';
import type { NuvelaAppParams } from '@/navigation/params/card';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useOpenAccounts } from '@/sync/card/useOpenAccounts';
import { ListHeading } from '@/ui/sections/ListHeading';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { NuvelaAccountItem, NuvelaItemContentType } from '../../../card/accounts/components/NuvelaAccountItem';
import type { Holder } from '../../../card/accounts/data/holder';
import { useOpenCardPage } from '../../../card/data/openCardPage';
import { useReadiness } from '../../../card/data/readiness';

/** The chooser's section in cards mode. */
export function CardAccounts({ owner, isLedger }: Holder) {
  const theme = useTheme();
  const { goBack } = useTypedNavigation();
  const accounts = useOpenAccounts(owner);
  const openPage = useOpenCardPage(isLedger);
  const isReady = useReadiness(owner).forActions;
  // Without accounts the heading goes too. The hooks stand above this return because React needs
  // them to run in the same order in each render.
  if (accounts.length === 0) return null;

  // The chooser closes first: in the other order `goBack` could close the page just opened.
  const leaveFor = (target: NuvelaAppParams) => {
    goBack();
    openPage(target, { isReady });
  };
  return (
    <>
      <ListHeading title={t('products.nuvela.accounts.title')} />
      {accounts.map((account) => (
        <NuvelaAccountItem
          key={account.id}
          owner={owner}
          account={account}
          content={{ type: NuvelaItemContentType.NAVIGATION }}
          hideCardsIfEmpty
          onOpen={() =>
            leaveFor({ type: 'path', path: `/account/${encodeURIComponent(account.id)}?deposit-open=true`, query: {} })
          }
          onWarningClick={() => leaveFor({ type: 'create' })}
          itemStyle={{ backgroundColor: theme.surfaceOnElevation }}
        />
      ))}
    </>
  );
}
