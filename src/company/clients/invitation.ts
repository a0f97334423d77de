import { useNavigation } from "expo-router";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { webUrl } from "@/core/server";
import { tell } from "@/device/dialogs";
import { shareText } from "@/device/share";
import type { InvitationAction } from "./invitationRules";

interface Token {
  token: string;
}

/**
 * Carries out a step with a client's invitation. Gives the token of the link to share, if there is one: with the same
 * key the same one again.
 */
export async function changeInvitation(
  clientId: string,
  action: InvitationAction,
  idempotencyKey: string,
): Promise<Token | null> {
  const path = ["clients", clientId, "priority-invite"] as const;
  if (action === "revoke") {
    await api(at(...path), { method: "DELETE" });
    return null;
  }
  return api<Token>(action === "copy" ? at(...path, "copy") : at(...path), {
    method: "POST",
    idempotencyKey,
  });
}

/** Shares the link by which a customer's company confirms its tie with the service, unless its user has gone on. */
export function useShareInvitation() {
  const navigation = useNavigation();
  return async ({ token }: Token): Promise<void> => {
    if (!navigation.isFocused()) return;
    await shareText(`${webUrl()}/my-services#${token}`).catch(() =>
      tell("Не удалось открыть отправку ссылки"),
    );
  };
}
