/*
 * Gathers the wallet's coins, Solana tokens and savings jettons into one list of tagged items and
 * hands it to `CollapsibleCards`, together with a function that draws an item and one that draws
 * the section's face. The list is built again at each drawing from what the hooks answer. The
 * total doesn't come from that list: `SavingsFace` asks balance hooks of its own, so hiding or
 * reordering rows leaves it as it is. For a Ledger wallet the Solana wallet's row and the Solana
 * part of the total are left out.
 */
import { useIsRestoring } from '@tanstack/react-query';
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import { sumOf } from '@/core/money/amounts';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useSavingsBalance } from '@/sync/balances/useSavingsBalance';
import type { JettonFull } from '@/sync/jettons/hintsFull';
import { guardedSolanaTokens } from '@/sync/jettons/solanaTokens';
import { type SavingsJetton, useDisplayableJettons } from '@/sync/jettons/useDisplayableJettons';
import { useSolanaSavingsBalance } from '@/sync/solana/useSolanaSavingsBalance';
import { type SolanaTokenBalance, useSolanaTokens } from '@/sync/solana/useSolanaTokens';
import type { Address } from '@/ton/address';
import { AssetViewType } from '@/ui/assets/assetViewType';
import { ASSET_ITEM_HEIGHT } from '@/ui/components/assetItemHeight';
import { groups } from '@/ui/logos/coins';
import { CollapsibleCards } from '@/ui/sections/CollapsibleCards';
import type { LimitConfig } from '@/ui/sections/limitConfig';
import { SectionFace } from '@/ui/sections/SectionFace';
import { SectionTotal } from '@/ui/sections/SectionTotal';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { JettonProductItem } from './rows/JettonProductItem';
import { SolanaTokenProduct } from './rows/SolanaTokenProduct';
import { SolanaWalletProduct } from './rows/SolanaWalletProduct';
import { SpecialJettonProduct } from './rows/SpecialJettonProduct';
import { TonProductComponent } from './rows/TonProductComponent';

/**
 * The tag picks the row in `renderItem`, and only tokens and jettons carry data of their own. A
 * new tag needs a case there too.
 */
type Item =
  | { type: 'ton' | 'special' | 'solana' | 'blank' }
  | { type: 'solanaToken'; token: SolanaTokenBalance }
  | { type: 'jetton'; hint: SavingsJetton };

interface SavingsProductProps {
  address: Address;
  isLedger?: boolean;
  /** Of the wallet: its Solana companion has the same key. */
  pubKey: Uint8Array;
}

/** A list made while drawing would be another one each time, and its rows would be too. */
const none: readonly never[] = [];

/** For the moment until the saved answers are back: they may make a stack of cards, and rows would be drawn in vain. */
const blank: Item[] = [{ type: 'blank' }];

/**
 * A null balance passes, so that jetton keeps its row. Otherwise the balance is read as whole base
 * units: "0" is dropped and "1" stays, while text such as "1.5" would make `BigInt` throw.
 */
const isHeld = ({ balance }: JettonFull) => balance === null || BigInt(balance) > 0n;
/**
 * True just for a Solana token outside the guarded set. Jettons and the fixed rows count as
 * familiar, whatever they are.
 */
const isStrange = (item: Item) => item.type === 'solanaToken' && !guardedSolanaTokens.has(item.token.address);
const limit: LimitConfig = { maxItems: 10, fullList: { type: 'jettons' } };
/**
 * Spread from `limit`, so both kinds of wallet share the maximum of 10 and differ in where the
 * full list leads.
 */
const ledgerLimit: LimitConfig = { ...limit, fullList: { type: 'jettons', isLedger: true } };

