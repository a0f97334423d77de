/*
 * Shows one visit to the service, the fleet or the factory, and offers the actions that the
 * visit's right flags allow to that side. What the fleet or the factory presses becomes a body in
 * visitForms, is posted below the side's path with the version on the screen, and counts as taken
 * once the side's own query shows it. The answer form and the separate crew button share one form
 * and one change, so both use the same note and the same busy state. The service instead gets the
 * button that creates a request for an outside crew.
 */
import { router } from "expo-router";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes, hasKept } from "@/core/taken";
import { requestPath } from "@/model/requests/requestLinks";
import { WARRANTY_VISIT_LIMITS } from "@/model/warranty/visitCodes";
import { Failure } from "@/ui/Failure";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { refusalLacks } from "@/ui/tooShort";
import { type Change, useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useMinute } from "@/ui/useMinute";
import { type WarrantyVisit, warrantyVisit } from "../warrantyVisit";
import { CrewChoice } from "./CrewChoice";
import { CrewVisitReport } from "./CrewVisitReport";
import { DecideClaim } from "./DecideClaim";
import { MoveAndWithdraw } from "./MoveAndWithdraw";
import { approval, CREW, crewGrant, refusal, type VisitAnswer } from "./visitForms";
import { partyAnswer, visitLines } from "./visitRules";
import { TOUCHED_BY_VISIT, type VisitSide } from "./visitSides";

interface Props {
  visit: WarrantyVisit;
  /** Who looks at it. */
  side: VisitSide;
}

const ALLOW_CREW = "Разрешить внешнюю бригаду с биржи";

/** One visit, with what the viewing company may do about it now. */
export function VisitCard({ visit, side }: Props) {
  // The fleet and the factory answer a visit, while the service gets the crew request below, so
  // the two sets of buttons exclude each other.
  const answers = side.view !== "service";
  // Held here and not in AnswerForm, because the crew button sends the same note and may show
  // while AnswerForm does not.
  const form = useForm({ crew: CREW.no, note: "" });
  const answer = useAnswer(visit, side);
  return (
    <>
      <Lines of={visitLines(visit, side.view, useMinute())} />
      {answers && visit.canGrantCrew && (
        <PrimaryButton
          secondary
          title={ALLOW_CREW}
          busy={answer.busy}
          onPress={() => answer.run(crewGrant(form.get()))}
        />
      )}
      <MoveAndWithdraw visit={visit} side={side} />
      {/* What was ticked and typed belongs to the report that was read. */}
      <CrewVisitReport key={visit.report?.version} visit={visit} side={side} />
      {side.view === "factory" && visit.canDecideClaim && <DecideClaim side={side} />}
      {answers && visit.canAnswer ? (
        <AnswerForm form={form} answer={answer} asksForCrew={visit.crewRequested} />
      ) : (
        <Failure of={[answer]} />
      )}
      <CrewRequest visit={visit} mayCreate={!answers && visit.canCreateCrew} />
    </>
  );
}

/** What the fleet or the factory says to the visit. */
const useAnswer = (visit: WarrantyVisit, side: VisitSide) =>
  useChange({
    send: (body: VisitAnswer) =>
      api(side.path + at("answer"), { method: "POST", body: { ...body, version: visit.version } }),
    taken: ({ action, allowCrew, note }) =>
      side.becomes((now) => {
        const said = partyAnswer(now, side.view);
        // A grant leaves the decision as it was, and its body carries allowCrew false. Comparing
        // all three fields would set that false against the permission just given, so the
        // permission alone is looked at.
        if (action === "ALLOW_CREW") return said.allowsCrew;
        // The note belongs to the comparison because the same decision may already stand with
        // another note.
        return hasKept(said, { decision: action, allowsCrew: allowCrew, note });
      }),
    refresh: TOUCHED_BY_VISIT,
    refused: "here",
  });

interface AnswerProps {
  form: FormStore<"crew" | "note">;
  answer: Change<VisitAnswer>;
  asksForCrew: boolean;
}

/**
 * Both buttons read the same two fields. Where no crew was asked for, the choice is not drawn,
 * crew keeps its initial CREW.no, and an approval goes out with allowCrew false. Approving works
 * without a comment, whereas refusal() gives null for a blank one.
 */
const AnswerForm = ({ form, answer, asksForCrew }: AnswerProps) => (
  <Form
    of={form}
    body={approval}
    change={answer}
    save="Согласовать выезд"
    other={{ title: "Отклонить", body: refusal, lacks: (typed) => refusalLacks(typed.note, 1) }}
  >
    {asksForCrew && <CrewChoice of={form} label={ALLOW_CREW} />}
    <FormField
      of={form}
      name="note"
      label="Комментарий или причина отказа"
      multiline
      maxLength={WARRANTY_VISIT_LIMITS.ANSWER_MAX}
    />
  </Form>
);

/** The request under which a crew from outside is looked for on the exchange. */
function CrewRequest({ visit, mayCreate }: { visit: WarrantyVisit; mayCreate: boolean }) {
  const { requestId, crewRequestId } = visit;
  const create = useChange({
    // The change passes a key along with the send, so that a repeated request can be told from a
    // second order for another crew request.
    send: (_, { key }) =>
      api(at("requests", requestId, "warranty-visit", "crew"), {
        method: "POST",
        idempotencyKey: key,
      }),
    // Reads the visit as the service does, since the creating button is offered to the service
    // alone. A visit that is null there counts as not yet created.
    taken: () => becomes(warrantyVisit(requestId), ({ visit: now }) => !!now?.crewRequestId),
    refresh: TOUCHED_BY_VISIT,
    refused: "here",
  });
  return (
    <>
      {mayCreate && (
        <PrimaryButton title="Создать заявку для бригады" busy={create.busy} onPress={create.run} />
      )}
      {crewRequestId && (
        <PrimaryButton
          secondary
          title="Открыть заявку бригады для публикации"
          onPress={() => router.push(requestPath(crewRequestId))}
        />
      )}
      <Failure of={[create]} />
    </>
  );
}
