/*
 * Shares, reissues and revokes a client's portal link. Each press runs a step through one change,
 * which ends in an outcome: the token now valid, if any, and a notice to show. The outcome comes
 * either from the step's own answer or, through `outcomeOf`, from comparing the link read now with
 * the one known before. A token leads on to the share sheet.
 */
import { useQuery } from "@tanstack/react-query";
import { useNavigation } from "expo-router";
import { useState } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { ApiError } from "@/core/errors";
import { webUrl } from "@/core/server";
import { taken } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { shareText } from "@/device/share";
import { Group } from "@/ui/Group";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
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

interface Outcome extends ClientPortalLink {
  notice: string | null;
}
const REVOKED: Outcome = { token: null, notice: TEXTS.revoked };

/** What a step has led to, if the link shows it. */
function outcomeOf(
  step: "share" | "rotate" | "revoke",
  { token }: ClientPortalLink,
  before?: ClientPortalLink,
): Outcome | undefined {
  // A revoke has worked only when no token is left.
  if (step === "revoke") return token ? undefined : REVOKED;
  // For a reissue, "a" before and "b" now proves the step, while "a" both times gives undefined.
  // For a share, an unchanged "a" is enough and needs no notice.
  const isNew = token !== before?.token;
  if (!token || (step === "rotate" && !isNew)) return undefined;
  return { token, notice: step === "rotate" ? TEXTS.rotated : isNew ? TEXTS.issued : null };
}

/**
 * An ApiError brings its own message; any other failure is reported as a lost connection.
 */
const failed = (failure: unknown) =>
  void tell("Не получилось", failure instanceof ApiError ? failure.message : "Нет связи — повторите");

/** Manages the link to the page on which a client sees his machines and their maintenance. */
export function PortalLink({ id, name }: { id: string; name: string }) {
  const { text } = useTheme();
  const navigation = useNavigation();
  // Decides only whether the reissue and revoke buttons are shown; sharing reads the link afresh.
  const { data: link } = useQuery(portalLink(id));
  const [notice, setNotice] = useState<string | null>(null);

  const path = at("clients", id, "portal-link");
  // Shared by the first issue and the reissue, which differ only in their notice.
  const issue = async (next: string, { key, user }: { key: string; user: string | undefined }) => {
    const { token } = await api<{ token: string }>(path, { method: "POST", idempotencyKey: key, user });
    return { token, notice: next };
  };

  const steps = {
    share: async (press: Parameters<typeof issue>[1]) => {
      // Looks for a live link before issuing one. The POST is the same one that reissues, so
      // sending it straight away would stop the link and printed QR the client already has.
      const { token } = await api<ClientPortalLink>(path);
      return token ? { token, notice: null } : issue(TEXTS.issued, press);
    },
    rotate: (press: Parameters<typeof issue>[1]) => issue(TEXTS.rotated, press),
    revoke: async () => {
      await api(path, { method: "DELETE" });
      return REVOKED;
    },
  };
  // Sharing asks nothing, while the two steps that stop the old link ask first.
  const questions = {
    share: false,
    rotate: { title: TEXTS.rotateTitle, text: TEXTS.rotateMessage, yes: TEXTS.rotate, destructive: true },
    revoke: { title: TEXTS.revokeTitle, text: TEXTS.revokeMessage, yes: TEXTS.revoke, destructive: true },
  } as const;
  const change = useChange({
    ask: (step: keyof typeof steps) => questions[step],
    send: (step, press): Promise<Outcome> => steps[step](press),
    taken: (step) => taken(portalLink(id), (now, before) => outcomeOf(step, now, before)),
    refused: failed,
    done: ({ token, notice: next }) => {
      setNotice(next);
      // A revoke has no token to share. The focus is checked because the answer may come after the
      // user has moved to another screen, where a share sheet would be out of place.
      if (token && navigation.isFocused())
        shareText(`${name}: план ТО ваших машин и ваша техника — ${webUrl()}/k/${token}`).catch(failed);
    },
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
        <SideBySide buttons>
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
        </SideBySide>
      )}
    </>
  );
}
