/*
 * Shows how an act differs from the approved estimate and lets the customer answer the differences
 * one by one. One query definition serves the display, the version sent along with a decision and
 * the check whether a decision was stored. The loaded record goes down to the comparison, which
 * puts a decision beside the total and the rows; a press swaps the button for a form. Which form
 * is open is kept above the decisions, under their decision keys.
 */
import { useQuery } from "@tanstack/react-query";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { read } from "@/core/read";
import { hasKept, holds } from "@/core/taken";
import { Entries } from "@/ui/Entries";
import { Failure } from "@/ui/Failure";
import { FormField } from "@/ui/FormField";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { Missing } from "@/ui/Missing";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { tooShort } from "@/ui/tooShort";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useFormVersion } from "@/ui/useFormVersion";
import { useOneOpen } from "@/ui/useOneOpen";
import { useRule } from "@/ui/useRule";
import {
  type ActDecision,
  additionLines,
  type DecisionPoint,
  decidedOn,
  type EstimateActReconciliation,
  pointOf,
  rowLines,
  totalDecisionLine,
  totalLines,
} from "./reconciliationRules";

/**
 * Shared by reading, versioning and checking, so all three look at the same cached record. The
 * answer may be null, and then nothing is drawn inside the loaded block.
 */
const reconciliation = (requestId: string) =>
  read<EstimateActReconciliation | null>(
    ["requests", requestId, "estimate-reconciliation"],
    at("requests", requestId, "estimate-reconciliation"),
  );

/** Where the act departs from the approved estimate, and what the customer says to it. `id`: the request's. */
export function EstimateReconciliation({ id }: { id: string }) {
  const record = useQuery(reconciliation(id));
  return (
    <Loaded of={record} title="Сверка сметы с актом" retry="Повторить загрузку">
      {(known) => known && <Comparison id={id} record={known} />}
    </Loaded>
  );
}

function Comparison({ id, record }: { id: string; record: EstimateActReconciliation }) {
  // Held here and not in the decisions, so that they all share one state of what is open.
  const open = useOneOpen();
  // Rows and additions are drawn as one list and told apart by `seq`, which just the additions
  // have. Additions were approved earlier and get no decision.
  const { totalDecision, rows, additions, canReturn } = record;
  const shared = { id, record, open };
  return (
    <>
      <Lines of={totalLines(record)} />
      {totalDecision && (
        <>
          <Lines of={[totalDecisionLine(totalDecision)]} />
          <Decision
            {...shared}
            point={totalDecision}
            title="Решение по итоговой сумме"
            label="Итоговая сумма"
            mayReturn={false}
          />
        </>
      )}
      <Entries
        of={[...rows, ...additions]}
        by={(one) => ("seq" in one ? one.seq : `${one.kind} ${one.label} ${one.unit}`)}
      >
        {(one) =>
          "seq" in one ? (
            <Lines of={additionLines(one)} />
          ) : (
            <>
              <Lines of={rowLines(one)} />
              <Decision
                {...shared}
                point={one}
                title={`Решение · ${one.label}`}
                label={one.label}
                mayReturn={canReturn}
              />
            </>
          )
        }
      </Entries>
    </>
  );
}

interface DecisionProps {
  /** The request's. */
  id: string;
  record: EstimateActReconciliation;
  point: DecisionPoint;
  open: ReturnType<typeof useOneOpen>;
  /** The button that opens the form. */
  title: string;
  /** What is decided on. */
  label: string;
  /**
   * False for the total, which can be approved but not returned; for rows it follows the record's
   * `canReturn`.
   */
  mayReturn: boolean;
}

function Decision(props: DecisionProps) {
  const { record, point, open, title } = props;
  const key = point.decisionKey;
  // A point without a key has nothing to decide. From here on the key is known to be a string,
  // which the form requires.
  if (!record.canDecide || !key) return null;
  // The form is a component of its own, so its hooks run just while it is open.
  if (open.isOpen(key)) return <DecisionForm {...props} decisionKey={key} />;
  return <PrimaryButton secondary title={title} onPress={() => open.toggle(key)} />;
}

function DecisionForm(props: DecisionProps & { decisionKey: string }) {
  const { id, record, point, open, label, mayReturn, decisionKey: key } = props;
  // Starts from the comment already stored with the point, so that an earlier decision can be
  // amended.
  const form = useForm({ comment: point.decision?.comment ?? "" });
  // Takes from the record its version and what a decision under this key rests on: the point's
  // amounts, the act's total and the decision stored so far.
  const withVersion = useFormVersion(reconciliation(id), (read) => ({
    version: read?.updatedAt,
    sent: decidedOn(read, key),
  }));
  // `send` passes the same kind of list as the form version reads, but with the new decision in
  // place of the stored one. The two stay comparable as long as both are built by `decidedOn`.
  const decide = useChange<ActDecision, unknown>({
    send: (decision) =>
      withVersion(
        (ifMatch) =>
          api(at("requests", id, "estimate-reconciliation", "decisions"), {
            method: "POST",
            body: { key, ...decision },
            ifMatch,
          }),
        decidedOn(record, key, decision),
      ),
    // Looks the point up again by its key in the record as read, and compares the stored decision
    // and comment with those sent.
    taken: (decision) => holds(reconciliation(id), (read) => hasKept(pointOf(read, key)?.decision, decision)),
    refresh: [["requests"]],
    refused: "here",
    // Closes the form of this key by name, whereas the cancel button closes whatever is open.
    done: () => open.closeOne(key),
  });
  // The comment is trimmed before it is sent, and the same trimmed text is what `taken` later
  // looks for in the record.
  const run = (decision: ActDecision["decision"]) =>
    decide.run({ decision, comment: form.get().comment.trim() });
  // Blocks approving and returning alike, since both need a comment; cancelling stays possible.
  const isShort = useRule(form, ({ comment }) => !!tooShort(comment));
  return (
    <>
      <Lines of={[{ text: label, kind: "secondary" }]} />
      <FormField of={form} name="comment" label="Комментарий к решению" multiline maxLength={500} />
      <Missing of={form} names={({ comment }) => [tooShort(comment, 3, "комментарий")]} />
      <Failure of={[decide]} />
      <PrimaryButton
        title="Согласовать отклонение"
        busy={decide.busy}
        disabled={isShort}
        onPress={() => run("APPROVED")}
      />
      {mayReturn && (
        <PrimaryButton
          secondary
          title="Вернуть строку на уточнение"
          disabled={isShort || decide.busy}
          onPress={() => run("RETURNED")}
        />
      )}
      <PrimaryButton secondary title="Отмена" disabled={decide.busy} onPress={open.close} />
    </>
  );
}
