import type { Upload, UploadAnswer } from "./uploadType";

/** A connection that has died without a word would hold up everything behind it. */
const SILENCE_MS = 5 * 60_000;

/**
 * Sends a form, however long it takes while more of it goes. Fails when the connection is lost before the answer.
 */
export function sendForm(
  form: FormData,
  { url, headers, onProgress }: Omit<Upload, "files">,
): Promise<UploadAnswer> {
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest();
    request.open("POST", url);
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
    let timer: ReturnType<typeof setTimeout> | undefined;
    const listen = () => {
      clearTimeout(timer);
      timer = setTimeout(() => request.abort(), SILENCE_MS);
    };
    request.upload.onprogress = ({ lengthComputable, loaded, total }) => {
      listen();
      if (lengthComputable && total > 0) onProgress?.(loaded / total);
    };
    request.onload = () => resolve({ status: request.status, text: request.responseText });
    request.onerror = () => reject(new Error("Соединение прервано"));
    request.onabort = request.onerror;
    request.onloadend = () => clearTimeout(timer);
    listen();
    request.send(form);
  });
}
