import { getDocumentAsync } from "expo-document-picker";
import type { FilePart } from "./diskType";

/** A PDF or an image of the phone's files. Null when the user goes back without one. */
export async function pickDocument(
  types: readonly string[] = ["application/pdf", "image/*"],
): Promise<FilePart | null> {
  const { assets } = await getDocumentAsync({ type: [...types] });
  const file = assets?.[0];
  return file ? { uri: file.uri, name: file.name, type: file.mimeType ?? "application/octet-stream" } : null;
}
