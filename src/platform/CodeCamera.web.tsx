import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { View } from 'react-native';
import type { CodeCameraProps } from './CodeCamera';

const LOOK_EVERY_MS = 150;
/** A larger picture is made smaller first: the reader holds up the page while it works. */
const LONGEST_SIDE = 1600;

export function CodeCamera({ onCode, onReady, onError, isTorchOn, style }: CodeCameraProps) {
  const video = useRef<HTMLVideoElement>(null);
  const [stream, setStream] = useState<MediaStream>();
  const fail = useEffectEvent(onError);
  const report = useEffectEvent((text: string) => onCode?.(text));

  useEffect(() => {
    const opening = openCamera();
    opening.then(setStream, (error) => fail(error));
    // Also a camera that comes on only after the view has gone.
    return () => void opening.then(closeCamera, () => {});
  }, []);

  useEffect(() => {
    const element = video.current;
    if (!stream || !element) return;
    show(stream, element);
    return watch(
      element,
      (text) => report(text),
      (error) => fail(error),
    );
  }, [stream]);

  useEffect(() => {
    const torch = { torch: isTorchOn } as MediaTrackConstraintSet;
    // Most cameras of computers have none.
    for (const track of stream?.getVideoTracks() ?? []) track.applyConstraints({ advanced: [torch] }).catch(() => {});
  }, [stream, isTorchOn]);

  return (
    <View style={style}>
      <video ref={video} autoPlay muted playsInline onLoadedData={() => onReady(['4:3', '16:9'])} style={filling} />
    </View>
  );
}

const filling = { position: 'absolute', width: '100%', height: '100%', objectFit: 'cover' } as const;

const openCamera = async () => navigator.mediaDevices.getUserMedia({ video: { facingMode: 'environment' } });

function closeCamera(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop();
}

function show(stream: MediaStream, video: HTMLVideoElement): void {
  video.srcObject = stream;
}

/** Looks for a code until the answered function is called, or the reader fails. */
function watch(video: HTMLVideoElement, onCode: (text: string) => void, onError: (error: unknown) => void) {
  let isOver = false;
  const look = async () => {
    while (!isOver) {
      const hasPicture = video.readyState >= video.HAVE_CURRENT_DATA;
      const text = hasPicture ? await readCode(video, video.videoWidth, video.videoHeight) : undefined;
      if (text !== undefined && !isOver) onCode(text);
      await new Promise((resolve) => setTimeout(resolve, LOOK_EVERY_MS));
    }
  };
  look().catch(onError);
  return () => {
    isOver = true;
  };
}

/** A browser asks only when the camera is opened. Having no camera is no refusal: the gallery is still of use. */
export async function mayUseCamera(): Promise<boolean> {
  try {
    closeCamera(await openCamera());
    return true;
  } catch (error) {
    return !(error instanceof DOMException && error.name === 'NotAllowedError');
  }
}

export async function readCodeInPicture(uri: string): Promise<string | undefined> {
  const picture = new Image();
  picture.src = uri;
  await picture.decode();
  return readCode(picture, picture.naturalWidth, picture.naturalHeight);
}

async function readCode(source: CanvasImageSource, fullWidth: number, fullHeight: number) {
  const { default: jsQR } = await import('jsqr');
  const scale = Math.min(1, LONGEST_SIDE / Math.max(fullWidth, fullHeight));
  const [width, height] = [Math.ceil(fullWidth * scale), Math.ceil(fullHeight * scale)];
  const canvas = new OffscreenCanvas(width, height).getContext('2d', { willReadFrequently: true })!;
  // The reader takes what is transparent for black.
  canvas.fillStyle = 'white';
  canvas.fillRect(0, 0, width, height);
  canvas.drawImage(source, 0, 0, width, height);
  return jsQR(canvas.getImageData(0, 0, width, height).data, width, height)?.data;
}
