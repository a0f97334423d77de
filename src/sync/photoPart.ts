import type { FilePart } from "@/device/diskType";

/** A photo as a multipart form carries it; without a type, the one that its name tells. */
export function photoPart(uri: string, type?: string): FilePart {
  return {
    uri,
    name: uri.split("/").pop() || "photo.jpg",
    type: type ?? (/\.png$/i.test(uri) ? "image/png" : "image/jpeg"),
  };
}
