import type { FilePart } from "@/device/diskType";

interface Photo {
  uri: string;
  mimeType?: string;
}

/**
 * A photo as a multipart form carries it: without a type, of the one that its file's name tells. It keeps that name
 * unless it gets another; a name without an ending takes that of the type.
 */
export function photoPart({ uri, mimeType }: Photo, name = uri.split("/").pop() || "photo"): FilePart {
  const type = mimeType ?? (/\.png$/i.test(uri) ? "image/png" : "image/jpeg");
  return { uri, name: /\.\w+$/.test(name) ? name : `${name}.${type === "image/png" ? "png" : "jpg"}`, type };
}
