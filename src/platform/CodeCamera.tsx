import { Camera, type CameraRatio, CameraView, scanFromURLAsync } from 'expo-camera';
import type { StyleProp, ViewStyle } from 'react-native';

export interface CodeCameraProps {
  /** Hears a code again and again while it is in sight. Without it none is looked for. */
  onCode?: (text: string) => void;
  /** Gets the shapes that the picture can have, such as "4:3". */
  onReady: (ratios: readonly string[]) => void;
  onError: (error: unknown) => void;
  /** One of those; Android alone heeds it. */
  ratio?: string;
  isTorchOn: boolean;
  style?: StyleProp<ViewStyle>;
}

/** The back camera, reading QR codes. It is on for as long as it is drawn. */
export function CodeCamera({ onCode, onReady, onError, ratio, isTorchOn, style }: CodeCameraProps) {
  return (
    <CameraView
      style={style}
      ratio={ratio as CameraRatio | undefined}
      enableTorch={isTorchOn}
      barcodeScannerSettings={{ barcodeTypes: ['qr'] }}
      onBarcodeScanned={onCode && (({ data }) => onCode(data))}
      // The library lists none, and takes these.
      onCameraReady={() => onReady(['4:3', '16:9'])}
      onMountError={({ message }) => onError(new Error(message))}
    />
  );
}

/** Asks the user, unless they have answered for good. */
export const mayUseCamera = async (): Promise<boolean> => (await Camera.requestCameraPermissionsAsync()).granted;

/** The text of the first QR code in a picture file. Undefined when there is none. */
export const readCodeInPicture = async (uri: string): Promise<string | undefined> =>
  (await scanFromURLAsync(uri, ['qr']))[0]?.data;
