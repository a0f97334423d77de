/*
 * Takes the engineer's report on a visit, with a result for each checklist item, and keeps it as a
 * draft on the phone until it is saved. VisitReport first looks for an earlier draft and drops one
 * that the visit already holds; ReportForm then starts from what remains. All the fields write to
 * one draft store, from which reportBody makes what is sent, or null while something is missing.
 * After a save the draft file is removed first, and then a new key starts an empty form.
 */
import { useState } from "react";
import { Text, View } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { formOf } from "@/core/formOf";
import { photoPart } from "@/core/photoPart";
import { useSession } from "@/core/session";
import { tell } from "@/device/dialogs";
import { PickedPhotos } from "@/media/PickedPhotos";
import { PHOTO_NOT_KEPT, type PickedPhoto } from "@/media/takePhoto";
import type { VisitCheck } from "@/model/requests/followUpBodies";
import {
  emptyVisitCheckDraft,
  updateVisitCheckDraft,
  type VisitCheckDraft,
} from "@/model/requests/followUpRules";
import type { FollowUpVisit } from "@/model/requests/followUpVisits";
import { formDraftFile } from "@/sync/formDrafts";
import { Choice } from "@/ui/Choice";
import { Failure } from "@/ui/Failure";
import { Field } from "@/ui/Field";
import type { Store } from "@/ui/formStore";
import { Missing } from "@/ui/Missing";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { spacing, useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useDraft } from "@/ui/useDraft";
import { useRule } from "@/ui/useRule";
import { EarlierDraft } from "../EarlierDraft";
import { enterReport, forgetReport, keepCheckPhoto, reportIn } from "./reportDrafts";
import {
  checklistOf,
  checksFor,
  holdsReport,
  isBegun,
  isSaved,
  type ReportDraft,
  reportBody,
  reportLacks,
} from "./reportRules";
import { VISITS, visitBecomes } from "./visitQueries";

/** Where the engineer reports on a visit. What he has entered stays on the phone until it is saved. */
export function VisitReport({ visit }: { visit: FollowUpVisit }) {
  // Named by both user and visit, so people who share a phone, or two visits of one engineer, do
  // not get each other's drafts.
  const file = formDraftFile("visit-report", useSession().user?.id ?? "", visit.id);
  const [saves, setSaves] = useState(0);
  // Also cleans up: a draft that matches the saved report is deleted here and not offered. That is
  // the case when a report was saved but the app closed before its draft was removed.
  const isNews = (typed: ReportDraft) => {
    if (!isSaved(typed, visit)) return true;
    void forgetReport(file, typed);
    return false;
  };
  return (
    // After a save the form begins anew.
    <EarlierDraft<ReportDraft> key={saves} file={file} isNews={isNews}>
      {(earlier) => (
        <ReportForm
          visit={visit}
          file={file}
          earlier={earlier?.typed}
          saved={() => void forgetReport(file).then(() => setSaves(saves + 1))}
        />
      )}
    </EarlierDraft>
  );
}

interface FormProps {
  visit: FollowUpVisit;
  /** Where its draft is kept. */
  file: string;
  /**
   * Undefined when no draft was found; otherwise it also tells Missing that the form was already
   * begun.
   */
  earlier: ReportDraft | undefined;
  saved(): void;
}

/** The report's text, and a result for every item of the visit's checklist. */
function ReportForm({ visit, file, earlier, saved }: FormProps) {
  // Built once per mount, so later renders keep the same store with what was typed. The changing
  // key in VisitReport is what gives a new one.
  const [draft] = useState(() => reportIn(file, earlier));
  // The draft is wrapped as { typed }, the shape from which VisitReport reads earlier.typed. Null
  // stands for a form with nothing entered, so an untouched form is not kept as a draft.
  useDraft(draft, file, (typed) => (isBegun(typed) ? { typed } : null));
  const checklist = checklistOf(visit);
  // Uses the same reportBody as send, so the button is enabled exactly when there is something
  // complete to send.
  const ready = useRule(draft, (entered) => reportBody(entered, visit) !== null);
  const save = useChange<NonNullable<ReturnType<typeof reportBody>>, unknown>({
    send: async ({ body, files }, { key }) => {
      const path = at("requests", visit.requestId, "follow-up-visits", visit.id, "report");
      // Without photos the body goes as plain JSON; only files need the multipart form below.
      if (files.length === 0) return api(path, { method: "PUT", body });
      // The leading undefined lets results be taken out even of a body that has none: the spread
      // overwrites it when there is one. The list is pulled apart from the other fields because it
      // travels in the form as a single JSON string.
      const { results, ...fields } = { results: undefined, ...body };
      // The number counts the sent files, not the checklist items: if only the third item has a
      // photo, it is still visit-check-0.jpg.
      const photos = files.map((photo, index) => photoPart(photo, `visit-check-${index}.jpg`));
      const form = await formOf({ ...fields, results: JSON.stringify(results) }, { files: photos });
      return api(path, { method: "PUT", form, idempotencyKey: key });
    },
    // From his own list a visit also goes when somebody else gets it: only its request tells whether it is reported.
    taken: ({ body }) => visitBecomes(visit.requestId, visit, (now) => !!now && holdsReport(now, body)),
    refresh: [VISITS],
    refused: "here",
    // Compares the present entries with what was sent. If the engineer sent "Pump checked" and
    // typed one more word meanwhile, the texts differ, saved is not called, and both form and
    // draft stay. Both sides come from reportBody, so equal entries give the same JSON.
    done: (_, sent) => {
      // What was entered while it went out stays.
      if (JSON.stringify(reportBody(draft.get(), visit)) === JSON.stringify(sent)) saved();
    },
  });
  // Reads the store when pressed and not the rendered values, so the last typed character is
  // included.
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
      <Missing of={draft} begun={!!earlier} names={(entered) => reportLacks(entered, visit)} />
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

/**
 * The values are those of the skipped flag, so false means the item was checked.
 */
const OUTCOMES = [
  { value: false, label: "Проверено" },
  { value: true, label: "Не удалось проверить" },
];

function Check({ item: { label, kind }, index, checklist, draft }: CheckProps) {
  const { text } = useTheme();
  // Answers are matched to items by index. The empty draft stands in where there is no entry at
  // that place, so the fields below can read it without a test.
  const checkIn = (entered: ReportDraft) =>
    checksFor(entered, checklist)[index] ?? emptyVisitCheckDraft<PickedPhoto>();
  // Starts from draft.get() at the time of the call, so an entry made since the last render is not
  // overwritten. The checklist is stored as text beside the answers because these know only their
  // place in it: after a change to the list, index 1 may mean another item.
  const enter = (patch: Partial<VisitCheckDraft<PickedPhoto>>) =>
    enterReport(draft, {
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
          onChange={([photo]) => {
            // Removing the photo gives an empty list, so photo is undefined here and the patch
            // clears it.
            if (!photo) return enter({ photo });
            // The photo enters the draft only after it has been kept, and what is entered is the
            // kept one. If keeping fails, the draft stays as it was and a dialog says so. Text
            // typed while waiting survives, since enter reads the draft again.
            keepCheckPhoto(photo).then(
              (kept) => enter({ photo: kept }),
              () => tell(...PHOTO_NOT_KEPT),
            );
          }}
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
  // The rendered uri only signals a change; the object comes from the store. Both must be there,
  // so the list has one photo or none, in line with the limit of 1.
  const { photo } = checkIn(draft.get());
  return uri && photo ? [photo] : [];
}
