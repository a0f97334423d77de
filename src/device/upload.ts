import { sendForm } from "./sendForm";
import type { Upload, UploadAnswer } from "./uploadType";

/** Sends large files, which the phone reads from its disk piece by piece. */
export async function upload({ fields = {}, files, ...request }: Upload): Promise<UploadAnswer> {
  const form = new FormData();
  for (const [field, text] of Object.entries(fields)) form.append(field, text);
  for (const [field, given] of Object.entries(files)) {
    for (const file of [given].flat()) form.append(field, file as unknown as Blob);
  }
  return sendForm(form, request);
}
