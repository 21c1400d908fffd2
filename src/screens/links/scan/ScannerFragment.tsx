import { useIsFocused } from '@react-navigation/native';
import { useEffect, useEffectEvent, useState } from 'react';
import { MaestraEvent } from '@/core/analytics/marketing';
import { after } from '@/core/calls/after';
import { captureError } from '@/core/log';
import { systemFragment, useParams } from '@/navigation/fragment';
import { useHandBack } from '@/navigation/useHandBack';
import { useTrackPageView } from '@/navigation/useTrackPageView';
import { mayUseCamera } from '@/platform/CodeCamera';
import { changeNavBarColor } from '@/ui/theme/changeNavBarColor';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { NoCamera } from './components/NoCamera';
import { BACKDROP, Viewfinder } from './components/Viewfinder';

/** Reads one code with the camera or from a picture, closes, and then hands its text to the opener. */
export const ScannerFragment = systemFragment(ScannerScreen);

function ScannerScreen() {
  const { callback } = useParams<'Scanner'>();
  const { surfaceOnBg } = useTheme();
  const isFocused = useIsFocused();
  const handBack = useHandBack();
  useTrackPageView(MaestraEvent.ViewScanPage);

  const [isAllowed, setIsAllowed] = useState<boolean>();
  useEffect(() => {
    mayUseCamera().then(setIsAllowed, (error) => {
      captureError(error, 'scanner:permission');
      setIsAllowed(false);
    });
  }, []);

  useEffect(() => {
    changeNavBarColor(isAllowed ? BACKDROP : surfaceOnBg);
    return () => changeNavBarColor(surfaceOnBg);
  }, [isAllowed, surfaceOnBg]);

  // The first outcome counts. Closing is one without a text.
  const [outcome, setOutcome] = useState<{ text?: string }>();
  const finish = (text?: string) => setOutcome((first) => first ?? { text });
  const leave = useEffectEvent((text?: string) => handBack(() => text && callback(text.trim())));
  // Going back closes whatever is on top, so it waits while another screen lies above.
  useEffect(() => (outcome && isFocused ? after(10, () => leave(outcome.text)) : undefined), [outcome, isFocused]);

  const close = () => finish();
  if (!isAllowed) return <NoCamera isRefused={isAllowed === false} onClose={close} />;
  const accept = (text?: string) => {
    if (text && callback !== undefined) finish(text);
  };
  return <Viewfinder isInSight={isFocused} isScanning={!outcome} onCode={accept} onClose={close} />;
}
