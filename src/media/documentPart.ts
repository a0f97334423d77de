import type { PickedPhoto } from "./takePhoto";

/** The photo of a paper, as it goes into a form. */
export const documentPart = ({ uri, mimeType }: PickedPhoto, name = "document") => ({
  uri,
  name: `${name}.${mimeType === "image/png" ? "png" : "jpg"}`,
  type: mimeType,
});
