/*
 * Handles a returned unit that is not as expected: one component shows a reported issue with its
 * photo and the factory's answer, the other collects a new report. The report keeps its kind and
 * text in a form store and its photo in component state. Its body joins them into a DISPUTE_RETURN
 * step with the photo as a file part, which goes out through useUnitStep.
 */
import { useState } from "react";
import { photoPart } from "@/core/photoPart";
import { openFile } from "@/media/documents";
import { removeTemporary } from "@/media/removeTemporary";
import { type PickedPhoto, pickFromLibrary } from "@/media/takePhoto";
import { useNewPhoto } from "@/media/useNewPhoto";
import { dots } from "@/model/text/texts";
import { RETURN_ISSUE_LABELS, RETURN_ISSUES, type ReturnIssue } from "@/model/warranty/claimCodes";
import { Failure } from "@/ui/Failure";
import { Form } from "@/ui/Form";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import type { Typed } from "@/ui/formStore";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { tooShort } from "@/ui/tooShort";
import { useForm } from "@/ui/useForm";
import { type ClaimSide, claimPath } from "../claimSide";
import type { Disposition } from "./dispositionRules";
import { SAID_MIN } from "./unitSteps";
import { type SentStep, type UnitPlace, useUnitStep } from "./useUnitStep";

/**
 * Each NonNullable removes one optional layer: the disposition, its return, then the issue itself.
 * KnownIssue can thus read the fields directly, and its caller has to check first.
 */
type Issue = NonNullable<NonNullable<NonNullable<Disposition>["returned"]>["issue"]>;

/** What was wrong with the unit that came back, and the factory's answer. */
export function KnownIssue({ side, issue }: { side: ClaimSide; issue: Issue }) {
  // An issue without a mime counts as JPEG. The file name follows the same value: "image/png"
  // gives .png, anything else .jpg.
  const { kind, text, eventId, mime = "image/jpeg", answer } = issue;
  const open = () =>
    openFile(`/api/v1${claimPath(side, "events", eventId, "document")}`, {
      name: `Фото расхождения.${mime === "image/png" ? "png" : "jpg"}`,
      mime,
    });
  return (
    <>
      <Lines of={[dots(RETURN_ISSUE_LABELS[kind], text)]} />
      <PrimaryButton secondary title="Фото расхождения" onPress={open} />
      <Lines of={[answer && { text: dots("Ответ завода", answer.text), kind: "caption" }]} />
    </>
  );
}

const KINDS = RETURN_ISSUES.map((value) => ({ value, label: RETURN_ISSUE_LABELS[value] }));

/** The unit came back otherwise than it should have. Without a photo the factory would not know how. */
export function ReturnIssueForm({ place, close }: { place: UnitPlace; close(): void }) {
  // A kind is preselected, which leaves lacks only the text and the photo to ask for.
  const form = useForm({ kind: "DAMAGE", text: "" });
  // The photo is kept outside the form store, so body and lacks read it from the current render
  // instead of from the typed values.
  const [photo, setPhoto] = useState<PickedPhoto | null>(null);
  const pick = useNewPhoto(setPhoto, undefined, ["here", "Не удалось приложить фото. Выберите его ещё раз"]);
  // The removal is not awaited, so closing does not wait for the disk. Closing resets the parent's
  // reporting flag, which takes this form off the screen.
  const report = useUnitStep(place, () => {
    void removeTemporary(photo?.uri);
    close();
  });
  // Both parts are required: "Скол" has four characters and gives null even with a photo, as
  // SAID_MIN is 5. The cast on kind relies on FormChoice offering only values from RETURN_ISSUES.
  const body = ({ kind, text }: Typed<"kind" | "text">): SentStep | null =>
    photo && !tooShort(text, SAID_MIN)
      ? {
          step: { action: "DISPUTE_RETURN", kind: kind as ReturnIssue, text },
          file: photoPart(photo, "return-issue"),
        }
      : null;
  return (
    <Form
      of={form}
      body={body}
      lacks={({ text }) => [tooShort(text, SAID_MIN, "что не совпало"), !photo && "фото расхождения"]}
      change={report}
      save="Отправить расхождение"
      cancel={close}
    >
      <FormChoice of={form} name="kind" label="Расхождение" options={KINDS} />
      <FormField
        of={form}
        name="text"
        label="Что не совпало"
        multiline
        maxLength={1500}
        testID="shipment-return-issue"
      />
      <PrimaryButton
        secondary
        title={photo ? "Фото приложено · заменить" : "Приложить фото расхождения"}
        busy={pick.busy}
        onPress={() => pick.run(pickFromLibrary)}
      />
      <Failure of={[pick]} />
    </Form>
  );
}
