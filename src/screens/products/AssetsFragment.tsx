/*
 * Lists the assets of one account on a sheet and passes the picked row to chooseAsset, together
 * with the route's params. The params and the route's name decide whose assets are listed, which
 * kinds, and what the header offers. The list hook gives no value while it is loading and an empty
 * list when there is nothing to pick, and the screen shows a spinner or a note accordingly. With
 * includeNuvela the rows also get section headings, each found by comparing a row with the one
 * before it, so the rows of a section have to lie side by side.
 */
import { useRoute } from '@react-navigation/native';
import { FlashList } from '@shopify/flash-list';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useSolanaSelectedAccount } from '@/core/appState/currentAddress';
import { useAccountOfKind } from '@/core/appState/useScreenAccount';
import { t } from '@/i18n/t';
import { fragment, useParams } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useHandBack } from '@/navigation/useHandBack';
import { isIos } from '@/platform/os';
import { AssetViewType } from '@/ui/assets/assetViewType';
import { SheetHeader } from '@/ui/components/SheetHeader';
import { Spinner } from '@/ui/components/Spinner';
import { renderStillScroll, StillWhileHidden } from '@/ui/components/StillWhileHidden';
import { LoadingNote } from '@/ui/feedback/WaitNote';
import { ListHeading } from '@/ui/sections/ListHeading';
import { OnSheet } from '@/ui/theme/OnSheet';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { PickableAssetRow } from './components/rows/PickableAssetRow';
import { chooseAsset } from './data/chooseAsset';
import { type PickableAsset, usePickableAssets } from './data/pickableAssets';

/** Lets the user pick what to send or to receive. */
export const AssetsFragment = fragment(AssetsScreen);

function AssetsScreen() {
  const params = useParams<'Assets'>();
  const { isLedger, isSolana, viewType, assetCallback, includeNuvela } = params;
  // Comes from the route's name and not from a param, so renaming that route would silently bring
  // back the full list.
  const jettonsOnly = useRoute().name === 'ReceiveAssetsJettons';
  const theme = useTheme();
  const { bottom } = useSafeAreaInsets();
  const navigation = useTypedNavigation();
  const handBack = useHandBack();

  // Null without such an account. The list is not drawn then, whatever the assets are, because its
  // rows need an owner.
  const owner = useAccountOfKind(isLedger)?.address ?? null;
  const solanaAddress = useSolanaSelectedAccount() ?? '';
  const assets = usePickableAssets({ owner, solanaAddress, isSolana, isLedger, jettonsOnly, includeNuvela });
  const choose = (item: PickableAsset) => chooseAsset(item, params, navigation, handBack);

  // The close button appears only when the params hold an assetCallback; otherwise there is just
  // the way back. The type given to FlashList lets it reuse a row's views for rows of the same
  // type.
  return (
    <View style={styles.fill}>
      <SheetHeader
        title={t(viewType === AssetViewType.Receive ? 'receive.assets' : 'products.accounts')}
        onBackPressed={navigation.goBack}
        onClosePressed={assetCallback && navigation.popToTop}
        style={styles.header}
      />
      {owner && assets?.length ? (
        <OnSheet>
          <StillWhileHidden>
            <FlashList
              renderScrollComponent={renderStillScroll}
              data={assets}
              getItemType={typeOf}
              renderItem={({ item, index }) => (
                <View style={styles.row}>
                  {includeNuvela ? <SectionStart item={item} previous={assets[index - 1]} /> : null}
                  <PickableAssetRow
                    item={item}
                    owner={owner}
                    solanaAddress={solanaAddress}
                    params={params}
                    onChoose={choose}
                  />
                </View>
              )}
              maintainVisibleContentPosition={{ disabled: true }}
              contentContainerStyle={{ paddingBottom: isIos ? 0 : bottom }}
            />
          </StillWhileHidden>
        </OnSheet>
      ) : (
        <View style={styles.empty}>
          {assets ? (
            <Text style={[Typography.regular17_24, { color: theme.textSecondary }]}>{t('jetton.jettonsNotFound')}</Text>
          ) : (
            <>
              <Spinner color={theme.iconPrimary} />
              <LoadingNote />
            </>
          )}
        </View>
      )}
    </View>
  );
}

/**
 * Null means a row without a heading, as for TON and SOL. Types not named here fall under the
 * general accounts title.
 */
function sectionOf({ type }: PickableAsset) {
  if (type === 'ton' || type === 'sol') return null;
  return type === 'nuvela' ? 'products.nuvela.accounts.title' : 'products.accounts';
}

/** The heading above the first row of a section. */
function SectionStart({ item, previous }: { item: PickableAsset; previous?: PickableAsset }) {
  // For the first row there is no previous one, so the comparison is with undefined and its
  // section gets a heading. The rows ton, nuvela, nuvela give one heading, above the second row:
  // the first has no section, and the third has the same as its neighbour.
  const section = sectionOf(item);
  return section && section !== (previous && sectionOf(previous)) ? <ListHeading title={t(section)} /> : null;
}

const typeOf = ({ type }: PickableAsset) => type;

const styles = StyleSheet.create({
  fill: { flex: 1 },
  header: { marginBottom: 16 },
  row: { gap: 16, paddingHorizontal: 16, paddingBottom: 16 },
  empty: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 16, padding: 16 },
});
