/*
 * Shows the app's banners, strips and request rows side by side, with fixed content and presses
 * that mostly lead nowhere. One server banner feeds several samples, either whole or by its
 * content alone, so the same offer can be compared across components. The strips are the part with
 * lasting state: each has a hide id, and a button empties the list of hidden banners in the
 * surrounding jotai store to show them again. The wallet address is shared with the other pages
 * through useOneWallet.
 */
import { useStore } from 'jotai';
import { StyleSheet, View } from 'react-native';
import { hiddenBanners } from '@/core/preferences/hiddenBanners';
import { CardOffer } from '@/screens/banners/components/CardOffer';
import { ChangellyBanner } from '@/screens/banners/components/ChangellyBanner';
import { EnrolmentCard } from '@/screens/banners/components/ChipActionBanner';
import { DogsCard } from '@/screens/banners/components/cardBanners';
import { HomeStrip, strips } from '@/screens/banners/components/HomeStrip';
import { NuvelaBanner } from '@/screens/banners/components/NuvelaBanner';
import { NuvelaDataDrivenBanner } from '@/screens/banners/components/NuvelaDataDrivenBanner';
import { ProductBanner } from '@/screens/banners/components/ProductBanner';
import { pictures } from '@/screens/banners/components/pictures';
import { PlaceholderRow } from '@/screens/products/components/rows/JettonPlaceholder';
import { openFilterDialog } from '@/screens/products/lists/components/openFilterDialog';
import { WalletRequestItem } from '@/screens/requests/components/WalletRequestItem';
import { AuthWalletKeysContextProvider } from '@/security/keys/KeysAuthProvider';
import { Address } from '@/ton/address';
import { RoundButton } from '@/ui/components/RoundButton';
import { Drawing } from '@/ui/drawings/Scene';
import { serverBanner } from '../../support/serverBanner';
import { Sample } from './Sample';
import { samplePicture } from './samplePicture';
import { walletAddress as address } from './useOneWallet';

/**
 * Shared by the samples whose press or close is there to be seen, not to have an effect.
 */
const nothing = () => {};
/**
 * Taken from strips itself, so a kind added there appears here with no change. Object.keys is
 * typed as returning plain strings, hence the cast back to the keys, which HomeStrip needs for its
 * kind.
 */
const kinds = Object.keys(strips) as (keyof typeof strips)[];
/**
 * Used in two ways: the enrolment cards take its content, and NuvelaBanner takes the whole object.
 * There the id is written after the spread, so 1, 2 and 3 replace the id given here and three
 * banners differ by id alone.
 */
const offer = serverBanner(1, 'Get your card');
/**
 * Spread into each EnrolmentCard, with the kind added after it, so the five stages and the two
 * variants of not-active show the same content.
 */
const cardOffer = { content: offer.content, onPress: nothing };
/**
 * The address is built from 32 equal bytes in workchain 0, which gives a well-formed string that
 * stays the same on each load. Without as const the status would widen from the literal 'pending'
 * to string. The second sample spreads this object and adds a message, so the two rows differ by
 * that line only.
 */
const request = {
  requestId: '1',
  status: 'pending',
  requestor: new Address(0, new Uint8Array(32).fill(41)).toString(),
} as const;

export function Banners() {
  // The store itself is enough, since this component only writes to it. Reading the atom here
  // would render the whole page again on each change to the list. Setting an empty array drops
  // every id in it, not just those that start with gallery-.
  const store = useStore();
  return (
    <>
      <Sample name="Strips of home" style={styles.home}>
        {kinds.map((kind) => (
          <HomeStrip key={kind} kind={kind} hideId={`gallery-${kind}`} onPress={nothing} />
        ))}
      </Sample>
      <RoundButton title="Bring them back" display="secondary" onPress={() => store.set(hiddenBanners, [])} />
      <Sample name="Exchange, lasting and to close">
        <ChangellyBanner onPress={nothing} />
        <ChangellyBanner onPress={nothing} onClose={nothing} />
      </Sample>
      <Sample name="The partner's campaign">
        <DogsCard onPress={nothing} onClose={nothing} />
      </Sample>
      <Sample name="ProductBanner">
        <CardOffer onPress={nothing} />
        <ProductBanner
          title="Dogs"
          subtitle="On the right"
          illustration={<Drawing scene={pictures.dogs} />}
          onPress={nothing}
        />
        <ProductBanner title="A promo whose title is too long" onPress={nothing} />
      </Sample>
      <Sample name="Home's card offer through the enrolment">
        {(['not-active', 'email', 'kyc', 'ready', 'error'] as const).map((kind) => (
          <EnrolmentCard key={kind} {...cardOffer} kind={kind} />
        ))}
        <EnrolmentCard {...cardOffer} kind="not-active" isDogs />
        <EnrolmentCard {...cardOffer} kind="not-active" gradient />
      </Sample>
      <Sample name="The card offer in the settings, by id">
        {[1, 2, 3].map((id) => (
          <NuvelaBanner key={id} {...offer} id={id} address={address} isSettings onPress={nothing} />
        ))}
      </Sample>
      <Sample name="The card service's own, by id and with a picture">
        {[
          serverBanner(101, 'Pay everywhere with one card'),
          serverBanner(102, 'Issue another card'),
          serverBanner(103, 'Your card is on its way'),
          { ...serverBanner(104, 'With a picture'), imageUrl: samplePicture },
        ].map((banner) => (
          <NuvelaDataDrivenBanner key={banner.id} banner={banner} address={address} screen="Home" />
        ))}
      </Sample>
      <Sample name="Another wallet's request">
        <View>
          <AuthWalletKeysContextProvider>
            <WalletRequestItem request={request} address={address} />
          </AuthWalletKeysContextProvider>
        </View>
        <View>
          <AuthWalletKeysContextProvider>
            <WalletRequestItem request={{ ...request, message: 'For the concert tickets' }} address={address} />
          </AuthWalletKeysContextProvider>
        </View>
      </Sample>
      <Sample name="The full list of tokens">
        <PlaceholderRow style={styles.row} />
        <RoundButton title="Filter" display="secondary" onPress={() => openFilterDialog([], nothing)} />
      </Sample>
    </>
  );
}

/**
 * The negative margin of home widens the strips by 16 on both sides, beyond the width the other
 * samples keep.
 */
const styles = StyleSheet.create({
  home: { gap: 24, marginTop: 8, marginHorizontal: -16 },
  row: { borderRadius: 20 },
});
