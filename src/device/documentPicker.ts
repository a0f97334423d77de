import { getDocumentAsync } from "expo-document-picker";
import type { FilePart } from "./diskType";

const ANY_PAPER: readonly string[] = ["application/pdf", "image/*"];

/** A PDF or an image of the phone's files. Null when the user goes back without one. */
export async function pickDocument(types = ANY_PAPER): Promise<FilePart | null> {
  const [file] = await pickDocuments(types, false);
  return file ?? null;
}

/** One or several of the phone's files; none when the user goes back. */
export async function pickDocuments(types: readonly string[], multiple: boolean): Promise<FilePart[]> {
  const { assets } = await getDocumentAsync({ type: [...types], multiple });
  return (assets ?? []).map(({ uri, name, mimeType }) => ({
    uri,
    name,
    type: mimeType ?? "application/octet-stream",
  }));
}
