/*
 * Opens a list of entries as an undimmed dialog beside the view it belongs to. A shared hook
 * measures that view in the window, wraps the entries so that choosing one closes the menu first,
 * and passes the finished menu to `openDialog`. The two exported components differ in what
 * triggers the hook: a long press, right click or key for one, a plain press for the other. The
 * position is worked out from the rectangle measured at opening, so the menu doesn't follow a view
 * that moves afterwards.
 */
import { type ReactNode, useRef, useState } from 'react';
import {
  type HostInstance,
  type KeyDownEvent,
  type StyleProp,
  StyleSheet,
  useWindowDimensions,
  View,
  type ViewStyle,
} from 'react-native';
import { isWeb } from '@/platform/os';
import { Press } from '../components/Press';
import type { IconName } from '../icons/paths';
import { useTheme } from '../theme/ThemeProvider';
import { ChoiceRow } from './ChoiceRow';
import { openDialog } from './dialogs';
import { floating } from './floating';

export interface MenuEntry {
  /**
   * Also the React key of the row, so titles must differ within one menu.
   */
  title: string;
  icon?: IconName;
  isDestructive?: boolean;
  onPress: () => void;
}

interface ContextMenuProps {
  entries: readonly MenuEntry[];
  /** What a screen reader calls the menu; what it belongs to. */
  label: string;
  /** Behind the children while the menu is open. */
  previewBackgroundColor?: string;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** The menu opens beside the view that gets `anchor`. */
function useMenu(entries: readonly MenuEntry[], label: string) {
  const anchor = useRef<HostInstance>(null);
  // Mirrors the dialog for the trigger's `expanded` state and preview background. The dialog list
  // itself lives in `dialogs`.
  const [isOpen, setOpen] = useState(false);

  const open = () => {
    anchor.current?.measureInWindow((x, y, width, height) => {
      // `menu.close()` answers false once the menu is closing, so a second press during the fade
      // runs no entry twice. `menu` is declared further down, which works because nothing calls
      // `close` before `openDialog` has returned.
      const close = (run?: () => void) => {
        if (!menu.close()) return;
        setOpen(false);
        run?.();
      };
      // A snapshot: entries that change while the menu is open don't reach it. Each copy closes
      // the menu before its own `onPress` runs, so an entry may open another dialog.
      const choices = entries.map((entry) => ({ ...entry, onPress: () => close(entry.onPress) }));
      const menu = openDialog({
        label,
        view: <Menu entries={choices} label={label} anchor={{ x, y, width, height }} />,
        onDismiss: close,
        dims: false,
      });
      setOpen(true);
    });
  };
  return { anchor, isOpen, open };
}

/** Offers the entries on a long press, a right click, or Enter. */
export function ContextMenu({ entries, label, previewBackgroundColor, style, children }: ContextMenuProps) {
  const { anchor, isOpen, open } = useMenu(entries, label);
  const byMouseAndKeyboard = isWeb && {
    // `preventDefault` keeps the browser's own menu away. The check on `isOpen` stops a right
    // click from stacking a second menu on an open one.
    onContextMenu: (event: Event) => {
      event.preventDefault();
      if (!isOpen) open();
    },
    // Listens in the capture phase, so it gets Enter and Space before the `Press` inside does, and
    // `stopPropagation` keeps them from going further. Other keys pass untouched.
    onKeyDownCapture: (event: KeyDownEvent) => {
      if (event.nativeEvent.key !== 'Enter' && event.nativeEvent.key !== ' ') return;
      event.preventDefault();
      event.stopPropagation();
      open();
    },
  };

  return (
    <View ref={anchor} style={style} {...byMouseAndKeyboard}>
      <Press
        role="button"
        expanded={isOpen}
        onLongPress={open}
        style={[styles.content, isOpen && { backgroundColor: previewBackgroundColor }]}
      >
        {children}
      </Press>
    </View>
  );
}

interface DropDownMenuProps extends Pick<ContextMenuProps, 'entries' | 'label' | 'style' | 'children'> {
  /** The children say what is chosen, and name the button in place of `label`. */
  showsValue?: boolean;
}

/** A button that offers the entries on a press. */
export function DropDownMenu({ entries, label, showsValue, style, children }: DropDownMenuProps) {
  const { anchor, isOpen, open } = useMenu(entries, label);
  return (
    <Press
      ref={anchor}
      role="button"
      label={showsValue ? undefined : label}
      expanded={isOpen}
      onPress={open}
      style={style}
    >
      {children}
    </Press>
  );
}

interface MenuProps {
  entries: readonly MenuEntry[];
  label: string;
  anchor: { x: number; y: number; width: number; height: number };
}

/**
 * Used both for the style and for the horizontal placement, which would be off if the two
 * differed.
 */
const menuWidth = 260;
const margin = 16;

function Menu({ entries, label, anchor }: MenuProps) {
  const theme = useTheme();
  const window = useWindowDimensions();
  // The menu goes to the side with more room. In a window 800 high, a view at y 100 with height 40
  // has its centre at 120, so the menu starts at 148. At y 700 the centre is 720, so `bottom`
  // becomes 108 and the menu ends at 692, 8 above the view.
  const isBelow = anchor.y + anchor.height / 2 < window.height / 2;
  // Centred on the anchor, then clamped below. With a window 390 wide and an anchor at x 300, 40
  // wide, this gives 190, which the clamp lowers to 390 - 260 - 16 = 114. In a window too narrow
  // for both margins, the left one wins.
  const left = anchor.x + anchor.width / 2 - menuWidth / 2;
  return (
    <View
      role="menu"
      aria-label={label}
      style={[
        styles.menu,
        floating(theme),
        { backgroundColor: theme.elevation },
        { left: Math.max(margin, Math.min(left, window.width - menuWidth - margin)) },
        isBelow ? { top: anchor.y + anchor.height + 8 } : { bottom: window.height - anchor.y + 8 },
      ]}
    >
      {entries.map((entry) => (
        <ChoiceRow key={entry.title} role="menuitem" {...entry} />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  content: { borderRadius: 8 },
  menu: {
    position: 'absolute',
    width: menuWidth,
    borderRadius: 16,
    paddingVertical: 6,
  },
});
