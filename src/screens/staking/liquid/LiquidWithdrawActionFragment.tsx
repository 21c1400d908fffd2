/*
 * Offers two ways out of the liquid pool: exchanging daROD for TON, or asking the pool for a
 * withdrawal. The withdrawal form takes the place of this sheet, so going back from the form
 * doesn't lead here again.
 */
import { t } from '@/i18n/t';
import { fragment } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { ChoiceSheet } from '../components/ChoiceSheet';
import { replaceWithExchange } from '../data/pages';

/** Asks a member of the liquid pool how to leave it. */
export const LiquidWithdrawActionFragment = fragment(LiquidWithdrawAction);

function LiquidWithdrawAction() {
  const navigation = useTypedNavigation();
  return (
    <ChoiceSheet
      title={t('products.staking.unstakeLiquid.title')}
      message={t('products.staking.unstakeLiquid.message')}
      onSwap={() => replaceWithExchange(navigation, 'daROD', 'TON')}
      onWithdraw={() => navigation.navigateLiquidStakingTransfer({ action: 'withdraw' }, { replace: true })}
    />
  );
}
