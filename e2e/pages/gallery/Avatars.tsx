/*
 * Draws avatars in the sizes and states the app can give them, as a page to be looked at. Pictures
 * are walked by index through one helper, while the states share a single id in another, so within
 * a group the props passed in make the difference. Both helpers put the caller's props after their
 * own defaults, which lets a sample override any of these. The wallet names that two of the states
 * need come from a small map kept here, so those samples don't rely on synced data.
 */
import { View } from 'react-native';
import { logos } from '@/core/money/logos';
import type { KnownWallets } from '@/sync/parties/knownWallets';
import { Avatar, type AvatarProps } from '@/ui/avatars/Avatar';
import { avatarColors } from '@/ui/avatars/avatarColors';
import { avatarImages } from '@/ui/avatars/avatarImages';
import { ForcedAvatar } from '@/ui/avatars/ForcedAvatar';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Sample } from './Sample';

/**
 * Positions in avatarImages rather than the images themselves, because Avatar is given a number as
 * its hash. A picture added to that list gets its own avatar in each row without a change here.
 */
const every = avatarImages.map((_, index) => index);
const id = 'hello';
/**
 * The keys are matched by the address props further down, so renaming one here means renaming it
 * there too. The second entry has no ic on purpose: it shows a known wallet that has a name but no
 * picture.
 */
const known: KnownWallets = new Map([
  ['exchange', { name: 'OKX', ic: logos.Img_Okx }],
  ['bridge', { name: 'ETH Bridge' }],
]);
const services = ['nuvela', 'changelly', 'postcash', 'cashback', 'dedust'] as const;

export function Avatars() {
  const theme = useTheme();
  // Rows that colour the background step through avatarColors by 5 or 3. Neither shares a factor
  // with 8, so eight neighbouring avatars get eight different positions: with 5 they are 0, 5, 2,
  // 7, 4, 1, 6, 3, and then the order repeats. A step of 2 or 4 would reuse some positions and
  // skip others.
  const row = (size: number, props?: (index: number) => Partial<AvatarProps>) =>
    every.map((index) => (
      <Avatar key={index} id={id} size={size} theme={theme} hash={index} borderWidth={0} {...props?.(index)} />
    ));
  // Passes no hash of its own, unlike row, so a state shows the picture that Avatar takes from the
  // id unless the props name a hash, as the last spam sample does with 99.
  const state = (props: Partial<AvatarProps>) => <Avatar id={id} size={68} theme={theme} {...props} />;

  return (
    <>
      <Sample name="On the surface, 46" row>
        {row(46)}
      </Sample>
      <Sample name="On each colour, 46" row>
        {row(46, (index) => ({ backgroundColor: avatarColors[(index * 5) % 8] }))}
      </Sample>
      <Sample name="24" row>
        {row(24)}
        {row(24, (index) => ({ backgroundColor: avatarColors[(index * 3) % 8] }))}
      </Sample>
      <Sample name="Chosen by an address, with its colour around and behind" row>
        {['test', 'hello', 'alice.ton', 'bob'].map((name) => (
          <Avatar key={name} id={name} size={68} theme={theme} />
        ))}
        {['test', 'hello', 'alice.ton', 'bob'].map((name) => (
          <Avatar key={name} id={name} size={68} theme={theme} hashColor />
        ))}
      </Sample>
      <Sample name="Own, contact, verified, known, known without a picture" row>
        {state({ icProps: { isOwn: true } })}
        {state({ markContact: true })}
        {state({ verified: true })}
        {state({ address: 'exchange', knownWallets: known })}
        {state({ address: 'bridge', knownWallets: known })}
      </Sample>
      <Sample name="Spam, with its tag, hardware wallet, no such picture" row>
        {state({ spam: true, markContact: true })}
        {state({ spam: true, showSpamBadge: true })}
        {state({ isLedger: true })}
        {state({ isLedger: true, hashColor: true })}
        {state({ hash: 99 })}
      </Sample>
      <Sample name="Places of the badge" row>
        {(['left', 'right', 'top', 'bottom'] as const).map((position) => (
          <Avatar key={position} id={id} size={46} theme={theme} verified icProps={{ position }} />
        ))}
      </Sample>
      <Sample name="Services" row>
        {services.map((type) => (
          <ForcedAvatar key={type} type={type} size={46} hideVerifIcon={false} />
        ))}
        {services.map((type) => (
          <ForcedAvatar key={type} type={type} size={24} hideVerifIcon />
        ))}
        <ForcedAvatar type="nuvela" size={46} hideVerifIcon={false} icProps={{ isOwn: true }} />
      </Sample>
      <Sample name="120">
        <View style={{ flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', rowGap: 4 }}>
          {row(116, (index) => ({ backgroundColor: avatarColors[(index * 5 + 2) % 8] }))}
        </View>
      </Sample>
    </>
  );
}
