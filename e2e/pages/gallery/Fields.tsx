/*
 * Draws the text inputs in the states they can take, with local state behind the editable ones:
 * typed text goes out through onValueChange and comes back as value. The two labelled fields at
 * the top work as a pair, since submitting the first focuses the second and both report their
 * index on focus. The name can also be set from outside, by the "Max" control and by the last
 * button.
 */
import { useRef, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { AmountInput } from '@/ui/components/AmountInput';
import { ATextInput, type ATextInputRef } from '@/ui/components/ATextInput';
import { RoundButton } from '@/ui/components/RoundButton';
import { formatInputAmount } from '@/ui/format/inputAmount';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { Sample } from './Sample';

export function Fields() {
  const theme = useTheme();
  const field = [styles.field, { backgroundColor: theme.surfaceOnElevation }];
  const [name, setName] = useState('');
  const [note, setNote] = useState('First line\nSecond line');
  // Holds the formatted text, not a number. The updater form hands formatInputAmount the latest
  // stored text along with the new one. An empty amount is falsy, so the suffix goes away with it.
  const [amount, setAmount] = useState('');
  const [search, setSearch] = useState('');
  // Has exactly 48 characters, so the field starts without an error; deleting one leaves 47 and
  // shows "Invalid address".
  const [address, setAddress] = useState('EQBvW8Z5huBkMJYdnfAEM5JqTNkuWX3diqYENkWsIL0XggGG');
  // Undefined until a field first takes focus. Index 0 is a valid value, hence ?? and not || where
  // it is printed: 0 must read "0", not "none".
  const [focused, setFocused] = useState<number>();
  // Null until the second field is mounted, which is why the submit handler uses ?.
  const second = useRef<ATextInputRef>(null);
  return (
    <>
      <Sample name="With a label">
        <ATextInput
          label="Name"
          value={name}
          onValueChange={setName}
          index={0}
          onFocus={setFocused}
          onSubmit={() => second.current?.focus()}
          style={field}
        />
        <ATextInput
          ref={second}
          label="Note"
          value={note}
          onValueChange={setNote}
          index={1}
          onFocus={setFocused}
          multiline
          style={field}
        />
        <Text style={[Typography.regular13_18, { color: theme.textSecondary }]}>{`Focused: ${focused ?? 'none'}`}</Text>
      </Sample>
      <Sample name="Amount, with what follows it">
        <AmountInput
          name="Amount"
          value={amount}
          onValueChange={(text) =>
            setAmount((previous) => formatInputAmount(text, 9, { skipFormattingDecimals: true }, previous))
          }
          ticker="REZA"
          suffix={amount ? '≈ 38 $' : undefined}
        />
      </Sample>
      <Sample name="With a placeholder, an error, an own control">
        <ATextInput placeholder="Search" value={search} onValueChange={setSearch} style={field} />
        <ATextInput
          label="Address"
          value={address}
          onValueChange={setAddress}
          error={address.length === 48 ? undefined : 'Invalid address'}
          autoCapitalize="none"
          autoCorrect={false}
          style={field}
        />
        <ATextInput label="Wrong" value="12" error="Too small" style={field} />
        <ATextInput
          label="Own control"
          value="Text"
          actionButtonRight={{
            component: <RoundButton title="Max" size="small" display="secondary" onPress={() => setName('Max')} />,
          }}
          style={field}
        />
        <ATextInput label="Read only" value="Text" editable={false} style={field} />
      </Sample>
      <RoundButton title="Set name" display="secondary" onPress={() => setName('Anna')} />
    </>
  );
}

const styles = StyleSheet.create({
  field: { borderRadius: 16, paddingHorizontal: 16, paddingVertical: 14, minHeight: 56 },
});
