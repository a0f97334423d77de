/** A video as the camera or the gallery gives it: a temporary file. A size that is not known is 0. */
export interface PickedVideoFile {
  uri: string;
  fileName?: string | null;
  fileSize?: number;
}

/** A file that was made from a video. */
export interface MadeFile {
  uri: string;
  /** In bytes. */
  size: number;
}

/** What the names of compressed videos begin with. */
export const MADE_VIDEO = "repair-video-";
