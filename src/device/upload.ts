import { sendForm } from "./sendForm";
import type { Upload, UploadAnswer } from "./uploadType";

/** Sends large files, which the phone reads from its disk piece by piece. */
export async function upload({ files, ...request }: Upload): Promise<UploadAnswer> {
  const form = new FormData();
  for (const [field, file] of Object.entries(files)) form.append(field, file as unknown as Blob);
  return sendForm(form, request);
}
