/*
 * Lets the user change a copy of a request's template and sends it as a trial version bound to
 * that request. The hours live in one form store, the steps and the parts in two row lists, and
 * they meet only when the main button hands a snapshot of all three to `start`. From there
 * `pilotTemplateDraft` turns the typed values into a draft, once for sending and once more for
 * judging whether the server has taken it. Success closes the form.
 */
import { StyleSheet, Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes, hasKept } from "@/core/taken";
import type { RequestWorkType } from "@/model/requests/requestDetail";
import {
  emptyPilotPart,
  emptyPilotStep,
  type PilotPart,
  type PilotStep,
  pilotFormFrom,
  pilotTemplateDraft,
} from "@/model/templates/templatePilots";
import { WORK_TYPE_PARTS_MAX, WORK_TYPE_STEPS_MAX } from "@/model/templates/workTypes";
import { Choice } from "@/ui/Choice";
import { Failure } from "@/ui/Failure";
import { FormField } from "@/ui/FormField";
import type { FormStore, Store } from "@/ui/formStore";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { RowFrame } from "@/ui/RowFrame";
import { spacing, useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useFormVersion } from "@/ui/useFormVersion";
import { useRowKeys, useRows } from "@/ui/useRows";
import { useRule } from "@/ui/useRule";
import { requestDetail } from "../queries";
import { controlChoices, ToleranceFields } from "./ControlFields";

interface Props {
  template: RequestWorkType;
  /** The number that the trial gets. */
  version: number;
  requestId: string;
  /**
   * Called after success and by the cancel button, which is disabled while a send is running.
   */
  close(): void;
}

/** A changed version of a template, for this request only. */
export function PilotForm({ template, version, requestId, close }: Props) {
  const { text } = useTheme();
  const first = pilotFormFrom(template);
  const form = useForm({ hours: first.hours });
  const steps = useRows(first.steps);
  const parts = useRows(first.parts);
  // Keys, not positions, identify the rows. Removing the second of three leaves the third with its
  // own key and typed text, and only its shown number drops from 3 to 2.
  const stepKeys = useRowKeys(steps);
  const partKeys = useRowKeys(parts);
  // The version here is the request's `updatedAt`, not the number of the trial. `sent` picks this
  // template's entry out of the request and is undefined when the request no longer has it.
  const withVersion = useFormVersion(requestDetail(requestId), (request) => ({
    version: request.updatedAt,
    sent: request.workTypes.find(({ id }) => id === template.id),
  }));
  const start = useChange<Entered, unknown>({
    send: async (entered, { key }) => {
      // This throws on input that makes no draft. Thrown here, the error rejects the send before
      // any call goes out, and `Failure` above the main button can show it.
      const draft = pilotTemplateDraft(entered);
      return withVersion((ifMatch) =>
        api(at("work-types", template.id, "pilot"), {
          method: "POST",
          body: { requestId, version, draft },
          ifMatch,
          idempotencyKey: key,
        }),
      );
    },
    // Decides from the request itself whether the trial has arrived. The id alone would prove
    // nothing, since the request had this template before, so the version and the values of the
    // draft have to match as well.
    taken: (entered) => {
      const draft = draftOf(entered);
      // It is refused before it leaves.
      if (!draft) return "onPhone";
      return becomes(requestDetail(requestId), ({ workTypes }) =>
        workTypes.some((one) => hasKept(one, { id: template.id, version, ...draft })),
      );
    },
    refresh: [["requests"], ["work-types"]],
    refused: "here",
    done: close,
  });
  return (
    <>
      <FormField of={form} name="hours" label="Нормо-часы" keyboardType="decimal-pad" />
      <Text style={[text.label, styles.label]}>Шаги ремонта</Text>
      {stepKeys.map((key, index) => (
        <RowFrame key={key}>
          <StepFields row={steps.row(key)} number={index + 1} />
          <Lines of={[{ text: "Убрать шаг", tone: "crit", press: () => steps.remove(key) }]} />
        </RowFrame>
      ))}
      <PrimaryButton
        secondary
        title="Добавить шаг"
        disabled={stepKeys.length >= WORK_TYPE_STEPS_MAX}
        onPress={() => steps.add(emptyPilotStep())}
      />
      <Text style={[text.label, styles.label]}>Запчасти</Text>
      {partKeys.map((key) => (
        <RowFrame key={key}>
          <PartFields row={parts.row(key)} />
          <Lines of={[{ text: "Убрать запчасть", tone: "crit", press: () => parts.remove(key) }]} />
        </RowFrame>
      ))}
      <PrimaryButton
        secondary
        title="Добавить запчасть"
        disabled={partKeys.length >= WORK_TYPE_PARTS_MAX}
        onPress={() => parts.add(emptyPilotPart())}
      />
      <Failure of={[start]} />
      <PrimaryButton
        title="Применить только к этой заявке"
        busy={start.busy}
        onPress={() => start.run({ ...form.get(), steps: steps.entered(), parts: parts.entered() })}
      />
      <PrimaryButton secondary title="Отмена" disabled={start.busy} onPress={close} />
    </>
  );
}

