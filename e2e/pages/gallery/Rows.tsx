/*
 * Gathers the rows that settings-like screens are built of: buttons, switches, plain values, term
 * explanations and cards that open. Most handlers do nothing; the live parts are the switches,
 * which share one piece of state, and the Reload button, which waits for a promise. Local styles
 * strip or replace the default spacing where rows sit inside a group.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { AboutIconButton } from '@/ui/components/AboutIconButton';
import { Item } from '@/ui/components/Item';
import { ItemButton } from '@/ui/components/ItemButton';
import { ItemCollapsible } from '@/ui/components/ItemCollapsible';
import { ItemDivider } from '@/ui/components/ItemDivider';
import { ItemGroup } from '@/ui/components/ItemGroup';
import { ItemSwitch } from '@/ui/components/ItemSwitch';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { Sample } from './Sample';
import { samplePicture } from './samplePicture';

const nothing = () => {};
/**
 * Passed as action and not as onPress, so the button gets a promise that stays pending for 1000 ms
 * and its busy state can be seen.
 */
const second = () => new Promise((done) => setTimeout(done, 1000));

export function Rows() {
  const theme = useTheme();
  // Drives two switches in opposite ways: the first shows isOn and the second its negation, so
  // flipping either one moves both and they never agree.
  const [isOn, setOn] = useState(true);
  // One element serves several rows. React elements are plain descriptions, so each place still
  // gets an icon of its own.
  const icon = <Icon name="info" color={theme.iconPrimary} />;
  // The colour stands last because later entries of a style array win over earlier ones.
  const text = [Typography.regular15_20, { color: theme.textPrimary }];
  return (
    <>
      <Sample name="Buttons in a group">
        <ItemGroup style={styles.flush}>
          <ItemButton title="Support" leftIconComponent={icon} onPress={nothing} />
          <ItemButton title="Network" hint="Mainnet" leftIcon={samplePicture} onPress={nothing} />
          <ItemButton title="Reload" hint="1 second" action={second} />
          <ItemDivider marginVertical={0} />
          <ItemButton title="Log out" dangerZone onPress={nothing} />
        </ItemGroup>
      </Sample>
      <Sample name="Switches">
        <ItemGroup style={styles.flush}>
          <ItemSwitch title="Hide small balances" value={isOn} onChange={setOn} leftIconComponent={icon} />
          <ItemSwitch
            title="A switch whose title takes more than one line"
            value={!isOn}
            onChange={() => setOn(!isOn)}
          />
          <ItemSwitch title="Disabled" value disabled onChange={nothing} />
        </ItemGroup>
      </Sample>
      <Sample name="Plain values" style={styles.values}>
        <Item title="Storage kind" hint="local" />
        <Item title="Country" hint="CH" onPress={nothing} />
        <Item title="Reset" textColor={theme.accentRed} onPress={nothing} />
      </Sample>
      <Sample name="About a term">
        <View style={styles.row}>
          <Text style={text}>Blockchain fee</Text>
          <View style={styles.spot}>
            <AboutIconButton title="Blockchain fee" description="Paid to the network for every transaction." />
          </View>
        </View>
        <View style={styles.row}>
          <Text style={text}>Staking cycle</Text>
          <AboutIconButton title="Staking cycle" description="36 hours." size={24} style={styles.inFlow} />
        </View>
      </Sample>
      <Sample name="Cards that open">
        <ItemCollapsible title="Transaction #1">
          <Text style={text}>The body of the first card.</Text>
          <ItemGroup style={styles.flush}>
            <ItemButton title="Inside" onPress={nothing} />
          </ItemGroup>
        </ItemCollapsible>
        <ItemCollapsible
          hideDivider
          titleComponent={<Text style={[Typography.semiBold17_24, { color: theme.textPrimary }]}>Total fee</Text>}
        >
          <Text style={text}>0.05 REZA</Text>
        </ItemCollapsible>
      </Sample>
    </>
  );
}

/**
 * In values, the hidden overflow clips the rows to the rounded corners, and the gap of 1 replaces
 * Sample's 12 to leave a hairline between them. The spot box keeps 24 by 20 free for an info
 * button with its default placement, whereas inFlow resets position, top and left so that the
 * second button takes up its own room beside the text.
 */
const styles = StyleSheet.create({
  flush: { paddingHorizontal: 0, paddingVertical: 0 },
  values: { gap: 1, borderRadius: 20, overflow: 'hidden' },
  row: { flexDirection: 'row', alignItems: 'center' },
  spot: { width: 24, height: 20 },
  inFlow: { position: 'relative', top: 0, left: 0, width: 24, height: 24, marginLeft: 8 },
});
