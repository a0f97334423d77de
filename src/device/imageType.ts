export interface ImageSize {
  width: number;
  height: number;
}

/** The new length of one side, in pixels; the other follows, so that the picture keeps its shape. */
export type ResizeTarget = { width: number } | { height: number };

/** An image as the camera or the gallery gives it: a temporary file. A size that is not known is 0. */
export interface PickedImage extends ImageSize {
  uri: string;
  fileName?: string | null;
  mimeType?: string;
}
