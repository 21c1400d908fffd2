/*
 * Shows the rows for coins and tokens as they look at home, while loading and where one is picked,
 * followed by the icons they are built from. Fixed balances and prices feed the rows through their
 * props, while a store with one wallet and a seeded query cache answer what the rows look up for
 * themselves. One piece of state records the picked row across the samples, so a choice in one of
 * them clears the choice in another.
 */
import { Provider } from 'jotai';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Currency } from '@/core/money/assets';
import { AssetsListItem } from '@/screens/products/components/rows/AssetsListItem';
import { CoinItem } from '@/screens/products/components/rows/CoinItem';
import { ExtraCurrencyProductItem } from '@/screens/products/components/rows/ExtraCurrencyProductItem';
import { JettonPlaceholder } from '@/screens/products/components/rows/JettonPlaceholder';
import { JettonProductItem } from '@/screens/products/components/rows/JettonProductItem';
import { SolanaTokenProduct } from '@/screens/products/components/rows/SolanaTokenProduct';
import { SolanaWalletProduct } from '@/screens/products/components/rows/SolanaWalletProduct';
import { SpecialJettonProduct } from '@/screens/products/components/rows/SpecialJettonProduct';
import { TonProductComponent } from '@/screens/products/components/rows/TonProductComponent';
import { queries } from '@/sync/cache/queries';
import { queryClient } from '@/sync/cache/queryClient';
import { builtInMasters } from '@/sync/jettons/builtIn';
import type { JettonFull } from '@/sync/jettons/hintsFull';
import type { JettonMasterState } from '@/sync/jettons/masterState';
import { XAUT0MintAddress } from '@/sync/jettons/solanaTokens';
import type { SolanaTokenBalance } from '@/sync/solana/useSolanaTokens';
import { Address } from '@/ton/address';
import { AssetViewType } from '@/ui/assets/assetViewType';
import { ChainIcon } from '@/ui/assets/ChainIcon';
import { CoinIcon } from '@/ui/assets/CoinIcon';
import { JettonIcon } from '@/ui/assets/JettonIcon';
import { SwipeIcon } from '@/ui/assets/SwipeIcon';
import { Tag } from '@/ui/assets/Tag';
import { chains } from '@/ui/logos/coins';
import { OnSheet } from '@/ui/theme/OnSheet';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Sample } from './Sample';
import { samplePicture } from './samplePicture';
import { walletAddress as owner, useOneWallet } from './useOneWallet';

/**
 * A token from the built-in list, against which the next address plays the one made up from a
 * repeated byte. The assertion relies on that list having at least one entry.
 */
const known = builtInMasters.mainnet[0]!;
const unknown = new Address(0, new Uint8Array(32).fill(9)).toString();

/**
 * Builds a token holding. The balance is a string of base units with 9 decimals, so '250000000000'
 * is 250 tokens, worth 87.5 dollars at 0.35. Leaving out usd gives no price at all, which differs
 * from a price of 0. A picture is set just for the built-in address; other tokens get an empty
 * one.
 */
const hint = (name: string, symbol: string, balance: string, usd?: number, address = unknown): JettonFull => ({
  balance,
  price: usd === undefined ? undefined : { prices: { USD: usd } },
  walletAddress: { address: unknown, isScam: false, isWallet: true },
  jetton: { address, name, symbol, decimals: 9, image: address === known ? samplePicture : '', verification: 'none' },
});
const coffee = hint('Coffee Club', 'BEAN', '250000000000', 0.35, known);
/**
 * Carries a well-known name and symbol at an address that is not the built-in one used here, and
 * has neither price nor picture: 5,000 tokens of no stated worth.
 */
const scam = hint('Tether USD', 'USD₮', '5000000000000');
/**
 * Tests the width of a row from both sides, with a long name and a balance of
 * 9,876,543,210.123456789. Its base units exceed what a number holds exactly, which is why
 * balances stay strings.
 */
const long = hint('A token whose name takes more than the row has', 'LONGSYMBOL', '9876543210123456789', 1234.5);

/**
 * An extra currency brings its own decimals, 8 here and not 9, so this amount is 15.
 */
const taler = { amount: '1500000000', preview: { id: 100, symbol: 'TALER', decimals: 8 } };
const gold: SolanaTokenBalance = {
  address: XAUT0MintAddress,
  symbol: 'XAUT0',
  name: 'Tether Gold',
  amount: '1234567',
  logoURI: samplePicture,
};

/**
 * One side of a pool. The const assertion keeps type as the literal 'jetton' and not a general
 * string, which the assets list below needs to tell its members apart.
 */
const half = (address: string) =>
  ({
    type: 'jetton',
    address,
    metadata: { name: '', symbol: '', image: { preview256: samplePicture, blurhash: '' } },
  }) as const;
/**
 * A pool share with no picture of its own, made of the native coin and one token, so its icon has
 * two assets to draw from.
 */
const share: JettonMasterState = {
  address: unknown,
  name: 'Share',
  symbol: 'LP',
  assets: [{ type: 'native' }, half(unknown)],
};

/**
 * For rows that need a handler to show their action or selection, where the press itself has no
 * effect to show.
 */
const nothing = () => {};

