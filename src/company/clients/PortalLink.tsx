import { useQuery, useQueryClient } from "@tanstack/react-query";
import { useState } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { ApiError } from "@/core/errors";
import { putAnswer } from "@/core/putAnswer";
import { webUrl } from "@/core/server";
import { tell } from "@/device/dialogs";
import { shareText } from "@/device/share";
import { Group } from "@/ui/Group";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { type ClientPortalLink, portalLink } from "./clientQueries";

export const CLIENT_PORTAL_LINK_TEXTS = {
  rotate: "Перевыпустить",
  rotateTitle: "Перевыпустить ссылку?",
  rotateMessage:
    "Старая ссылка и напечатанный QR перестанут открываться — клиенту нужно будет отправить новую.",
  rotated: "Новая ссылка выпущена — старая больше не открывается",
  issued: "Ссылка выпущена — отправьте её клиенту",
  revoke: "Отозвать",
  revokeTitle: "Отозвать ссылку?",
  revokeMessage:
    "Ссылка и напечатанный QR сразу перестанут открываться. Новую можно выпустить в любой момент.",
  revoked: "Ссылка отозвана — клиент её больше не откроет",
} as const;

const TEXTS = CLIENT_PORTAL_LINK_TEXTS;

/** Manages the link to the page on which a client sees his machines and their maintenance. */
export function PortalLink({ id, name }: { id: string; name: string }) {
  const { text } = useTheme();
  const queries = useQueryClient();
  const { data: link } = useQuery(portalLink(id));
  const [notice, setNotice] = useState<string | null>(null);

  const path = at("clients", id, "portal-link");
  const keep = (token: string | null, next: string | null) => {
    putAnswer<ClientPortalLink>(queries, portalLink(id).queryKey, { token });
    setNotice(next);
  };
  const share = (token: string) =>
    shareText(`${name}: план ТО ваших машин и ваша техника — ${webUrl()}/k/${token}`);
  const issue = async (next: string) => {
    const { token } = await api<{ token: string }>(path, { method: "POST" });
    // The link is the client's from now on, also when it can't be shared.
    keep(token, next);
    await share(token);
  };

  const steps = {
    share: async () => {
      const { token } = await api<ClientPortalLink>(path);
      if (!token) return issue(TEXTS.issued);
      keep(token, null);
      await share(token);
    },
    rotate: () => issue(TEXTS.rotated),
    revoke: async () => {
      await api(path, { method: "DELETE" });
      keep(null, TEXTS.revoked);
    },
  };
  const questions = {
    share: false,
    rotate: { title: TEXTS.rotateTitle, text: TEXTS.rotateMessage, yes: TEXTS.rotate, destructive: true },
    revoke: { title: TEXTS.revokeTitle, text: TEXTS.revokeMessage, yes: TEXTS.revoke, destructive: true },
  } as const;
  const change = useChange({
    ask: (step: keyof typeof steps) => questions[step],
    send: (step) => steps[step](),
    refused: (failure) =>
      tell("Не получилось", failure instanceof ApiError ? failure.message : "Нет связи — повторите"),
  });

  return (
    <>
      <Group gap="sm">
        <PrimaryButton
          secondary
          title="Ссылка для клиента"
          busy={change.busy}
          onPress={() => change.run("share")}
        />
        {notice && <Text style={text.caption}>{notice}</Text>}
      </Group>
      {link?.token && (
        <>
          <PrimaryButton
            secondary
            title="Перевыпустить ссылку"
            disabled={change.busy}
            onPress={() => change.run("rotate")}
          />
          <PrimaryButton
            secondary
            title="Отозвать ссылку"
            disabled={change.busy}
            onPress={() => change.run("revoke")}
          />
        </>
      )}
    </>
  );
}
