/*
 * Shows how the trial of a template version stands and offers what its state allows: preparing it,
 * publishing it or calling it off. The state comes from the request, and no copy of it is kept
 * here. Publishing and calling off share one change, whose argument picks the question to ask and
 * also ends the path of the call.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes } from "@/core/taken";
import type { RequestWorkType } from "@/model/requests/requestDetail";
import { Failure } from "@/ui/Failure";
import { InPlace } from "@/ui/InPlace";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useChange } from "@/ui/useChange";
import { requestDetail } from "../queries";
import { PilotForm } from "./PilotForm";

type Pilot = NonNullable<RequestWorkType["pilot"]>;

interface Props {
  /** The request's copy. */
  template: RequestWorkType;
  pilot: Pilot;
  requestId: string;
}

/**
 * A state without an entry, such as AVAILABLE, gets an empty caption.
 */
const SAID: { readonly [S in Pilot["state"]]?: string } = {
  BLOCKED: "Пробная версия проверяется в другой заявке",
  RUNNING: "Версия проверяется в этой заявке. Публикация доступна после её закрытия.",
  READY: "Пробная заявка закрыта. Версию можно опубликовать для новых заявок.",
  CANCELLED: "Пробная заявка отменена",
};

/**
 * A cancelled trial counts too: it still has to be discarded, and this is what keeps the button
 * for that on the screen.
 */
const isUnderWay = ({ state }: Pilot) => state === "RUNNING" || state === "READY" || state === "CANCELLED";

const QUESTIONS = {
  publish: { title: "Опубликовать версию для новых заявок?", yes: "Опубликовать" },
  discard: { title: "Отменить пробное применение?", yes: "Отменить", no: "Назад" },
};

/** The trial of a changed template on one real request, before all new ones get it. */
export function TemplatePilot({ template, pilot, requestId }: Props) {
  const { version, state, canManage } = pilot;
  // While either action runs, both buttons are held through the same `busy`, so publishing and
  // discarding can't be started side by side.
  const finish = useChange<keyof typeof QUESTIONS, unknown>({
    ask: (step) => QUESTIONS[step],
    send: (step) =>
      api(at("work-types", template.id, "pilot", step), { method: "POST", body: { requestId, version } }),
    taken: () =>
      becomes(requestDetail(requestId), ({ workTypes }) => {
        const trial = workTypes.find(({ id }) => id === template.id)?.pilot;
        // One test serves both actions. With version 3 on trial, the step has been taken when the
        // template or its trial is gone, when another version stands there, or when version 3 is
        // back at AVAILABLE; version 3 at READY means not yet.
        return trial?.version !== version || !isUnderWay(trial);
      }),
    refresh: [["requests"], ["work-types"]],
    refused: "here",
  });
  return (
    <>
      <Lines of={[{ text: SAID[state] ?? "", kind: "caption" }]} />
      {canManage && state === "AVAILABLE" && (
        <InPlace title="Подготовить пробную версию">
          {(close) => <PilotForm template={template} version={version} requestId={requestId} close={close} />}
        </InPlace>
      )}
      {canManage && state === "READY" && (
        <PrimaryButton
          secondary
          title="Опубликовать пробную версию"
          busy={finish.busy}
          onPress={() => finish.run("publish")}
        />
      )}
      {canManage && isUnderWay(pilot) && (
        <PrimaryButton
          secondary
          title="Отменить пробное применение"
          disabled={finish.busy}
          onPress={() => finish.run("discard")}
        />
      )}
      <Failure of={[finish]} />
    </>
  );
}
