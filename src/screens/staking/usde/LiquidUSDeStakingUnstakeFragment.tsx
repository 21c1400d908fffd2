import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { fragment } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { ethenaConfig } from '@/sync/prices/usde';
import { ChoiceSheet } from '../components/ChoiceSheet';
import { replaceWithExchange } from '../data/pages';

/** Asks a holder of tsUSDe how to get USDe for them. */
export const LiquidUSDeStakingUnstakeFragment = fragment(LiquidUSDeStakingUnstake);

function LiquidUSDeStakingUnstake() {
  const { isTestnet } = useNetwork();
  const navigation = useTypedNavigation();
  const swap = () => {
    // The exchange trades the built-in tokens, whatever the configuration says.
    const { tsMinter, minter } = ethenaConfig(false);
    replaceWithExchange(navigation, tsMinter.toString(), minter.toString());
  };
  return (
    <ChoiceSheet
      title={t('products.staking.unstakeLiquidUsde.title')}
      message={t('products.staking.unstakeLiquidUsde.message')}
      onSwap={isTestnet ? undefined : swap}
      onWithdraw={() => navigation.navigateLiquidUSDeStakingTransfer({ action: 'unstake' })}
    />
  );
}
