import { documentFile, readJson, removeFile, writeText } from "@/device/files";

// What was typed into forms and not sent yet, each form's in a file of its own.

/** A draft that could not be written, for want of space as a rule, is tried again after so long. */
const REWRITE_MS = 10_000;

/** The drafts that are not on the disk yet, by their files. */
const unwritten = new Map<string, object>();

/** The draft in a file of this name, also one that could not be written yet. */
export async function readDraft(file: string): Promise<unknown> {
  return unwritten.get(file) ?? readJson(documentFile(file));
}

/** Fails when the draft could not be written. */
export async function writeDraft(file: string, draft: object): Promise<void> {
  await writeText(documentFile(file), JSON.stringify(draft));
  unwritten.delete(file);
}

/** Writes a draft as soon as the phone can, also when its form has closed by then. */
export function storeDraft(file: string, draft: object): void {
  unwritten.set(file, draft);
  const isNewest = () => unwritten.get(file) === draft;
  writeText(documentFile(file), JSON.stringify(draft)).then(
    () => isNewest() && unwritten.delete(file),
    () => void setTimeout(() => isNewest() && storeDraft(file, draft), REWRITE_MS),
  );
}

/** Never fails. What is still being written of the draft goes with it. */
export async function dropDraft(file: string): Promise<void> {
  unwritten.delete(file);
  const uri = documentFile(file);
  // Written in order, unlike a removal, which an earlier write could undo.
  await writeText(uri, "null").catch(() => {});
  await removeFile(uri).catch(() => {});
}
