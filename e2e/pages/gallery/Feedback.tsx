/*
 * Lets the app's dialogs, styled alerts, loader and toasts be opened by hand. The outcome of a
 * dialog goes up through onAnswer to a single line of text at the top, which keeps the latest
 * answer until another replaces it. The loader and the toasts have no outcome to report, so they
 * keep to themselves.
 */
import { useState } from 'react';
import { Text } from 'react-native';
import { RoundButton } from '@/ui/components/RoundButton';
import { confirmAlert } from '@/ui/feedback/confirmAlert';
import { copyText } from '@/ui/feedback/copyText';
import { coverDialogs } from '@/ui/feedback/dialogs';
import { useGlobalLoader } from '@/ui/feedback/GlobalLoader';
import { useModalAlert } from '@/ui/feedback/ModalAlert';
import { share } from '@/ui/feedback/share';
import { showActionSheet } from '@/ui/feedback/showActionSheet';
import { showAlert } from '@/ui/feedback/showAlert';
import { useToaster } from '@/ui/feedback/Toasts';
import { ToastDuration } from '@/ui/feedback/toastStack';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { Sample } from './Sample';
import { samplePicture } from './samplePicture';

const after = (ms: number) => new Promise((done) => setTimeout(done, ms));

export function Feedback() {
  const theme = useTheme();
  const [answer, setAnswer] = useState('none yet');
  return (
    <>
      <Text style={[Typography.regular17_24, { color: theme.textPrimary }]}>Answer: {answer}</Text>
      <Dialogs onAnswer={setAnswer} />
      <StyledAlerts onAnswer={setAnswer} />
      <Loader />
      <Toasts />
    </>
  );
}

function Toasts() {
  const toaster = useToaster();
  const names = ['One', 'Two', 'Three'];
  const [count, setCount] = useState(0);
  // Names the toasts in turn, so their order in the stack can be followed: counts 0, 1 and 2 give
  // One, Two and Three, and 3 starts again at One. The long duration leaves time to push several
  // before the first goes.
  const push = () => {
    toaster.push({ type: 'default', message: names[count % 3]!, duration: ToastDuration.LONG });
    setCount(count + 1);
  };
  return (
    <>
      <Sample name="Toasts" row>
        {(['default', 'success', 'warning', 'error'] as const).map((type) => (
          <RoundButton
            key={type}
            size="normal"
            title={`Show ${type}`}
            display="secondary"
            onPress={() => toaster.show({ type, message: `A toast of the type ${type}` })}
          />
        ))}
        <RoundButton size="normal" title="Pop" onPress={toaster.pop} />
        <RoundButton size="normal" title="Clear" onPress={toaster.clear} />
      </Sample>
      <RoundButton title="Push" onPress={push} />
    </>
  );
}

function Loader() {
  const loader = useGlobalLoader();
  // The function that show returns ends this one request, so it is kept until the wait is over.
  // The wait can't reject, so hide is reached without a finally.
  const show = async (seconds: number) => {
    const hide = loader.show();
    await after(seconds * 1000);
    hide();
  };
  return (
    <Sample name="Loader" row>
      <RoundButton size="normal" title="Load for 1 second" onPress={() => show(1)} />
      <RoundButton size="normal" title="Load for a minute" onPress={() => show(60)} />
    </Sample>
  );
}

/**
 * Shared by the two groups that report an outcome; the string is displayed as it is.
 */
interface AnswerProps {
  onAnswer: (answer: string) => void;
}

function Dialogs({ onAnswer }: AnswerProps) {
  const confirm = async () => onAnswer((await confirmAlert('spamFilter.blockConfirm')) ? 'yes' : 'no');
  // The sheet resolves to the position of the chosen option, which is looked up in the same array.
  // Both indexes in the call refer to that array as well: 0 is Cancel and 3 is the destructive
  // entry, so they must move along with the options.
  const chooseOne = async () => {
    const options = ['Cancel', 'Create a new wallet', 'Import a wallet', 'Delete everything'];
    const title = 'Add a wallet';
    const message = 'Every wallet has a recovery phrase of its own.';
    onAnswer(options[await showActionSheet({ title, message, options, cancelIndex: 0, destructiveIndex: 3 })]!);
  };
  // Tells a completed share from one that was closed by the boolean that share resolves to.
  const shareLink = async () => {
    const isShared = await share({ title: 'My Quillon Address', link: 'https://example.com/transfer' });
    onAnswer(isShared ? 'shared' : 'dismissed');
  };
  // Cancel has no handler, so the previous answer stays on the screen after it.
  const threeWays = () =>
    showAlert('Keep the draft?', 'You can finish this transfer later.', [
      { text: 'Keep the draft for later', onPress: () => onAnswer('keep') },
      { text: 'Delete', style: 'destructive', onPress: () => onAnswer('delete') },
      { text: 'Cancel', style: 'cancel' },
    ]);
  // The order matters. An ordinary alert is opened first, so that there is one to cover; then
  // dialogs are covered, and the alert marked overLock is opened while the cover is on. After five
  // seconds the cover is lifted, whether or not anything was answered.
  const lockForAMoment = async () => {
    threeWays();
    // Returns the function that lifts this cover. It has to be called in the end, or the cover
    // would stay after the sample is done.
    const uncover = coverDialogs();
    showAlert('Locked', 'The lock screen asks this.', undefined, { overLock: true });
    await after(5000);
    uncover();
  };
  return (
    <Sample name="Dialogs" row>
      <RoundButton size="normal" title="Confirm" onPress={confirm} />
      <RoundButton size="normal" title="Notice" onPress={() => showAlert('Saved', 'Your wallet is backed up.')} />
      <RoundButton
        size="normal"
        title="Long"
        onPress={() => showAlert('Failed', 'This text does not end. '.repeat(80))}
      />
      <RoundButton
        size="normal"
        title="Dismissable"
        onPress={() => showAlert('Saved', undefined, undefined, { onDismiss: () => onAnswer('dismissed') })}
      />
      <RoundButton size="normal" title="Three ways" onPress={threeWays} />
      <RoundButton size="normal" title="Locked" onPress={lockForAMoment} />
      <RoundButton size="normal" title="Sheet" onPress={chooseOne} />
      <RoundButton size="normal" title="Share" onPress={shareLink} />
      <RoundButton size="normal" title="Copy" onPress={() => copyText('Copied by the gallery')} />
    </Sample>
  );
}

function StyledAlerts({ onAnswer }: AnswerProps) {
  // A ref, so the alert is read from current at the moment of a press and not during render.
  const alert = useModalAlert();
  const openWebApp = () =>
    alert.current.showWithProps({
      icon: samplePicture,
      title: 'Sample web app',
      message: 'You are about to open a third-party web application.',
      buttons: [
        { text: 'Cancel', display: 'text_secondary' },
        { text: 'Open', display: 'text', onPress: () => onAnswer('open') },
      ],
    });
  // Reports only after its second has passed, so the answer at the top changes when the work ends
  // and not when the button is pressed.
  const work = async () => {
    await after(1000);
    onAnswer('worked');
  };
  // Uses action where the other alert uses onPress: the button gets a promise, which lets the
  // alert wait for the work before it closes.
  const withAction = () =>
    alert.current.showWithProps({
      title: 'With an action',
      subtitle: 'It stays until the work is done.',
      buttons: [{ text: 'Work', display: 'default', action: work }],
    });
  return (
    <Sample name="Styled alert" row>
      <RoundButton size="normal" title="Open a web app" onPress={openWebApp} />
      <RoundButton size="normal" title="With an action" onPress={withAction} />
    </Sample>
  );
}
