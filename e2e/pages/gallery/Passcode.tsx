/*
 * Shows the passcode pad in its two uses, creating a code and entering one, with chips to switch
 * between them. Both pads hand the finished code to tryOut, which answers after a given delay by
 * resolving or by throwing. The extra buttons of the entering pad report into the line of text
 * above it.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import type { PasscodeLength } from '@/security/keys/keyPlace';
import { PasscodeInput } from '@/security/passcode/PasscodeInput';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { Chip } from './Chip';
import { Sample } from './Sample';

/** Every pad here opens with its digits in order: 1234 or 123456. */
const tryOut = (seconds: number) => async (passcode: string) => {
  // With 0 seconds the answer still arrives asynchronously; with 3 it takes 3000 ms, long enough
  // to see the loader.
  await new Promise((done) => setTimeout(done, seconds * 1000));
  // One comparison serves both lengths: 1234 and 123456 are beginnings of the string, while 1243
  // isn't and rejects the promise.
  if (!'123456'.startsWith(passcode)) throw new Error('Wrong code');
};

export function Passcode() {
  const theme = useTheme();
  const [isNew, setNew] = useState(true);
  // Kept here because the pad for a new code takes its length from outside and asks for changes
  // through onPasscodeLengthChange.
  const [length, setLength] = useState<PasscodeLength>(4);
  const [pressed, setPressed] = useState('nothing yet');
  return (
    <Sample name="Keyboards work too">
      <View role="tablist" style={{ flexDirection: 'row', gap: 8 }}>
        <Chip text="New code" selected={isNew} onPress={() => setNew(true)} />
        <Chip text="Slow answer" selected={!isNew} onPress={() => setNew(false)} />
      </View>
      <Text style={[Typography.regular15_20, { color: theme.textPrimary }]}>Pressed: {pressed}</Text>
      <View style={{ height: 600, marginHorizontal: -16 }}>
        {isNew ? (
          <PasscodeInput
            title="Create PIN code"
            description="Setting a password provides an additional layer of security when using the application"
            passcodeLength={length}
            onPasscodeLengthChange={setLength}
            onEntered={tryOut(0)}
          />
        ) : (
          <PasscodeInput
            title="Enter your PIN code"
            withLoader
            onEntered={tryOut(3)}
            onRetryBiometrics={() => setPressed('biometrics')}
            onLogoutAndReset={() => setPressed('reset')}
          />
        )}
      </View>
    </Sample>
  );
}
