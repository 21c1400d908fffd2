import type { ComponentType } from 'react';
import { Addresses } from './Addresses';
import { Amounts } from './Amounts';
import { AnimationFrames, Animations } from './Animations';
import { Assets } from './Assets';
import { Avatars } from './Avatars';
import { Banners } from './Banners';
import { Buttons } from './Buttons';
import { Cards } from './Cards';
import { Chat } from './Chat';
import { Codes } from './Codes';
import { Colours } from './Colours';
import { Feedback } from './Feedback';
import { Fields } from './Fields';
import { Hardware } from './Hardware';
import { Headers } from './Headers';
import { History } from './History';
import { Home } from './Home';
import { Icons } from './Icons';
import { Indicators } from './Indicators';
import { Instructions } from './Instructions';
import { Lists } from './Lists';
import { Logos } from './Logos';
import { Onboarding } from './Onboarding';
import { Passcode } from './Passcode';
import { Previews } from './Previews';
import { Products } from './Products';
import { Rows } from './Rows';
import { Scenes } from './Scenes';
import { Sections } from './Sections';
import { Settings } from './Settings';
import { Staking } from './Staking';
import { Swaps } from './Swaps';
import { Texts } from './Texts';

/** Every component stands in one of these, in each of its states. */
export const sections: Readonly<Record<string, ComponentType>> = {
  Colours,
  Texts,
  Headers,
  Buttons,
  Rows,
  Home,
  Assets,
  Sections,
  Products,
  Staking,
  Cards,
  Banners,
  History,
  Lists,
  Previews,
  Instructions,
  Swaps,
  Fields,
  Indicators,
  Amounts,
  Feedback,
  Icons,
  Avatars,
  Logos,
  Codes,
  Scenes,
  Animations,
  'Animation frames': AnimationFrames,
  Passcode,
  Onboarding,
  Hardware,
  Addresses,
  Settings,
  Chat,
};
