/*
 * Shows one suspicious batch with its stock lots and offers two steps on it: assigning a person
 * with a day, and finishing with a cause and a decision. A single state says which form is open,
 * and the buttons give way to that form until it closes. Both forms send through useBatchStep, so
 * they share the address, the way a step is recognised in the statistics, and the closing
 * afterwards.
 */
import { useState } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { holds } from "@/core/taken";
import { dayError, formatDateInput } from "@/model/time/dateInput";
import { StockLots } from "@/stock/lots/StockLots";
import { DateField } from "@/ui/DateField";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { OptionRow } from "@/ui/OptionRow";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { useTheme } from "@/ui/theme";
import { tooShort } from "@/ui/tooShort";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { assignment, type BatchStep, finding, investigationLines, shows } from "./batchRules";
import { type BatchInvestigationItem, type BatchInvestigationList, defectStats } from "./defectStats";

interface Props {
  item: BatchInvestigationItem;
  /** None for a user who assigns nobody. */
  assignees: BatchInvestigationList["assignees"] | null;
}

/** A suspicious batch: who checks it, what he finds, and what the company has of it. */
export function InvestigatedBatch({ item, assignees }: Props) {
  const { batch, investigation } = item;
  // One value and not two flags, so the two forms cannot be open together. Null means that the
  // buttons are shown.
  const [open, setOpen] = useState<BatchStep["action"] | null>(null);
  // What was found so far stays when the form is closed and opened again.
  const found = useForm({ cause: "", decision: "" });
  const close = () => setOpen(null);
  // Assigning is offered until the investigation has finishedAt, and also when there is no
  // investigation yet; finishing hangs on canFinish alone. A user may therefore see both buttons,
  // one or none.
  return (
    <>
      <Lines of={investigationLines(item)} />
      <StockLots code={batch} />
      {!open && (
        <SideBySide buttons>
          {assignees && !investigation?.finishedAt && (
            <PrimaryButton
              secondary
              title={investigation ? "Изменить назначение" : "Назначить проверку"}
              onPress={() => setOpen("ASSIGN")}
            />
          )}
          {investigation?.canFinish && (
            <PrimaryButton secondary title="Завершить проверку" onPress={() => setOpen("FINISH")} />
          )}
        </SideBySide>
      )}
      {open === "ASSIGN" && <AssignForm item={item} assignees={assignees ?? []} close={close} />}
      {open === "FINISH" && <FinishForm item={item} form={found} close={close} />}
    </>
  );
}

/**
 * The key is renamed because the search below takes a key out of each item as well; under the same
 * name the inner one would hide this one, and the comparison would hold for any batch.
 */
function useBatchStep({ key: batchKey }: BatchInvestigationItem, done: () => void) {
  return useChange({
    send: (body: BatchStep) =>
      api(at("incoming-claims", "batch-investigations", batchKey), { method: "PATCH", body }),
    // The step counts as taken when this batch is in the statistics and its investigation shows
    // what was sent. Finding the batch is not enough, since it was listed before the step too.
    // Statistics without investigations give false.
    taken: (step) =>
      holds(
        defectStats(),
        ({ batchInvestigations }) =>
          !!batchInvestigations?.items.some(
            ({ key, investigation }) => key === batchKey && shows(investigation, step),
          ),
      ),
    refused: "here",
    done,
  });
}

interface AssignProps {
  item: BatchInvestigationItem;
  assignees: BatchInvestigationList["assignees"];
  close(): void;
}

/**
 * Mounted anew at each opening, so its fields start from the saved investigation and an unsaved
 * choice is gone after closing.
 */
function AssignForm({ item, assignees, close }: AssignProps) {
  const { text } = useTheme();
  // Before the first assignment there is no investigation: the person becomes an empty string,
  // which lacks reports as missing, and the day stays undefined and is turned into an empty field
  // below.
  const { assigneeId = "", dueOn } = item.investigation ?? {};
  const form = useForm({ assigneeId, dueOn: dueOn ? formatDateInput(dueOn) : "" });
  // Marks the row of the chosen person. If that person is no longer among the assignees, no row is
  // marked, though the form still holds the id.
  const chosen = useRule(form, (typed) => typed.assigneeId);
  const assign = useBatchStep(item, close);
  return (
    <Form
      of={form}
      body={assignment}
      lacks={(typed) => [!typed.assigneeId && "ответственный", !typed.dueOn.trim() && "срок проверки"]}
      change={assign}
      save="Сохранить назначение"
      cancel={close}
    >
      <Group gap="sm">
        <Text style={text.caption}>Ответственный</Text>
        {assignees.map(({ id, fullName }) => (
          <OptionRow
            key={id}
            selected={id === chosen}
            title={fullName}
            onPress={() => form.fill({ assigneeId: id })}
          />
        ))}
      </Group>
      <DateField of={form} name="dueOn" label="Срок проверки" error={(typed) => dayError(typed.dueOn)} />
    </Form>
  );
}

interface FinishProps {
  item: BatchInvestigationItem;
  form: FormStore<"cause" | "decision">;
  close(): void;
}

/**
 * Exists only while its step is open, so it is given the form by InvestigatedBatch; a form made
 * here, as AssignForm does, would lose the typed cause and decision on closing.
 */
function FinishForm({ item, form, close }: FinishProps) {
  const finish = useBatchStep(item, close);
  return (
    <Form
      of={form}
      body={finding}
      lacks={({ cause, decision }) => [tooShort(cause, 3, "причина"), tooShort(decision, 3, "решение")]}
      change={finish}
      save="Сохранить решение"
      cancel={close}
    >
      <FormField of={form} name="cause" label="Причина" multiline maxLength={2000} />
      <FormField of={form} name="decision" label="Решение" multiline maxLength={2000} />
    </Form>
  );
}
