/*
 * Shows one revision of an act and offers the steps open to the viewer's side. The contractor can
 * remind or withdraw while the revision is pending, the customer can approve or refuse it, and a
 * null side gets neither. All three components of a decision, the step name, the id and the body,
 * go through the one `act` change, whose `busy` flag locks the step buttons together. Texts come
 * from `revisionHead` and `revisionLines`, and the refusal is typed into a store owned by the
 * caller.
 */
import { openPdf } from "@/media/documents";
import { ChangeButton } from "@/ui/ChangeButton";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Lines } from "@/ui/Lines";
import { Missing } from "@/ui/Missing";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { tooShort } from "@/ui/tooShort";
import type { Change } from "@/ui/useChange";
import { useRule } from "@/ui/useRule";
import type { DealSide } from "../deal/dealSide";
import type { ActRevision } from "./revisionRecords";
import { type RevisionStep, revisionHead, revisionLines } from "./revisionRules";

interface Props {
  revision: ActRevision;
  /**
   * Needed whole because `revisionHead` finds the act's present revision by its place in the list.
   */
  all: readonly ActRevision[];
  /** Null for those who only read. */
  side: DealSide | null;
  act: Change<RevisionStep>;
  decision: FormStore<"note">;
  /** Opens the form of a new revision, filled from this one. */
  prepare: (() => void) | undefined;
}

/** One correction of the act, with what the user may do about it. */
export function Revision({ revision, all, side, act, decision, prepare }: Props) {
  const { id, seq, status, decisionNote, pdfUrl } = revision;
  const isPending = status === "PENDING";
  const isEnded = status === "REJECTED" || status === "WITHDRAWN";
  // Returns a press handler, so calling it during render sends nothing. Both steps carry an empty
  // body, as the id says enough.
  const step = (name: "remind" | "withdraw") => () => act.run({ name, id, body: {} });
  return (
    <>
      <Lines of={revisionHead(revision, all)} />
      {side === "contractor" && isPending && (
        <PrimaryButton secondary title="Напомнить заказчику" disabled={act.busy} onPress={step("remind")} />
      )}
      {isEnded && prepare && <PrimaryButton secondary title="Подготовить новую редакцию" onPress={prepare} />}
      <Lines of={revisionLines(revision)} />
      {side === "contractor" && isPending && (
        <PrimaryButton secondary title="Отозвать редакцию" disabled={act.busy} onPress={step("withdraw")} />
      )}
      <Lines of={[decisionNote]} />
      <ChangeButton
        secondary
        title="PDF редакции"
        taken="onPhone"
        send={() => openPdf(pdfUrl, `act-revision-${id}.pdf`, `Редакция № ${seq}`)}
      />
      {side === "customer" && isPending && <Decision revision={revision} act={act} form={decision} />}
    </>
  );
}

interface DecisionProps extends Pick<Props, "revision" | "act"> {
  form: FormStore<"note">;
}

/**
 * Approval is locked once agreed positions have changed since sending, while refusal stays
 * possible. Absent `changedSources` count as no changes.
 */
function Decision({ revision: { id, changedSources = [] }, act, form }: DecisionProps) {
  const hasNote = useRule(form, ({ note }) => !tooShort(note));
  // An approval sends an empty note even if a reason was typed. A refusal reads the note from the
  // store at the press.
  const decide = (approve: boolean) =>
    act.run({ name: "decide", id, body: { approve, note: approve ? "" : form.get().note } });
  return (
    <>
      {/* While a refusal is typed, nothing calls for the opposite. */}
      <PrimaryButton
        secondary={hasNote}
        title="Подтвердить редакцию"
        disabled={changedSources.length > 0 || act.busy}
        onPress={() => decide(true)}
      />
      <FormField of={form} name="note" label="Причина отказа" multiline maxLength={1000} />
      <Missing of={form} names={({ note }) => [tooShort(note, 3, "причина отказа")]} />
      <PrimaryButton
        secondary
        title="Отклонить редакцию"
        disabled={!hasNote || act.busy}
        onPress={() => decide(false)}
      />
    </>
  );
}
