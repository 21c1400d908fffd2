/*
 * Picks the shape for a card offer and makes each tap report an event before the caller's action
 * runs. The events name the selected account, while `address` is used only by home's shape.
 */
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { useDogsRef } from '@/core/links/dogsRef';
import type { DataDrivenBanner } from '@/sync/card/useIsNuvelaInvited';
import type { Address } from '@/ton/address';
import { useBannerEvents } from '../data/useBannerEvents';
import { CardActionBanner } from './CardActionBanner';
import { ChipActionBanner } from './ChipActionBanner';
import { IconBanner } from './IconBanner';

interface NuvelaBannerProps extends Pick<DataDrivenBanner, 'id' | 'content'> {
  address: Address;
  isSettings?: boolean;
  onPress: () => void;
}

/** The card offer in the service's words. In the settings its id picks its shape. */
export function NuvelaBanner({ id, content, address, isSettings, onPress }: NuvelaBannerProps) {
  const wallet = useSelectedAccount()?.addressString;
  const trackTap = useBannerEvents({ id, wallet, screen: isSettings ? 'Settings' : 'Home', isDogs: useDogsRef() });
  const offer = {
    content,
    onPress: () => {
      trackTap();
      onPress();
    },
  };
  if (!isSettings) return <ChipActionBanner {...offer} address={address} />;
  // In the settings, id 2 gives the large card, 1 the row with a chip, and any other id the row
  // with a chevron.
  return id === 2 ? <CardActionBanner {...offer} /> : <IconBanner {...offer} noAction={id !== 1} />;
}
