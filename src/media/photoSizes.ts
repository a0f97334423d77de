import type { ResizeTarget } from "@/device/imageType";

/** The longest side of a taken or picked photo, in pixels. */
export const PHOTO_MAX_DIMENSION = 1600;
/** For photographed papers, whose small print must stay readable. */
export const DOCUMENT_MAX_DIMENSION = 2400;
export const PHOTO_QUALITY = 0.8;

export const LIGHT_MAX_DIMENSION = 1024;
export const LIGHT_QUALITY = 0.6;

/** The longer side brought down to `max`, or null when the image fits or its size is not known. */
export function shrinkTo(width: number, height: number, max: number): ResizeTarget | null {
  if (!width || !height || Math.max(width, height) <= max) return null;
  return width >= height ? { width: max } : { height: max };
}
