import type { Upload, UploadAnswer } from "./uploadType";

/** Sends a form without a time limit. Fails when the connection is lost before the answer. */
export function sendForm(
  form: FormData,
  { url, headers, onProgress }: Omit<Upload, "files">,
): Promise<UploadAnswer> {
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest();
    request.open("POST", url);
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
    request.upload.onprogress = ({ lengthComputable, loaded, total }) => {
      if (lengthComputable && total > 0) onProgress?.(loaded / total);
    };
    request.onload = () => resolve({ status: request.status, text: request.responseText });
    request.onerror = () => reject(new Error("Соединение прервано"));
    request.onabort = request.onerror;
    request.send(form);
  });
}
