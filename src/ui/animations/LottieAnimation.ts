/** A vector animation in the Lottie format. Frames are shown from `ip` up to `op`, `fr` of them in a second. */
export interface LottieAnimation {
  tgs: 1;
  v: string;
  fr: number;
  ip: number;
  op: number;
  w: number;
  h: number;
  nm: string;
  ddd: 0;
  /** Stacks of layers that a layer of type 0 plays. */
  assets: { id: string; layers: LottieLayer[] }[];
  /** The first is drawn on top. */
  layers: LottieLayer[];
}

export interface LottieLayer {
  /** 0 plays an asset, 3 only carries other layers, 4 draws shapes. */
  ty: 0 | 3 | 4;
  ind: number;
  nm: string;
  /** The `ind` of the layer whose transform this one follows. */
  parent?: number;
  ip: number;
  op: number;
  [key: string]: unknown;
}
