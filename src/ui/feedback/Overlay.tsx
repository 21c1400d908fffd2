import type { ReactNode } from 'react';
import { Modal, View } from 'react-native';
import { FullWindowOverlay } from 'react-native-screens';
import { isIos } from '@/platform/os';

export interface OverlayProps {
  label: string;
  /** The back key, or Escape. */
  onBack?: () => void;
  isHidden: boolean;
  children: ReactNode;
}

/** Covers the window above every screen, modal ones too, and keeps the focus inside. */
export function Overlay({ label, onBack, isHidden, children }: OverlayProps) {
  const content = (
    <View role="dialog" aria-label={label} style={{ flex: 1 }}>
      {children}
    </View>
  );
  if (isIos) return isHidden ? null : <FullWindowOverlay>{content}</FullWindowOverlay>;
  return (
    <Modal
      transparent
      statusBarTranslucent
      navigationBarTranslucent
      visible={!isHidden}
      onRequestClose={() => onBack?.()}
    >
      {content}
    </Modal>
  );
}
