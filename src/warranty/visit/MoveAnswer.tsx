/*
 * Shows a proposed new time and takes one party's yes or no to it. The caller supplies what
 * differs between parties: the path, the party's key and a way to look at the visit afterwards.
 * One form and one change serve the factory, the fleet and an outside crew alike.
 */
import { api } from "@/core/api";
import { hasKept, type Taken } from "@/core/taken";
import type { WarrantyVisitMove } from "@/model/warranty/visitBodies";
import { WARRANTY_VISIT_LIMITS, type WarrantyVisitStage } from "@/model/warranty/visitCodes";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { Lines } from "@/ui/Lines";
import { refusalLacks } from "@/ui/tooShort";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { type MoveAnswer as Answer, moveApproval, moveRefusal } from "./visitForms";
import { moveLines } from "./visitRules";
import { TOUCHED_BY_VISIT } from "./visitSides";

export const MoveInfo = ({ move }: { move: WarrantyVisitMove }) => <Lines of={moveLines(move)} />;

interface Props {
  path: string;
  /** The visit's. */
  version: string;
  /**
   * Picks this party's entry in the move's decisions.
   */
  party: WarrantyVisitStage;
  becomes(is: (visit: { move: WarrantyVisitMove | null }) => boolean): Taken<unknown>;
}

/** Where one of the parties says whether the new time suits it. */
export function MoveAnswer({ path, version, party, becomes }: Props) {
  const form = useForm({ note: "" });
  const answer = useChange({
    // The version is added only here, so the body that taken compares holds the answer alone.
    send: (body: Answer) => api(path, { method: "POST", body: { ...body, version } }),
    // Looks at this party's decision only; what the others answered doesn't count. The visit may
    // have no move by then, hence the optional access.
    taken: (body) => becomes(({ move }) => hasKept(move?.decisions[party], body)),
    refresh: TOUCHED_BY_VISIT,
    refused: "here",
  });
  return (
    <Form
      of={form}
      body={moveApproval}
      change={answer}
      save="Подтвердить перенос"
      other={{
        title: "Отклонить перенос",
        body: moveRefusal,
        // Only a refusal has to give a reason of the minimum length; approval passes no such check
        // here.
        lacks: (typed) => refusalLacks(typed.note, WARRANTY_VISIT_LIMITS.TEXT_MIN),
      }}
    >
      <FormField
        of={form}
        name="note"
        label="Причина отказа или комментарий"
        multiline
        maxLength={WARRANTY_VISIT_LIMITS.TEXT_MAX}
      />
    </Form>
  );
}
