/*
 * Lets the user pick documents in the browser and keeps each through `keepBlob`, so callers get
 * addresses instead of File objects.
 */
import { chooseFiles } from "./chooseFile.web";
import type { FilePart } from "./diskType";
import { keepBlob } from "./images.web";

const ANY_PAPER: readonly string[] = ["application/pdf", "image/*"];

export async function pickDocument(types = ANY_PAPER): Promise<FilePart | null> {
  const [file] = await pickDocuments(types, false);
  return file ?? null;
}

export async function pickDocuments(types: readonly string[], multiple: boolean): Promise<FilePart[]> {
  const files = await chooseFiles(types.join(","), multiple);
  // Results follow the order of the chosen files, and one that can't be kept fails the whole
  // choice.
  return Promise.all(
    files.map(async (file) => ({
      uri: await keepBlob(file, file.name.split(".").pop() ?? ""),
      name: file.name,
      type: file.type || "application/octet-stream",
    })),
  );
}