/** The rows of coins and tokens, at home and where one is picked. */
export function Assets() {
  const theme = useTheme();
  // Rows on a raised surface read the same surfaceOnBg field, so a copy of the theme puts the
  // raised colour under that name. The spread leaves the shared theme object as it was.
  const raised = { ...theme, surfaceOnBg: theme.surfaceOnElevation };
  // Holds 'ton', 'jetton' or 'extra' from the transfer sample, or a token's name from the joined
  // rows. Each row compares it with its own value, so no more than one of them is selected. The
  // list row is the exception in form: it takes an address or null instead of a boolean.
  const [picked, setPicked] = useState<string>('ton');
  // A state initialiser serves as a step that runs on the first render, before the rows are
  // rendered and read the cache. An effect would come after their first render, and they would
  // miss the entry at first. The built-in token is listed as able to pay for gas, so the coffee
  // row is covered by it and the made-up ones are not.
  useState(() =>
    queryClient.setQueryData(queries.jettons.gaslessConfig('mainnet'), {
      gas_jettons: [{ master_id: known }],
      relay_address: unknown,
    }),
  );
  // Spread before a row's own props, so the rows further down can replace the name, the currency
  // or the theme and keep the rest.
  const coin = { theme, name: 'REZA', symbol: 'REZA', description: 'REZA saving account', currency: Currency.Ton };
  // Selection by token name, so the text compared here has to stay equal to the name given to the
  // coffee token above. The object is made anew on each render and therefore sees the current
  // choice.
  const pick = {
    onSelect: ({ jetton }: JettonFull) => setPicked(jetton.name),
    selectedFn: () => picked === 'Coffee Club',
  };
  // The provider hands the rows a store of their own, so their atoms read the single wallet and
  // not the store outside. The hooks called above run outside it. Near the end, the pictures walk
  // all of Currency and chains, so a new entry in either shows up without an edit here.
  return (
    <Provider store={useOneWallet()}>
      <Sample name="At home">
        <TonProductComponent theme={theme} address={owner} testOnly={false} />
        <SpecialJettonProduct theme={theme} address={owner} testOnly={false} />
        <SolanaWalletProduct theme={theme} address="4Nd1m" />
        <SolanaTokenProduct theme={theme} token={gold} address="4Nd1m" />
        <CoinItem {...coin} balance={1_234_567_890_000_000n} priceNano={1_234_567_890_000_000n} />
        <JettonProductItem
          card
          hint={coffee}
          owner={owner}
          rightAction={nothing}
          rightActionIcon={<SwipeIcon name="hide" />}
          rightActionLabel="common.hideWithName"
        />
        <JettonProductItem card hint={scam} owner={owner} />
        <JettonProductItem card hint={long} owner={owner} />
        <JettonProductItem card hint={coffee} owner={owner} description="Ethena USDe" />
        <ExtraCurrencyProductItem card currency={taler} />
      </Sample>
      <Sample name="While it is being read">
        <JettonPlaceholder card hint={coffee} owner={owner} />
      </Sample>
      <Sample name="Picking what to send">
        <CoinItem
          {...coin}
          theme={raised}
          balance={12_500_000_000n}
          viewType={AssetViewType.Transfer}
          isSelected={picked === 'ton'}
          onPress={() => setPicked('ton')}
        />
        <SolanaTokenProduct
          theme={raised}
          token={gold}
          address="4Nd1m"
          onSelect={nothing}
          viewType={AssetViewType.Transfer}
        />
        <OnSheet>
          <AssetsListItem
            hint={coffee}
            owner={owner}
            onSelect={() => setPicked('jetton')}
            selected={picked === 'jetton' ? Address.parse(known) : null}
            isTestnet={false}
            jettonViewType={AssetViewType.Transfer}
          />
          <ExtraCurrencyProductItem
            card
            currency={taler}
            jettonViewType={AssetViewType.Transfer}
            selectParams={{ onSelect: () => setPicked('extra'), selectedFn: () => picked === 'extra' }}
          />
        </OnSheet>
      </Sample>
      <Sample name="Picking what to receive, or to swap">
        <CoinItem {...coin} theme={raised} withArrow />
        <CoinItem
          {...coin}
          theme={raised}
          name="USDT"
          currency={Currency.UsdTon}
          blockchain="tron"
          tag="TRC20"
          withArrow
        />
        <CoinItem {...coin} theme={raised} name="Bitcoin" currency={Currency.Btc} isPressable={false} />
      </Sample>
      <Sample name="Joined rows" style={styles.joined}>
        <JettonProductItem
          first
          hint={coffee}
          owner={owner}
          selectParams={pick}
          jettonViewType={AssetViewType.Receive}
        />
        <JettonProductItem last hint={scam} owner={owner} selectParams={{ hideSelection: true }} />
      </Sample>
      <Sample name="Pictures" row>
        {[72, 46].map((size) => (
          <JettonIcon
            key={size}
            size={size}
            jetton={{ address: known, name: '', symbol: '', originalImage: samplePicture }}
            theme={theme}
            isTestnet={false}
          />
        ))}
        <JettonIcon size={72} jetton={share} theme={theme} isTestnet={false} backgroundColor={theme.surfaceOnBg} />
        {Object.values(Currency).map((type) => (
          <CoinIcon key={type} type={type} />
        ))}
        {Object.keys(chains).map((name) => (
          <ChainIcon key={name} blockchain={name} size={21} />
        ))}
        <View style={styles.tag}>
          <Tag tag="ERC20" theme={theme} />
        </View>
      </Sample>
    </Provider>
  );
}

/**
 * Without a gap, the first and last rows touch and can be seen as one joined block. The row
 * direction lets the tag keep its own width, where a column would stretch it across.
 */
const styles = StyleSheet.create({
  joined: { gap: 0 },
  tag: { flexDirection: 'row' },
});
