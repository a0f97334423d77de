/** A file of the server, where files are kept as blobs. */
export async function downloadBlob(
  url: string,
  headers: Record<string, string>,
  signal: AbortSignal,
  onProgress: (written: number, total: number) => void,
): Promise<Blob> {
  const answer = await fetch(url, { headers, signal });
  // downloadStatus in files.ts reads the three digits after "status:" back out of this message, so
  // the wording must stay.
  if (!answer.ok) throw new Error(`Download failed with status: ${answer.status}`);
  // Without the header Number(null) gives 0, so a total of 0 means an unknown length.
  const total = Number(answer.headers.get("Content-Length"));
  let written = 0;
  const watch = new TransformStream<Uint8Array>({
    transform(chunk, stream) {
      written += chunk.length;
      onProgress(written, total);
      stream.enqueue(chunk);
    },
  });
  return new Response(answer.body?.pipeThrough(watch), { headers: answer.headers }).blob();
}
