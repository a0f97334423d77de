/** A server path of percent-encoded segments: `at("requests", id, "close")`. No path is built by hand. */
export function at(...segments: (string | number)[]): string {
  return segments.map((segment) => `/${encodeSegment(String(segment))}`).join("");
}

/**
 * Ids come from links too, and every text must stay one segment: the server then says that there is no such record.
 * Addresses treat "." and ".." as steps through folders, also when they are percent-encoded once.
 */
function encodeSegment(segment: string): string {
  if (segment === "") return "%20";
  return segment === "." || segment === ".." ? segment.replaceAll(".", "%252E") : encodeURIComponent(segment);
}