/** What the wallet holds in coins, dollars and savings jettons, with its total. */
export const SavingsProduct = memo(function Savings({ address, isLedger, pubKey }: SavingsProductProps) {
  const theme = useTheme();
  const { isTestnet } = useNetwork();
  const { navigateJettonWallet } = useTypedNavigation();
  const solanaAddress = solanaAddressFromPublicKey(pubKey);
  // Until there is an answer the list goes on without tokens, and the other rows needn't wait for
  // it.
  const solanaTokens = useSolanaTokens(solanaAddress, isLedger) ?? none;
  const { savings } = useDisplayableJettons(address);
  const isRestoring = useIsRestoring();

  // A fresh array, so the sort below may reorder it in place. That sort is stable and moves only
  // strange tokens to the end. With 3 fixed rows, 6 tokens of which 2 are strange, and 3 jettons
  // there are 12 items: the strange ones become the 11th and 12th, behind the jettons. With 10 or
  // fewer the order stays as written here.
  const items: Item[] = [
    { type: 'ton' },
    { type: 'special' },
    ...(isLedger ? [] : [{ type: 'solana' } as const]),
    ...solanaTokens.map((token) => ({ type: 'solanaToken', token }) as const),
    ...savings.filter(isHeld).map((hint) => ({ type: 'jetton', hint }) as const),
  ];
  // The last of many have no row here, and strangers can send any number of tokens.
  if (items.length > limit.maxItems) items.sort((one, other) => Number(isStrange(one)) - Number(isStrange(other)));

  const owner = address.toString({ testOnly: isTestnet });
  const openJetton = ({ jetton, walletAddress }: JettonFull) =>
    navigateJettonWallet({ owner, master: jetton.address, wallet: walletAddress.address, isLedger });
  // `forceBalance` keeps the amount and its worth at the end of a jetton's row, where a picker
  // would have a selection mark. `onSelect` makes a tap open the jetton's own screen in place of a
  // transfer.
  const selectParams = { forceBalance: true, onSelect: openJetton };

  // Each element brings its own key. The fixed rows use their tag, the others the address of the
  // token or of the jetton's master, so a row keeps its state when the sort moves it.
  const renderItem = (item: Item) => {
    switch (item.type) {
      case 'blank':
        return <View key="blank" style={[styles.blank, { backgroundColor: theme.surfaceOnBg }]} />;
      case 'ton':
        return (
          <TonProductComponent key="ton" theme={theme} address={address} testOnly={isTestnet} isLedger={isLedger} />
        );
      case 'special':
        return (
          <SpecialJettonProduct
            key="special"
            theme={theme}
            address={address}
            testOnly={isTestnet}
            isLedger={isLedger}
          />
        );
      case 'solana':
        return <SolanaWalletProduct key="solana" theme={theme} address={solanaAddress} />;
      case 'solanaToken':
        return <SolanaTokenProduct key={item.token.address} theme={theme} token={item.token} address={solanaAddress} />;
      // `last` on each jetton leaves out the divider that `JettonRow` would otherwise draw below
      // it.
      case 'jetton':
        return (
          <JettonProductItem
            key={item.hint.jetton.address}
            last
            hint={item.hint}
            description={item.hint.description}
            owner={address}
            jettonViewType={AssetViewType.Default}
            ledger={isLedger}
            selectParams={selectParams}
          />
        );
    }
  };

  return (
    <CollapsibleCards
      title={t('products.savings')}
      items={isRestoring ? blank : items}
      renderItem={renderItem}
      renderFace={() => <SavingsFace address={address} isLedger={isLedger} solanaAddress={solanaAddress} />}
      theme={theme}
      limitConfig={isLedger ? ledgerLimit : limit}
    />
  );
});

function SavingsFace({
  address,
  solanaAddress,
  isLedger,
}: {
  address: Address;
  solanaAddress: string;
  isLedger?: boolean;
}) {
  const theme = useTheme();
  const { totalBalance } = useSavingsBalance(address);
  const solana = useSolanaSavingsBalance(solanaAddress, isLedger)?.solAssets;
  // For a Ledger wallet the Solana part is left out even if the hook has an answer, to agree with
  // the list, which has no Solana wallet row there. `solana` is undefined as long as its hook has
  // nothing.
  const total = isLedger ? totalBalance : sumOf([totalBalance, solana]);
  return (
    <SectionFace
      theme={theme}
      picture={groups.savings}
      title={t('products.savings')}
      end={<SectionTotal amount={total} priceUSD={1} />}
    />
  );
}

const styles = StyleSheet.create({
  blank: { height: ASSET_ITEM_HEIGHT, borderRadius: 20 },
});
