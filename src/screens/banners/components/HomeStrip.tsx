/*
 * Draws one of a fixed set of closable banners. `kind` picks the words and colours from `strips`
 * and the drawing from `pictures`, while `hideId` picks the stored flag that closing sets.
 */
import { useHiddenBanner } from '@/core/preferences/hiddenBanners';
import { t } from '@/i18n/t';
import { Drawing } from '@/ui/drawings/Scene';
import { OnHome } from '@/ui/sections/OnHome';
import { pictures } from './pictures';
import { StripBanner } from './StripBanner';

/** Title, description and colours, by the name of the picture. */
export const strips = {
  addressFormat: ['newAddressFormat.bannerTitle', 'newAddressFormat.bannerDescription', '#13654B', '#2BA579'],
  w5: ['w5.banner.title', 'w5.banner.description', '#1B4FC4', '#3D94F0'],
  solana: ['solana.banner.title', 'solana.banner.description', '#382370', '#8A4FE0'],
  exchange: ['changelly.quillonBannerTitle', 'changelly.quillonBannerDescription', '#A8324F', '#EE7A4B'],
  iban: ['iban.banner.title', 'iban.banner.description', '#0E4F63', '#1B93A6'],
  chat: ['aiChat.banner.title', 'aiChat.banner.description', '#2360D8', '#8A4FE0'],
} as const;

interface HomeStripProps {
  /**
   * The name has to exist in `pictures` as well, as the drawing is looked up by it.
   */
  kind: keyof typeof strips;
  /** One of `hideIds`. */
  hideId: string;
  onPress: () => void;
}

/** One of the app's own banners on home, until the user closes it. */
export function HomeStrip({ kind, hideId, onPress }: HomeStripProps) {
  // Whether it is hidden depends on hideId alone, not on the kind.
  const [isHidden, hide] = useHiddenBanner(hideId);
  const [title, description, from, to] = strips[kind];
  // Scenes are drawn at half their own width: one that is 240 wide would take 120.
  const scene = pictures[kind];
  // OnHome stays in place when the banner is hidden; only its content goes.
  return (
    <OnHome>
      {isHidden ? null : (
        <StripBanner
          title={t(title)}
          description={t(description)}
          colours={[from, to]}
          picture={<Drawing scene={scene} size={scene.width / 2} />}
          onPress={onPress}
          onClose={hide}
        />
      )}
    </OnHome>
  );
}
