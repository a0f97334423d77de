/*
 * Shows what is known of the site's readiness, the obstacle's task below it, and the two answers
 * that the customer's side may give. Pressing an answer replaces both buttons with a form for its
 * note. The form sends the answer with the visit's previous version and closes when the change is
 * done. Whether the buttons appear, and which of them stands out, is decided in siteRules from the
 * same field work that the card displays.
 */
import { useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { taken } from "@/core/taken";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { tooShort } from "@/ui/tooShort";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { type FleetFieldWork, fieldWorkPath, fleetFieldWork, TOUCHED_BY_FIELD_WORK } from "../queries";
import { useVisitVersion } from "../useVisitVersion";
import { ObstacleTask } from "./ObstacleTask";
import {
  awaitsSiteAnswer,
  holdsAnswer,
  mayAnswerSite,
  type SiteAnswer,
  siteAfter,
  siteAnswer,
  siteLines,
  siteOfVisit,
} from "./siteRules";

interface Props {
  /** The request's. */
  id: string;
  work: FleetFieldWork;
}

/** Whether the engineer can work on the site when he comes, and who removes what is in his way. */
export function SiteReadinessCard({ id, work }: Props) {
  // This is both the open flag and the answer itself: null shows the buttons, a status opens the
  // form for it.
  const [status, setStatus] = useState<SiteAnswer["status"] | null>(null);
  return (
    <Section title="Готовность объекта">
      <Lines of={siteLines(work.siteReadiness)} />
      <ObstacleTask id={id} work={work} />
      {status && <AnswerForm id={id} work={work} status={status} close={() => setStatus(null)} />}
      {!status && mayAnswerSite(work) && (
        <>
          <PrimaryButton
            secondary={!awaitsSiteAnswer(work.siteReadiness)}
            title="Подтвердить готовность"
            onPress={() => setStatus("READY")}
          />
          <PrimaryButton secondary title="Сообщить о препятствии" onPress={() => setStatus("BLOCKED")} />
        </>
      )}
    </Section>
  );
}

interface AnswerProps extends Props, Pick<SiteAnswer, "status"> {
  close(): void;
}

function AnswerForm({ id, work, status, close }: AnswerProps) {
  const form = useForm({ note: "" });
  // The visit's start is watched along with the site, so an answer begun for one day is not sent
  // for another.
  const withVersion = useVisitVersion(id, siteOfVisit);
  const answer = useChange({
    // The whole work is spread because the expected state needs the visit's start too. READY keeps
    // the task, while BLOCKED drops it, so after a new obstacle no assignee, deadline or result is
    // expected.
    send: (body: SiteAnswer) =>
      withVersion(
        (previousVersion) =>
          api(fieldWorkPath(id) + at("site-readiness"), {
            method: "PUT",
            body: { ...body, previousVersion },
          }),
        siteOfVisit({ ...work, siteReadiness: siteAfter(work.siteReadiness, body) }),
      ),
    // Status and trimmed note alone would also match an older, identical answer, so its time has
    // to differ from the one read before.
    taken: (body) =>
      taken(
        fleetFieldWork(id),
        (now, before) => holdsAnswer(now.siteReadiness, before?.siteReadiness, body) || undefined,
      ),
    refresh: TOUCHED_BY_FIELD_WORK,
    refused: "here",
    done: close,
  });
  // READY gives a body even with an empty note, whereas BLOCKED gives null until the note is long
  // enough.
  return (
    <Form
      of={form}
      body={({ note }) => siteAnswer(status, note)}
      lacks={({ note }) => [tooShort(note, 3, "что мешает выезду")]}
      change={answer}
      save="Отправить ответ"
      cancel={close}
    >
      <FormField
        of={form}
        name="note"
        label={status === "READY" ? "Комментарий к готовности" : "Что мешает выезду"}
        multiline
        maxLength={500}
      />
    </Form>
  );
}
