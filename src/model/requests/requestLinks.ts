type RequestLink = `/request/${string}`;

const REQUEST_LINK = /^\/request\/[0-9A-Za-z-]{1,64}(\?approval=REVISION)?$/;

/** A link that sign-in may open afterwards: only a request, whatever the address asks for. */
export function requestTarget(value: string | string[] | undefined): RequestLink | undefined {
  const text = Array.isArray(value) ? value[0] : value;
  return text !== undefined && REQUEST_LINK.test(text) ? (text as RequestLink) : undefined;
}

export const requestPath = (id: string): RequestLink => `/request/${encodeURIComponent(id)}`;

/** Why a request did not open: it is not the user's to see, or it did not load. */
export function requestOpenError(status: number | undefined): "forbidden" | "network" {
  return status === 403 || status === 404 ? "forbidden" : "network";
}
