type RequestLink = `/request/${string}`;

const REQUEST_LINK = /^\/request\/[0-9A-Za-z-]{1,64}(\?approval=REVISION)?$/;

/** A link that sign-in may open afterwards: only a request, whatever the address asks for. */
export function requestTarget(value: string | string[] | undefined): RequestLink | undefined {
  const text = Array.isArray(value) ? value[0] : value;
  return text !== undefined && REQUEST_LINK.test(text) ? (text as RequestLink) : undefined;
}

/** A link to a request's card: `requestPath(id, { approval: "CLAIM" })` leads to the claim on it. */
export const requestPath = (id: string, params: Params = {}): RequestLink =>
  `/request/${encodeURIComponent(id)}${queryOf(params)}`;

/** As their files in `routes/request/[id]` are called. */
type RequestScreen =
  | "addition"
  | "addition-sign"
  | "assign"
  | "claim"
  | "claim-action"
  | "close"
  | "complete"
  | "decline"
  | "edit"
  | "estimate"
  | "external-complete"
  | "part-need"
  | "publish"
  | "return"
  | "review"
  | "send"
  | "terms";

/** A link to one of the request's other screens: `requestScreenPath(id, "edit")`. */
export const requestScreenPath = (id: string, screen: RequestScreen, params: Params = {}): RequestLink =>
  `/request/${encodeURIComponent(id)}/${screen}${queryOf(params)}`;

/** What has no value stays out of the link. */
type Params = Readonly<Record<string, string | null | undefined>>;

function queryOf(params: Params): string {
  const pairs = Object.entries(params).flatMap(([name, value]) =>
    value == null ? [] : `${name}=${encodeURIComponent(value)}`,
  );
  return pairs.length > 0 ? `?${pairs.join("&")}` : "";
}

/** Why a request did not open: it is not the user's to see, or it did not load. */
export function requestOpenError(status: number | undefined): "forbidden" | "network" {
  return status === 403 || status === 404 ? "forbidden" : "network";
}
