/*
 * Answers a maker's request for data with a text and, if the maker is on the platform, with
 * corrected numbers and files. Typed values live in the form store, the document and photos in
 * local state, and `replyFields` joins them into a body or refuses with null. `useClaimStep` sends
 * that body and looks for the reply in the claim's history.
 */
import { useState } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { formOf } from "@/core/formOf";
import { photoPart } from "@/core/photoPart";
import type { FilePart } from "@/device/diskType";
import type { PickedPhoto } from "@/media/takePhoto";
import { dots } from "@/model/text/texts";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import { useTheme } from "@/ui/theme";
import { tooShort } from "@/ui/tooShort";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { deadlineDay } from "../claimTexts";
import { hasNewEvent } from "./claimStep";
import { ReplyMaterials } from "./ReplyMaterials";
import { questionOf, REPLY_MIN, type ReplyFields, replyFields, rowQuestions, rowTitle } from "./replyRules";
import { StepForm } from "./StepForm";
import { type StepProps, useClaimStep } from "./useClaimStep";

/** The filer gives the maker the data that he has asked for. */
export function ReplyStep(props: StepProps) {
  // As it was asked: the reply changes the claim while the screen is still there.
  const [claim] = useState(props.claim);
  const { inKalvor } = claim.manufacturer;
  const isAsked = claim.status === "INFO_REQUESTED";
  const { text } = useTheme();
  const questions = rowQuestions(claim);
  // Starts at the first open question about a row. With none the id is empty, and `questionOf`
  // falls back to the last request in the history.
  const form = useForm({ questionId: questions[0]?.id ?? "", text: "", serialNumber: "", engineHours: "" });
  const [file, setFile] = useState<FilePart | null>(null);
  const [photos, setPhotos] = useState<PickedPhoto[]>([]);
  const chosen = useRule(form, ({ questionId }) => questionId);
  // Found again from the chosen id, so the row title and the question's text follow the selection.
  const question = questionOf(claim, chosen);
  const row = rowTitle(claim, question);
  const asked = isAsked ? question?.text : "Ответить можно, когда производитель запросит данные.";
  // The document comes first if there is one. Photos are numbered on their own from 1, so two of
  // them are material-1.jpg and material-2.jpg with or without a document.
  const files = [
    ...(file ? [file] : []),
    ...photos.map((photo, index) => photoPart(photo, `material-${index + 1}.jpg`)),
  ];
  const reply = useClaimStep<ReplyFields>(props, {
    send: async (fields) => {
      const path = at("manufacturer-claims", claim.id, "reply");
      // Files need a multipart form; a reply without them goes as plain JSON below.
      if (files.length > 0) return api(path, { form: await formOf(fields, { file: files }) });
      // The server takes what is left out, but no empty values.
      const given = Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== null));
      return api(path, { method: "POST", body: given });
    },
    // The entry has to be new as well as equal in text, since the same words may have been sent
    // before. A reply of files alone matches an entry whose text is null or empty.
    shows: (now, fields, before) => hasNewEvent(now, before, "INFO_PROVIDED", fields.text),
    fields: ["text", "file", "serialNumber", "engineHours"],
    files,
    // Reads the claim's deadline after the reply: without one, the message says that other
    // questions are still open.
    told: ({ deadlineAt }) =>
      deadlineAt
        ? `Срок ответа — до ${deadlineDay(deadlineAt)}`
        : "Ответ отправлен. Есть другие открытые вопросы",
  });
  // The body depends on the number of files too: one photo is enough for a maker on the platform
  // even when the text is too short, while any other maker needs the text.
  return (
    <StepForm
      step={props}
      of={form}
      body={(typed) => replyFields(claim, typed, files.length)}
      lacks={({ text }) => [
        isAsked && tooShort(text, REPLY_MIN, inKalvor ? "новые данные, фото или ответ" : "ответ"),
      ]}
      change={reply}
      save="Сохранить"
    >
      {questions.length > 1 && (
        <FormChoice
          of={form}
          name="questionId"
          label="Позиция для ответа"
          options={questions.map((one) => ({
            value: one.id,
            label: rowTitle(claim, one) ?? "Запрос производителя",
          }))}
        />
      )}
      {row && <Text style={text.body}>{dots("Позиция", row)}</Text>}
      {!!asked && <Text style={text.secondary}>{asked}</Text>}
      <FormField
        of={form}
        name="text"
        label={inKalvor ? "Ответ и запрошенные данные" : "Ответ (данные отправьте производителю письмом)"}
        placeholder="Укажите номер, моточасы или описание отказа"
        multiline
        numberOfLines={5}
      />
      {inKalvor && (
        <ReplyMaterials
          of={form}
          claim={claim}
          file={file}
          onFile={setFile}
          photos={photos}
          onPhotos={setPhotos}
        />
      )}
    </StepForm>
  );
}
