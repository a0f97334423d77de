import { useState } from "react";
import { PhotoViewer, type ServerPhoto } from "./PhotoViewer";

/**
 * Lets a screen's own thumbnails open over the whole screen: wrap each in `OpenablePhoto`, and place `viewer`
 * anywhere.
 */
export function usePhotoViewer(photos: readonly ServerPhoto[]) {
  const [position, open] = useState<number | null>(null);
  const viewer = position !== null && photos.length > 0 && (
    <PhotoViewer photos={photos} start={Math.min(position, photos.length - 1)} onClose={() => open(null)} />
  );
  return { open, viewer };
}
