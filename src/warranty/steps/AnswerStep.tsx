/*
 * Shows the form in which a manufacturer's letter is recorded against a claim and sends it, with
 * an optional photo, to the claim's answer address. The typed texts live in a form store and the
 * photo in local state; the two meet only when the request is built. The chosen decision steers
 * the rest: it changes the label of the text field, opens the compensation fields on acceptance
 * and selects the closing message.
 */
import { useState } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { formOf } from "@/core/formOf";
import { photoPart } from "@/core/photoPart";
import { PickedPhotos } from "@/media/PickedPhotos";
import type { PickedPhoto } from "@/media/takePhoto";
import { todayIso } from "@/model/staff/credentials";
import { numberError } from "@/model/text/decimals";
import {
  type ClaimEventKind,
  COMPENSATION_KIND_LABELS,
  COMPENSATION_KINDS,
} from "@/model/warranty/claimCodes";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import { FieldErrors } from "@/ui/fieldErrorsContext";
import type { FormStore } from "@/ui/formStore";
import { useTheme } from "@/ui/theme";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { type AnswerFields, answerFields, answerTexts, COMPENSATION_ERRORS } from "./answerRules";
import { hasNewEvent } from "./claimStep";
import { StepDay } from "./StepDay";
import { StepForm } from "./StepForm";
import { type StepProps, useClaimStep } from "./useClaimStep";

/** The letter of a maker outside the platform, entered by who filed the claim. */
export function AnswerStep(props: StepProps) {
  const { claim } = props;
  const form = useForm(answerTexts(claim, todayIso()));
  // The photo is kept apart from the form's texts, so it is handed over twice: to the request as a
  // file part and to the step as its files.
  const [photos, setPhotos] = useState<PickedPhoto[]>([]);
  const decision = useRule(form, (typed) => typed.decision);
  const answer = useClaimStep<AnswerFields>(props, {
    // The multipart body has to be awaited before the call. Without a photo the file list is
    // empty.
    send: async (fields) =>
      api(at("manufacturer-claims", claim.id, "answer"), {
        form: await formOf(fields, { file: photos.map((photo) => photoPart(photo, "letter.jpg")) }),
      }),
    // A new event with the chosen decision and the typed text is looked for by comparing with the
    // earlier claim. The cast is needed because form fields are typed more loosely than event
    // kinds.
    shows: (now, fields, before) => hasNewEvent(now, before, fields.decision as ClaimEventKind, fields.text),
    fields: ["text", "letterDate", ...COMPENSATION_ERRORS],
    files: photos,
    // A request for data stops the deadline instead of deciding the claim, so it gets its own
    // message.
    told: (_, fields) =>
      fields.decision === "INFO_REQUESTED"
        ? "Запрос данных записан — срок остановлен"
        : "Решение производителя записано в заявку",
  });
  return (
    <StepForm
      step={props}
      of={form}
      body={answerFields}
      lacks={({ letterDate }) => [!letterDate.trim() && "дата письма"]}
      change={answer}
      save="Сохранить"
    >
      <FormChoice
        of={form}
        name="decision"
        label={`Что ответил ${claim.manufacturer.name}`}
        options={DECISIONS}
      />
      <FormField
        of={form}
        name="text"
        label={decision === "INFO_REQUESTED" ? "Что просит производитель" : "Решение и обоснование из письма"}
        placeholder="Признан производственный дефект…"
        multiline
        numberOfLines={5}
      />
      <StepDay of={form} name="letterDate" label="Дата письма" example="05.10.2026" />
      <PickedPhotos photos={photos} onChange={setPhotos} limit={1} label="Фото письма — необязательно" />
      {decision === "ACCEPTED" && <Granted of={form} errors={answer.fields} />}
    </StepForm>
  );
}

/**
 * Declared below the component that uses it, which works because the component reads it only when
 * rendering, after the module has loaded.
 */
const DECISIONS = [
  { value: "ACCEPTED", label: "Принял" },
  { value: "REJECTED", label: "Отклонил" },
  { value: "INFO_REQUESTED", label: "Запросил" },
];
const KINDS = COMPENSATION_KINDS.map((value) => ({ value, label: COMPENSATION_KIND_LABELS[value] }));

/**
 * Narrows the form to the compensation fields, since these are all that the part below reads or
 * writes.
 */
interface GrantedProps {
  of: FormStore<"kind" | "description" | "quantity" | "amount" | "hours" | "rate">;
  errors: Record<string, string>;
}

/** What the maker grants. The amount of a part and of money is one field, and keeps its text. */
function Granted({ of: form, errors }: GrantedProps) {
  const { text } = useTheme();
  const kind = useRule(form, (typed) => typed.kind);
  // Takes the first message in the order of COMPENSATION_ERRORS; names without an error add
  // nothing. It is shown at the description whichever field it came from, because not all of those
  // fields are on screen for each kind.
  const [refusal] = COMPENSATION_ERRORS.flatMap((name) => errors[name] ?? []);
  // A plain function, not a component, so React sees the field itself. The key matters where rate
  // and amount share a place: switching between them mounts a new field, while going from a part
  // to money keeps the amount field.
  const number = (name: "quantity" | "amount" | "hours" | "rate", label: string) => (
    <FormField
      key={name}
      of={form}
      name={name}
      label={label}
      keyboardType="decimal-pad"
      error={(typed) => numberError(typed[name])}
    />
  );
  // Labour asks for hours and rate, a part for quantity and price, and money for the sum alone.
  return (
    <>
      <FormChoice
        of={form}
        name="kind"
        label="Компенсация — вычитается из затрат на машину"
        options={KINDS}
      />
      <FieldErrors value={refusal ? { description: refusal } : {}}>
        <FormField
          of={form}
          name="description"
          label="Что компенсируют"
          placeholder="Гидронасос ГН-310, 1 шт"
        />
      </FieldErrors>
      {kind === "PART" && number("quantity", "Количество деталей")}
      {kind === "LABOR" && number("hours", "Нормо-часы")}
      {kind === "LABOR"
        ? number("rate", "Ставка, ₽/ч")
        : number("amount", kind === "MONEY" ? "Сумма, ₽" : "Стоимость детали, ₽ — если известна")}
      <Text style={text.caption}>Несколько видов компенсации сразу — в веб-кабинете.</Text>
    </>
  );
}
