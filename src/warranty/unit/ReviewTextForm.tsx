/*
 * Sends one written statement about a unit; the kind of step decides the labels, the payload and
 * whether a file can go along. STEPS holds these differences, so a single form serves every kind.
 * The text and the yes-or-no choice sit in the form store, the picked file in component state, and
 * body joins them for useUnitStep.
 */
import { useState } from "react";
import type { FilePart } from "@/device/diskType";
import { pickDocument } from "@/device/documentPicker";
import { removeTemporary } from "@/media/removeTemporary";
import { useNewDocument } from "@/media/useNewDocument";
import { CREDENTIAL_DOCUMENT } from "@/model/staff/credentials";
import { ErrorText } from "@/ui/ErrorText";
import { Form } from "@/ui/Form";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import type { Typed } from "@/ui/formStore";
import { noteKeystroke } from "@/ui/keystrokes";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { tooShort } from "@/ui/tooShort";
import { useForm } from "@/ui/useForm";
import type { ShipmentReviewAction } from "../unitRules";
import { SAID_MIN, type UnitStep } from "./unitSteps";
import { type SentStep, type UnitPlace, useUnitStep } from "./useUnitStep";

type TextStep = Exclude<ShipmentReviewAction, "ASSIGN">;

/**
 * As a Record over TextStep it must have an entry for each text step, so a new review action does
 * not compile until it is described here. An entry without attach shows no file button.
 */
const STEPS: Record<
  TextStep,
  { label: string; save: string; attach?: string; step(typed: Typed<"text" | "accepted">): UnitStep }
> = {
  REPLY: {
    label: "Пояснение сервиса",
    save: "Отправить пояснение",
    attach: "Приложить фото или накладную",
    // A reply carries no action on purpose: hasTaken recognises it by that absence and compares it
    // with the response. With an action it would go to the switch instead.
    step: ({ text }) => ({ text }),
  },
  RESOLVE: {
    label: "Обоснование решения",
    save: "Сохранить решение",
    // The form stores the choice as a string while the step carries a boolean: "YES" gives true,
    // "NO" gives false.
    step: ({ text, accepted }) => ({ action: "RESOLVE", accepted: accepted === "YES", text }),
  },
  PUBLISH: {
    label: "Заключение экспертизы",
    save: "Опубликовать заключение",
    attach: "Приложить материалы экспертизы",
    step: ({ text }) => ({ action: "PUBLISH", text }),
  },
};

/** What one side says of the unit: an explanation, a decision or a conclusion. */
export function ReviewTextForm({ place, step: kind }: { place: UnitPlace; step: TextStep }) {
  const { label, save, attach, step } = STEPS[kind];
  // The choice starts at YES for every kind, but only RESOLVE shows it and reads it.
  const form = useForm({ text: "", accepted: "YES" });
  const [file, setFile] = useState<FilePart | null>(null);
  // Hands over the uri of the attached file, or undefined when nothing was attached.
  const send = useUnitStep(place, () => void removeTemporary(file?.uri));
  // Only a text that is too short holds the step back. The file is optional and goes along as null
  // when there is none.
  const body = (typed: Typed<"text" | "accepted">): SentStep | null =>
    tooShort(typed.text, SAID_MIN) ? null : { step: step(typed), file };
  return (
    <Form
      of={form}
      body={body}
      lacks={({ text }) => [tooShort(text, SAID_MIN, label.toLowerCase())]}
      change={send}
      save={save}
      testID="shipment-review-submit"
    >
      {kind === "RESOLVE" && (
        <FormChoice of={form} name="accepted" label="Принадлежность узла" options={BELONGING} />
      )}
      <FormField
        of={form}
        name="text"
        label={label}
        multiline
        maxLength={1500}
        testID="shipment-review-text"
      />
      {attach && <Attachment title={attach} file={file} onFile={setFile} />}
    </Form>
  );
}

/**
 * The values have to match the "YES" that the form starts with and that RESOLVE compares against.
 */
const BELONGING = [
  { value: "YES", label: "Подтвердить" },
  { value: "NO", label: "Не подтвердить" },
];

interface AttachmentProps {
  title: string;
  file: FilePart | null;
  onFile(file: FilePart | null): void;
}

/**
 * The file belongs to the parent, which sends it; only the failure flag lives here. Once a file is
 * picked, its name replaces the button's title and a second button can take it off.
 */
function Attachment({ title, file, onFile }: AttachmentProps) {
  const [hasFailed, setFailed] = useState(false);
  const pick = useNewDocument(
    () => {
      // Cleared before the picker opens, so the error of an earlier attempt does not stand beside
      // a new one.
      setFailed(false);
      return pickDocument(CREDENTIAL_DOCUMENT.MIME);
    },
    onFile,
    () => setFailed(true),
  );
  return (
    <>
      <PrimaryButton secondary title={file?.name ?? title} busy={pick.busy} onPress={pick.run} />
      {file && (
        <PrimaryButton
          secondary
          title="Убрать файл"
          onPress={() => {
            noteKeystroke();
            onFile(null);
          }}
        />
      )}
      {hasFailed && <ErrorText text="Файл не выбран" />}
    </>
  );
}
