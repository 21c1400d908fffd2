import type { ComponentType } from 'react';
import { Amounts } from './Amounts';
import { Buttons } from './Buttons';
import { Colours } from './Colours';
import { Feedback } from './Feedback';
import { Fields } from './Fields';
import { Headers } from './Headers';
import { Indicators } from './Indicators';
import { Rows } from './Rows';
import { Texts } from './Texts';

/** Every component stands in one of these, in each of its states. */
export const sections: Readonly<Record<string, ComponentType>> = {
  Colours,
  Texts,
  Headers,
  Buttons,
  Rows,
  Fields,
  Indicators,
  Amounts,
  Feedback,
};
