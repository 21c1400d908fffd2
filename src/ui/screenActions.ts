import { createContext, useContext } from 'react';

export interface AlertParams {
  title: string;
  message?: string;
  buttonTitle?: string;
  /** Runs after the alert's button has closed it. */
  callback?: () => void;
}

export interface ProductsListParams {
  type: 'jettons' | 'nuvela-accounts' | 'nuvela-cards';
  /** Picks the route. */
  isLedger?: boolean;
}

/**
 * What shared components ask of the screens above them. Navigation and the address book fill it in; a control whose
 * action is missing isn't drawn.
 */
export interface ScreenActions {
  /** Opens the generic alert screen on top of the current one. */
  openAlert?: (params: AlertParams) => void;
  /** Opens the contact screen in place of the current one. The address is friendly and bounceable. */
  openContact?: (address: string) => void;
  /** Opens the list of all that a section of home shows only the beginning of. */
  openProductsList?: (params: ProductsListParams) => void;
  /** Makes home the only screen. */
  openHome?: () => void;
  /** Puts the address on the user's deny list as spam. */
  markAsSpam?: (address: string) => void;
}

export const ScreenActionsContext = createContext<ScreenActions>({});

export const useScreenActions = () => useContext(ScreenActionsContext);
