import { chooseFile } from "./chooseFile.web";
import type { FilePart } from "./diskType";
import { keepBlob } from "./images.web";

export async function pickDocument(
  types: readonly string[] = ["application/pdf", "image/*"],
): Promise<FilePart | null> {
  const file = await chooseFile(types.join(","));
  if (!file) return null;
  const uri = await keepBlob(file, file.name.split(".").pop() ?? "");
  return { uri, name: file.name, type: file.type || "application/octet-stream" };
}
