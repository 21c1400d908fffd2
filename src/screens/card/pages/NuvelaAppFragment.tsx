import { fragment, useParams } from '@/navigation/fragment';
import { CardScreen } from './components/CardScreen';
import { NuvelaAppComponent } from './components/NuvelaAppComponent';

/** The card service's web app, at the target of its route. */
export const NuvelaAppFragment = fragment(NuvelaAppScreen);

function NuvelaAppScreen() {
  const variant = useParams<'Nuvela'>();
  return <CardScreen>{(account) => <NuvelaAppComponent account={account} variant={variant} />}</CardScreen>;
}