/**
 * Derived from the function that consumes it, so a changed parameter there shows up as a type
 * error at the button that gathers the values.
 */
type Entered = Parameters<typeof pilotTemplateDraft>[0];

/** Nothing while something is wrong; `send` tells what. */
function draftOf(entered: Entered) {
  // The reason for the failure is dropped here, as the caller only needs to know that there is no
  // draft to compare with.
  try {
    return pilotTemplateDraft(entered);
  } catch {
    return null;
  }
}

const KINDS = controlChoices("Без контроля");
const TOLERANCE = { unit: "Единица", min: "От", max: "До" };

/**
 * Bounds are asked only of a step that is measured, alone or along with the other control.
 * Choosing another kind fills in `kind` and nothing else, so bounds that were typed before are not
 * cleared by it.
 */
function StepFields({ row, number }: { row: Store<PilotStep>; number: number }) {
  const texts: FormStore<"name"> = row;
  const kind = useRule(row, (step) => step.kind);
  return (
    <>
      <FormField of={texts} name="name" label={`Шаг ${number}`} multiline />
      <Choice
        spoken={`Контроль шага ${number}`}
        value={kind}
        options={KINDS}
        onChange={(next) => row.fill({ kind: next })}
      />
      {(kind === "MEASUREMENT" || kind === "BOTH") && (
        <ToleranceFields
          labels={TOLERANCE}
          of={{
            // The tolerance is an object inside the step, and this adapter lets the fields use it
            // as a form of its own.
            get: () => row.get().tolerance,
            // Only the changed fields arrive, so they are laid over the current tolerance: typing
            // 5 as the lower bound gives `{ min: "5" }`, and `unit` and `max` survive. The
            // tolerance is read at the moment of typing, not at the last render, so that two quick
            // edits don't undo each other.
            fill: (typed) => row.fill({ tolerance: { ...row.get().tolerance, ...typed } }),
            subscribe: row.subscribe,
          }}
        />
      )}
    </>
  );
}

/**
 * The quantity is the one field that keeps the link to the catalog: three pieces instead of two
 * are still the same part.
 */
function PartFields({ row }: { row: Store<PilotPart> }) {
  const texts: FormStore<"name" | "article" | "quantity" | "unit"> = row;
  // With another name, article or unit it is no longer the part from the catalog.
  const unlink = () => row.fill({ partId: null });
  return (
    <>
      <FormField of={texts} name="name" label="Наименование" onChangeText={unlink} />
      <FormField of={texts} name="article" label="Артикул" onChangeText={unlink} />
      <FormField of={texts} name="quantity" label="Количество" keyboardType="decimal-pad" />
      <FormField of={texts} name="unit" label="Единица" onChangeText={unlink} />
    </>
  );
}

const styles = StyleSheet.create({ label: { paddingTop: spacing.sm } });
