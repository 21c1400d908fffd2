/*
 * Draws a jetton in one of two ways. If it has `assets`, they appear as half-size pictures set
 * across a disc; otherwise there is one full-size picture, bundled for the special jetton and
 * loaded for others. Both ways look addresses up in the same set of known masters to decide on
 * badges. The memo compares props shallowly, so a `jetton` that is changed in place isn't drawn
 * anew.
 */
import { memo } from 'react';
import { View } from 'react-native';
import { useKnownJettons } from '@/sync/jettons/known';
import type { JettonMasterState } from '@/sync/jettons/masterState';
import { WImage } from '../components/WImage';
import { coins } from '../logos/coins';
import type { Theme } from '../theme/palettes';
import { VerifiedBadge } from './VerifiedBadge';

interface JettonIconProps {
  size: number;
  jetton: JettonMasterState;
  theme: Theme;
  isTestnet: boolean;
  /** Behind the two halves of a share in a pool. */
  backgroundColor?: string;
  hideVerified?: boolean;
}

/** A jetton's picture, with a mark if the app knows it. A share in a pool shows both of its assets. */
export const JettonIcon = memo(function JettonIcon(props: JettonIconProps) {
  const { size, jetton, theme, isTestnet, backgroundColor, hideVerified } = props;
  const { masters, specialJetton } = useKnownJettons(isTestnet);

  if (jetton.assets) {
    // The native asset has no master to look up, so it gets its badge outright unless badges are
    // hidden.
    const halves = jetton.assets.map((asset) => ({
      picture: asset.type === 'native' ? coins.reza : undefined,
      link: asset.type === 'native' ? undefined : asset.metadata.image?.preview256,
      hasBadge: !hideVerified && (asset.type === 'native' || masters.has(asset.address)),
    }));
    // For a size of 40 each half is 20 wide. The first spans 4 to 24 and the second 14 to 34, so
    // the second, drawn later, covers a part of the first.
    const places = [
      { top: size * 0.1, left: size * 0.1 },
      { bottom: size * 0.15, right: size * 0.15 },
    ];
    return (
      <View style={{ width: size, height: size, borderRadius: size / 2, backgroundColor, overflow: 'hidden' }}>
        {halves.map(({ picture, link, hasBadge }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: always two, in their order
          <View key={index} style={[{ position: 'absolute' }, places[index]]}>
            <WImage requireSource={picture} src={link} width={size / 2} height={size / 2} borderRadius={size / 4} />
            {hasBadge ? (
              <VerifiedBadge size={10} offset={2} corner={index === 0 ? 'left' : 'right'} theme={theme} />
            ) : null}
          </View>
        ))}
      </View>
    );
  }

  // For a size of 46 the badge is 20 wide and stands out by 4, both rounded down.
  const isKnown = !hideVerified && masters.has(jetton.address);
  return (
    <View style={{ width: size, height: size }}>
      <WImage
        {...(jetton.address === specialJetton
          ? { requireSource: coins.usdt }
          : { src: jetton.image?.preview256 ?? jetton.originalImage })}
        width={size}
        height={size}
        borderRadius={size / 2}
        style={{ backgroundColor: theme.divider }}
      />
      {isKnown ? <VerifiedBadge size={Math.floor(size * 0.45)} offset={Math.floor(size * 0.1)} theme={theme} /> : null}
    </View>
  );
});
