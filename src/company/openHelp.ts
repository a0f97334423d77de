import { api } from "@/core/api";
import { at } from "@/core/at";
import { webUrl } from "@/core/server";
import { openLink } from "@/device/links";
import type { SessionUser } from "@/model/account/sessionUser";

/** The part of the help that is written for the user. */
function helpAnchor({ role, companyMode }: Pick<SessionUser, "role" | "companyMode">): string {
  if (companyMode === "SOLO_ENGINEER") return "engineer";
  return role === "OWNER" ? "admin" : role.toLowerCase();
}

/**
 * Opens the help on the web site, signed in there if the server can be asked. The browser does not come between a user
 * and what he has gone on to meanwhile.
 */
export async function openHelp(user: SessionUser, isWaiting: () => boolean): Promise<void> {
  const path = `/help#${helpAnchor(user)}`;
  const link = await api<{ token?: string }>(at("auth", "web-link"), { method: "POST" }).catch(() => null);
  const signedIn = link?.token && `/go/${encodeURIComponent(link.token)}?next=${encodeURIComponent(path)}`;
  if (isWaiting()) await openLink(webUrl() + (signedIn || path));
}
