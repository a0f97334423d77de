import { api } from "@/core/api";
import { at } from "@/core/at";
import { webUrl } from "@/core/server";
import { tell } from "@/device/dialogs";
import { shareText } from "@/device/share";
import type { InvitationAction } from "./invitationRules";

interface Token {
  token: string;
}

/** Carries out a step with a client's invitation. Gives the token of the link to share, if there is one. */
export async function changeInvitation(clientId: string, action: InvitationAction): Promise<Token | null> {
  const path = ["clients", clientId, "priority-invite"] as const;
  if (action === "revoke") {
    await api(at(...path), { method: "DELETE" });
    return null;
  }
  return api<Token>(action === "copy" ? at(...path, "copy") : at(...path), { method: "POST" });
}

/** The link by which a customer's company confirms its tie with the service. */
export async function shareInvitation({ token }: Token): Promise<void> {
  await shareText(`${webUrl()}/my-services#${token}`).catch(() => tell("Не удалось открыть отправку ссылки"));
}
