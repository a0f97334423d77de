import { appendFile } from "./files";
import { sendForm } from "./sendForm";
import type { Upload, UploadAnswer } from "./uploadType";

export async function upload({ files, ...request }: Upload): Promise<UploadAnswer> {
  const form = new FormData();
  for (const [field, file] of Object.entries(files)) await appendFile(form, field, file);
  return sendForm(form, request);
}
