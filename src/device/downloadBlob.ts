/** A file of the server, where files are kept as blobs. */
export async function downloadBlob(
  url: string,
  headers: Record<string, string>,
  signal: AbortSignal,
  onProgress: () => void,
): Promise<Blob> {
  const answer = await fetch(url, { headers, signal });
  if (!answer.ok) throw new Error(`Download failed with status: ${answer.status}`);
  const watch = new TransformStream({
    transform(chunk, stream) {
      onProgress();
      stream.enqueue(chunk);
    },
  });
  return new Response(answer.body?.pipeThrough(watch), { headers: answer.headers }).blob();
}
