import type { FilePart } from "@/device/diskType";
import { appendFile } from "@/device/files";

type Field = string | number | boolean | null | undefined;
type Files = FilePart | readonly FilePart[] | null | undefined;

/** A multipart body: the fields, then the files, each in the order given. What is absent has no part in it. */
export async function formOf(
  fields: Record<string, Field>,
  files: Record<string, Files> = {},
  append = appendFile,
): Promise<FormData> {
  const form = new FormData();
  for (const [name, value] of Object.entries(fields)) {
    if (value !== null && value !== undefined) form.append(name, String(value));
  }
  for (const [name, given] of Object.entries(files)) {
    for (const file of [given ?? []].flat()) await append(form, name, file);
  }
  return form;
}
