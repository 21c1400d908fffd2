/*
 * Opens the review or the report form for one app, as the route's `type` says, and stays empty
 * without a selected wallet.
 */
import { useState } from 'react';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { fragment, useParams } from '@/navigation/fragment';
import { SettingsScreen } from '@/ui/components/SettingsScreen';
import { ReportComponent } from './components/ReportComponent';
import { ReviewComponent } from './components/ReviewComponent';

/** Rates a web app, or reports it to the catalogue. */
export const ReviewFragment = fragment(ReviewScreen);

function ReviewScreen() {
  const { type, url } = useParams<'Review'>();
  // Fixed at opening, so what is written goes out under the wallet that was selected then.
  const [address] = useState(useSelectedAccount()?.addressString);
  const Form = type === 'report' ? ReportComponent : ReviewComponent;
  return <SettingsScreen>{address ? <Form key={url} url={url} address={address} /> : null}</SettingsScreen>;
}
