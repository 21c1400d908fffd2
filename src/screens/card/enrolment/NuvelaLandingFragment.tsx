import { fragment, useParams } from '@/navigation/fragment';
import { CardScreen } from '../pages/components/CardScreen';
import { NuvelaLandingComponent } from './components/NuvelaLandingComponent';

/** What a wallet sees of the card service until it has signed in. */
export const NuvelaLandingFragment = fragment(NuvelaLandingScreen);

function NuvelaLandingScreen() {
  const params = useParams<'NuvelaLanding'>();
  return <CardScreen>{(account) => <NuvelaLandingComponent {...params} account={account} />}</CardScreen>;
}
