/*
 * Builds the form in the browser, texts before files, and sends it.
 */
import { appendFile } from "./files";
import { sendForm } from "./sendForm";
import type { Upload, UploadAnswer } from "./uploadType";

export async function upload({ fields = {}, files, ...request }: Upload): Promise<UploadAnswer> {
  const form = new FormData();
  for (const [field, text] of Object.entries(fields)) form.append(field, text);
  for (const [field, given] of Object.entries(files)) {
    // Awaited one by one, so the files keep their given order.
    for (const file of [given].flat()) await appendFile(form, field, file);
  }
  return sendForm(form, request);
}
