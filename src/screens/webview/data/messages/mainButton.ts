/*
 * Turns "main-button." messages into actions, and actions into the button's next state. A message
 * is checked first, and one with bad arguments leaves the state alone. Callbacks never cross over:
 * onClick stores an onPress that sends an empty answer, and the page then picks the callback.
 */
import { z } from 'zod';
import { warn } from '@/core/log';
import { dispatchMainButtonResponse, type Reply } from '../interfaces/responses';
import { actionOf, colorSchema, type PageCall } from './pageCall';

/**
 * Sent as a whole: one missing or unreadable required field refuses all of it.
 */
const setParamsCodec = z.object({
  text: z.string(),
  textColor: colorSchema,
  color: colorSchema,
  disabledColor: colorSchema.optional(),
  isVisible: z.boolean(),
  isActive: z.boolean(),
});
type Params = z.infer<typeof setParamsCodec>;

/** A colour that the page hasn't named is the palette's. */
export interface MainButtonState extends Partial<Params> {
  isProgressVisible?: boolean;
  onPress?: () => void;
}

const switches = {
  show: { isVisible: true },
  hide: { isVisible: false },
  enable: { isActive: true },
  disable: { isActive: false },
  showProgress: { isProgressVisible: true },
  hideProgress: { isProgressVisible: false },
  // The page keeps its callbacks, and a press goes to the newest that is left.
  offClick: {},
} satisfies Record<string, MainButtonState>;
type Switch = keyof typeof switches;

/**
 * Own names only, so "toString" is no switch; a message without a dot has no action and counts as
 * the empty name.
 */
const isSwitch = (name = ''): boolean => Object.hasOwn(switches, name);

export type MainButtonAction =
  | { type: Switch }
  | { type: 'setParams'; params: Params }
  | { type: 'setText'; text: string }
  | { type: 'onClick'; onPress: () => void };

export function reduceMainButton(state: MainButtonState, action: MainButtonAction): MainButtonState {
  // An optional colour that is absent here keeps its earlier value, since only the fields sent are
  // laid over the state.
  if (action.type === 'setParams') return { ...state, ...action.params };
  if (action.type === 'setText') return { ...state, text: action.text };
  if (action.type === 'onClick') return { ...state, onPress: action.onPress };
  // For offClick this lays nothing over the state, so onPress stays and can still reach an older
  // callback.
  return { ...state, ...switches[action.type] };
}

const setTextCodec = z.object({ text: z.string() });

/** For the names that begin with "main-button.". */
export function processMainButtonMessage(call: PageCall, update: (action: MainButtonAction) => void, reply: Reply) {
  const type = actionOf(call);
  // The id only has to be there; the press doesn't send it back. An onClick without one ends at
  // the last warning.
  if (type === 'onClick' && call.id !== undefined) update({ type, onPress: () => dispatchMainButtonResponse(reply) });
  else if (isSwitch(type)) update({ type: type as Switch });
  else if (type === 'setParams') {
    const params = setParamsCodec.safeParse(call.data.args).data;
    if (params) update({ type, params });
    else warn('Invalid main button params');
  } else if (type === 'setText') {
    const args = setTextCodec.safeParse(call.data.args).data;
    if (args) update({ type, text: args.text });
  } else warn('Invalid main button action type');
  // Refused messages count as handled too.
  return true;
}
