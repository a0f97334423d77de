/** A server path of percent-encoded segments: `at("requests", id, "close")`. No path is built by hand. */
export function at(...segments: (string | number)[]): string {
  return segments.map((segment) => `/${encodeSegment(String(segment))}`).join("");
}

// Addresses treat "." and ".." as steps through folders, also when they are percent-encoded.
function encodeSegment(segment: string): string {
  if (segment === "" || segment === "." || segment === "..")
    throw new Error(`Недопустимый адрес: "${segment}"`);
  return encodeURIComponent(segment);
}
