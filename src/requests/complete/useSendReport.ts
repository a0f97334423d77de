/*
 * Turns the form into a completion body, hands it to sendCompletion together with the queue and
 * the query client, and acts on the outcome. A refused report leaves the form as it is. For the
 * other outcomes the form is finished with first, then the signed-in user is checked, and only
 * then is a message shown or the owner asked about closing the request. The texts at the end
 * depend on the outcome alone, apart from the request number in the offline one.
 */
import { useQueryClient } from "@tanstack/react-query";
import { router } from "expo-router";
import { useState } from "react";
import { signedInUserId } from "@/core/tokens";
import { ask, tell } from "@/device/dialogs";
import type { SessionUser } from "@/model/account/sessionUser";
import { requestControlSteps } from "@/model/requests/controlSteps";
import { reportBasis } from "@/model/requests/reportBasis";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { requestScreenPath } from "@/model/requests/requestLinks";
import { useChange } from "@/ui/useChange";
import { useLeave } from "@/ui/useLeave";
import { photosMade } from "../photos/photoUnderWay";
import { useFieldQueues } from "../uploadProvider";
import { buildCompletePayload } from "./buildCompletePayload";
import type { ReportStore } from "./reportFields";
import { controlResultsOf } from "./reportReadiness";
import { type Outcome, sendCompletion } from "./sendCompletion";
import { completeFormOf } from "./typedReport";

interface Options {
  form: ReportStore;
  request: RequestDetail;
  user: SessionUser;
  /** The report has left the form. */
  done(): Promise<void>;
}

/** Sends the report, after its photos, tells what became of it and goes back to the card. */
export function useSendReport({ form, request, user, done }: Options) {
  const queries = useQueryClient();
  const { actions, photos, start } = useFieldQueues();
  const leave = useLeave();
  // Taken once, on the first render, and kept in state: the request may be refreshed while the
  // engineer writes, and the basis must stay that of the request he started from.
  const [basis] = useState(() => reportBasis(request));
  return useChange({
    send: async () => {
      // One snapshot serves the body, the control results and seenParts, so typing during the
      // awaits below cannot make them disagree.
      const typed = form.get();
      const body = {
        ...buildCompletePayload(completeFormOf(typed, request.type)),
        controlResults: controlResultsOf(requestControlSteps(request.workTypes), typed.controlDraft),
      };
      // What the queue had before must be read first: its list is written whole.
      await start();
      // Passed as a function, so the queue is asked when sendCompletion calls it and not before.
      // Photos still being made are waited for first, or the check could miss one that is not in
      // the queue yet.
      const hasPhotos = async () => {
        await photosMade(request.id);
        return photos.hasUnsent(request.id);
      };
      const outcome = await sendCompletion(
        { request, body, basis, seenParts: typed.seenParts, hasPhotos },
        { userId: user.id, queue: actions, queries },
      );
      // Returning before done() keeps the typed report and the screen.
      if (outcome === "refused") return;
      await done();
      // The next user of the phone has no part in it.
      if (signedInUserId() !== user.id) return;
      // The question is only for an owner whose report has really been sent. An owner whose report
      // waits on the phone gets the plain message, as the others do.
      if (outcome !== "sent" || user.role !== "OWNER") {
        await tell(...messageOf(outcome, request.number), "Понятно");
      } else if (await ask(CLOSE_NOW)) {
        // He may have gone back to the card by now: only the form gives way.
        leave();
        router.push(requestScreenPath(request.id, "close"));
        // The form has already given way above; going on would call leave() a second time, with
        // the closing screen on top.
        return;
      }
      leave();
    },
    taken: "onPhone",
  });
}

/** Who works alone prices his works himself. */
const CLOSE_NOW = {
  title: "Работы завершены",
  text: "Проставьте стоимость и закройте заявку — акт сформируется сам",
  yes: "Закрыть заявку",
  no: "Позже",
};

/**
 * "refused" is excluded because the caller has returned by then, which lets the switch cover each
 * remaining outcome without a default. The pair is spread into tell() as its title and text.
 */
function messageOf(outcome: Exclude<Outcome, "refused">, number: string): [title: string, text: string] {
  switch (outcome) {
    case "sent":
      return ["Отправлено", "Работы переданы диспетчеру на проверку"];
    case "network":
      return [
        "Нет связи",
        `Отчёт по заявке ${number} сохранён на телефоне и отправится сам, когда появится сеть`,
      ];
    case "changed":
      return [
        "Отчёт уже изменили",
        "Пока вы писали, отчёт по заявке изменил диспетчер. На карточке видны оба — выберите, какой отправить",
      ];
    case "user":
      return [
        "Отчёт сохранён на телефоне",
        "Он отправится после того, что ждёт вашего решения на карточке заявки",
      ];
    case "access":
      return ["Отчёт сохранён на телефоне", "Он отправится, когда доступ вернётся"];
    case "colleague":
      return [
        "Отчёт сохранён на телефоне",
        "На этом телефоне ждёт действие вашего коллеги по этой заявке: отчёт отправится после него, когда он войдёт",
      ];
  }
}
