import { useSyncExternalStore } from "react";
import { controlKey, type RequestControlStep } from "@/model/requests/controlSteps";
import type { FormStore, Store, Typed } from "@/ui/formStore";
import { type Plain, useRule } from "@/ui/useRule";
import type { CompletePartRow } from "./reportDraft";
import type { TypedReport } from "./typedReport";

/** What the engineer has entered, kept outside React: a key typed draws its field and not the forty around it. */
export type ReportStore = Store<TypedReport>;

/** The picked works: the same list until one comes or goes. */
export const usePickedWorks = (form: ReportStore) =>
  useSyncExternalStore(form.subscribe, () => form.get().pickedWorks);

/** One record inside the form as a form of its own, so that its fields are ordinary ones. */
function inside<Name extends string>(
  form: ReportStore,
  read: (all: TypedReport) => Typed<Name>,
  change: (all: TypedReport, texts: Partial<Typed<Name>>) => Partial<TypedReport>,
): FormStore<Name> {
  return {
    get: () => read(form.get()),
    fill: (texts) => form.fill(change(form.get(), texts)),
    subscribe: form.subscribe,
  };
}

export const reportTexts = (form: ReportStore) =>
  inside<"report" | "hours" | "equipmentHours" | "signerName">(
    form,
    (all) => all,
    (_, texts) => texts,
  );

export const claimTexts = (form: ReportStore) =>
  inside<keyof TypedReport["claim"]>(
    form,
    ({ claim }) => claim,
    ({ claim }, texts) => ({ claim: { ...claim, ...texts } }),
  );

export const failureTexts = (form: ReportStore) =>
  inside<keyof TypedReport["failure"]>(
    form,
    ({ failure }) => failure,
    ({ failure }, texts) => ({ failure: { ...failure, ...texts } }),
  );

const NO_RESULT = { measurement: "", measurementBefore: "", photoId: "", reason: "" };

export const controlTexts = (form: ReportStore, step: RequestControlStep) => {
  const key = controlKey(step);
  return inside<keyof typeof NO_RESULT>(
    form,
    ({ controlDraft }) => ({ ...NO_RESULT, ...controlDraft[key] }),
    ({ controlDraft }, texts) => ({
      controlDraft: { ...controlDraft, [key]: { ...controlDraft[key], ...texts } },
    }),
  );
};

export const changeRow = (
  { parts }: TypedReport,
  key: string,
  change: Partial<CompletePartRow>,
): Partial<TypedReport> => ({ parts: parts.map((row) => (row.key === key ? { ...row, ...change } : row)) });

const NO_ROW = { name: "", article: "", quantity: "", unit: "" };

export const partTexts = (form: ReportStore, key: string) =>
  inside<keyof typeof NO_ROW>(
    form,
    // A row that was just removed is asked once more before it leaves the screen.
    ({ parts }) => parts.find((row) => row.key === key) ?? NO_ROW,
    (all, texts) => changeRow(all, key, texts),
  );

/** What a rule says of one row of the spent parts. */
export const useRowRule = <Answer extends Plain>(
  form: ReportStore,
  key: string,
  rule: (row: CompletePartRow, place: number) => Answer,
): Answer | null =>
  useRule(form, ({ parts }) => {
    const place = parts.findIndex((row) => row.key === key);
    return place < 0 ? null : rule(parts[place]!, place);
  });
