import { type MouseEvent, type SyntheticEvent, useLayoutEffect, useRef } from 'react';
import { createPortal } from 'react-dom';
import type { OverlayProps } from './Overlay';

/** The browser's own modal dialog: above everything, and the rest of the page can't be reached. */
export function Overlay({ label, onBack, isHidden, children }: OverlayProps) {
  const element = useRef<HTMLDialogElement>(null);
  useLayoutEffect(() => {
    const dialog = element.current;
    if (isHidden || !dialog) return;
    open(dialog);
    return () => dialog.close();
  }, [isHidden]);

  // A dialog that a long press opened must not take the lifted finger for a tap.
  const wasTouched = useRef(false);
  const dropStrayClick = (event: MouseEvent) => {
    const isByKeyboard = event.detail === 0;
    if (!wasTouched.current && !isByKeyboard) event.stopPropagation();
  };

  const back = (event: SyntheticEvent) => {
    event.preventDefault();
    onBack?.();
  };
  return createPortal(
    <dialog
      ref={element}
      tabIndex={-1}
      aria-label={label}
      onPointerDownCapture={() => {
        wasTouched.current = true;
      }}
      onClickCapture={dropStrayClick}
      onKeyDown={(event) => event.key === 'Escape' && back(event)}
      onCancel={back}
      // Browsers let a page refuse the back key once, not twice.
      onClose={(event) => isHidden || open(event.currentTarget)}
      style={style}
    >
      {children}
    </dialog>,
    document.body,
  );
}

function open(dialog: HTMLDialogElement) {
  if (!dialog.open) dialog.showModal();
  // Else the first button has it, and one press of Enter too many answers a question that nobody has read.
  dialog.focus();
}

const style = {
  position: 'fixed',
  inset: 0,
  width: '100%',
  height: '100%',
  maxWidth: 'none',
  maxHeight: 'none',
  margin: 0,
  padding: 0,
  border: 'none',
  outline: 'none',
  background: 'none',
  overflow: 'hidden',
} as const;
