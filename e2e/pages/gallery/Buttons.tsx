/*
 * Lays out RoundButton in its sizes, states and colour schemes, and lets its asynchronous action
 * be tried for real. The static samples take an empty press handler. The action sample counts runs
 * and failures separately, so one can see how often an action started and whether its rejection
 * got out of the button to the window.
 */
import { useEffect, useState } from 'react';
import { Text } from 'react-native';
import { RoundButton } from '@/ui/components/RoundButton';
import { type RoundButtonDisplay, roundButtonDisplays } from '@/ui/components/roundButtonDisplays';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { Sample } from './Sample';
import { samplePicture } from './samplePicture';

const nothing = () => {};
/**
 * Resolves after the given time and never rejects. Nothing cancels the timer, so code waiting on
 * it continues even if the component has gone.
 */
const after = (ms: number) => new Promise((done) => setTimeout(done, ms));

export function Buttons() {
  const theme = useTheme();
  // The schemes are a function of the theme, so their names are read from its result. A new scheme
  // then gets a button titled with its own name.
  const displays = Object.keys(roundButtonDisplays(theme)) as RoundButtonDisplay[];
  return (
    <>
      <Actions />
      <Sample name="Sizes" row>
        <RoundButton title="Large" onPress={nothing} />
        <RoundButton title="Normal" size="normal" onPress={nothing} />
        <RoundButton title="Small" size="small" onPress={nothing} />
      </Sample>
      <Sample name="Busy, disabled" row>
        <RoundButton title="Busy" loading onPress={nothing} />
        <RoundButton title="Disabled" disabled onPress={nothing} />
        <RoundButton title="Kept" disabled overrideDisabledDisplay display="secondary" onPress={nothing} />
      </Sample>
      <Sample name="Status, second line, picture">
        <RoundButton title="Send" loading loadingStatus="Sending" onPress={nothing} />
        <RoundButton title="Continue" subtitle="Fee 0.05 REZA" onPress={nothing} />
        <RoundButton
          title="With an icon"
          display="secondary"
          icon={<Icon name="info" size={20} color={theme.textThird} />}
          onPress={nothing}
        />
        <RoundButton title="With a picture" display="secondary" iconImage={samplePicture} onPress={nothing} />
        <RoundButton title="A title that is much too long for the button it stands in" onPress={nothing} />
      </Sample>
      <Sample name="Schemes">
        {displays.map((display) => (
          <RoundButton key={display} title={display} display={display} onPress={nothing} />
        ))}
      </Sample>
    </>
  );
}

/**
 * Pressing Fail once raises Runs to 1 at once and Failures to 1 about a second later. Runs counts
 * starts, so a second press that the button ignores while it is busy would leave it unchanged.
 */
function Actions() {
  const theme = useTheme();
  const [runs, setRuns] = useState(0);
  const [failures, setFailures] = useState(0);

  // Stands in for the app's own handler, which a failure of an action reaches.
  useEffect(() => {
    // Listens on the window, so while this sample is mounted it counts any unhandled rejection on
    // the page, not only those of the Fail button.
    const onFailure = (event: PromiseRejectionEvent) => {
      // Keeps the browser from also reporting the rejection as an uncaught error in its console.
      event.preventDefault();
      // The listener is attached once and keeps the values of the first render. Adding to failures
      // directly would then always compute 0 + 1, so the update works from the current count.
      setFailures((count) => count + 1);
    };
    window.addEventListener('unhandledrejection', onFailure);
    // Needs the same function object that was added. Without this, each new mount would leave a
    // listener behind.
    return () => window.removeEventListener('unhandledrejection', onFailure);
  }, []);

  // Counts before it waits, so a run shows up even if it fails. The throw comes after the second
  // has passed and rejects the promise given to the button; it isn't caught here, since the
  // listener above has to see it.
  const run = async (fails: boolean) => {
    setRuns((count) => count + 1);
    await after(1000);
    if (fails) throw new Error('Failed on purpose');
  };
  return (
    <Sample name="Actions of one second">
      <RoundButton title="Run" action={() => run(false)} />
      <RoundButton title="Fail" display="danger_zone" action={() => run(true)} />
      <Text style={[Typography.regular15_20, { color: theme.textPrimary }]}>{`Runs: ${runs}`}</Text>
      <Text style={[Typography.regular15_20, { color: theme.textPrimary }]}>{`Failures: ${failures}`}</Text>
    </Sample>
  );
}
