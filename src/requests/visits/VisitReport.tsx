import { useState } from "react";
import { Text, View } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { formOf } from "@/core/formOf";
import { photoPart } from "@/core/photoPart";
import { PickedPhotos } from "@/media/PickedPhotos";
import { removeTemporary } from "@/media/removeTemporary";
import type { PickedPhoto } from "@/media/takePhoto";
import type { VisitCheck } from "@/model/requests/followUpBodies";
import {
  emptyVisitCheckDraft,
  updateVisitCheckDraft,
  type VisitCheckDraft,
} from "@/model/requests/followUpRules";
import type { FollowUpVisit } from "@/model/requests/followUpVisits";
import { Choice } from "@/ui/Choice";
import { Failure } from "@/ui/Failure";
import { Field } from "@/ui/Field";
import { formStore, type Store } from "@/ui/formStore";
import { Missing } from "@/ui/Missing";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { spacing, useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useRule } from "@/ui/useRule";
import {
  checklistOf,
  checksFor,
  holdsReport,
  type ReportDraft,
  reportBody,
  reportLacks,
} from "./reportRules";
import { VISITS, visitBecomes } from "./visitQueries";

const NEW_REPORT: ReportDraft = { report: "", checks: {}, checksOf: "" };

/** Where the engineer reports on a visit, with a result for every item of its checklist. */
export function VisitReport({ visit, listOf }: { visit: FollowUpVisit; listOf: string | undefined }) {
  const [draft] = useState(() => formStore(NEW_REPORT));
  const checklist = checklistOf(visit);
  const ready = useRule(draft, (entered) => reportBody(entered, visit) !== null);
  const save = useChange<NonNullable<ReturnType<typeof reportBody>>, unknown>({
    send: async ({ body, files }, { key }) => {
      const path = at("requests", visit.requestId, "follow-up-visits", visit.id, "report");
      if (files.length === 0) return api(path, { method: "PUT", body });
      const { results, ...fields } = { results: undefined, ...body };
      const photos = files.map((photo, index) => photoPart(photo, `visit-check-${index}.jpg`));
      const form = await formOf({ ...fields, results: JSON.stringify(results) }, { files: photos });
      return api(path, { method: "PUT", form, idempotencyKey: key });
    },
    taken: ({ body }) => visitBecomes(listOf, visit, (now) => !now || holdsReport(now, body)),
    refresh: [VISITS],
    refused: "here",
    done: (_, { files }) => {
      for (const { uri } of files) void removeTemporary(uri);
    },
  });
  const send = () => {
    const report = reportBody(draft.get(), visit);
    if (report) save.run(report);
  };
  return (
    <>
      <ReportText draft={draft} />
      {checklist.map((item, index) => (
        // An item is known by its place alone.
        // biome-ignore lint/suspicious/noArrayIndexKey: see above
        <Check key={index} item={item} index={index} checklist={checklist} draft={draft} />
      ))}
      <Failure of={[save]} />
      <Missing of={draft} names={(entered) => reportLacks(entered, visit)} />
      <PrimaryButton title="Сохранить отчёт выезда" busy={save.busy} disabled={!ready} onPress={send} />
    </>
  );
}

function ReportText({ draft }: Pick<CheckProps, "draft">) {
  return (
    <Field
      label="Отчёт выезда"
      multiline
      maxLength={1500}
      value={useRule(draft, ({ report }) => report)}
      onChangeText={(report) => draft.fill({ report })}
    />
  );
}

interface CheckProps {
  item: VisitCheck;
  index: number;
  checklist: readonly VisitCheck[];
  draft: Store<ReportDraft>;
}

const OUTCOMES = [
  { value: false, label: "Проверено" },
  { value: true, label: "Не удалось проверить" },
];

function Check({ item: { label, kind }, index, checklist, draft }: CheckProps) {
  const { text } = useTheme();
  const checkIn = (entered: ReportDraft) =>
    checksFor(entered, checklist)[index] ?? emptyVisitCheckDraft<PickedPhoto>();
  const enter = (patch: Partial<VisitCheckDraft<PickedPhoto>>) =>
    draft.fill({
      checks: updateVisitCheckDraft(checksFor(draft.get(), checklist), index, patch),
      checksOf: JSON.stringify(checklist),
    });
  const skipped = useRule(draft, (entered) => checkIn(entered).skipped);
  const note = useRule(draft, (entered) => checkIn(entered).note);
  const measurement = useRule(draft, (entered) => checkIn(entered).measurement);
  const photoUri = useRule(draft, (entered) => checkIn(entered).photo?.uri);
  return (
    <View role="group" aria-label={label} style={{ gap: spacing.lg }}>
      <Text style={text.body}>{label}</Text>
      <Choice
        spoken={label}
        value={skipped}
        options={OUTCOMES}
        onChange={(chosen) => enter({ skipped: chosen })}
      />
      <Field
        label={skipped ? "Причина" : "Результат проверки"}
        multiline
        maxLength={500}
        value={note}
        onChangeText={(typed) => enter({ note: typed })}
      />
      {!skipped && kind === "MEASUREMENT" && (
        <Field
          label="Замер с единицей измерения"
          maxLength={100}
          value={measurement ?? ""}
          onChangeText={(typed) => enter({ measurement: typed })}
        />
      )}
      {!skipped && kind === "PHOTO" && (
        <PickedPhotos
          photos={photosAt(photoUri, draft, checkIn)}
          onChange={([photo]) => enter({ photo })}
          limit={1}
          label="Фото результата"
        />
      )}
    </View>
  );
}

/** The photo itself; its address tells the compiler when there is another. */
function photosAt(
  uri: string | undefined,
  draft: Store<ReportDraft>,
  checkIn: (entered: ReportDraft) => VisitCheckDraft<PickedPhoto>,
): PickedPhoto[] {
  const { photo } = checkIn(draft.get());
  return uri && photo ? [photo] : [];
}
