/*
 * Collects the last details of a new request and offers the button that creates it. Choices go
 * into the wizard's draft through `change`, while typed texts stay in the shared form and are read
 * through `useRule`. The step sends nothing itself: it calls `submit`, and the wizard builds the
 * body again from the same rules. Fields for the fleet, the owner and a company performer appear
 * only when the viewer or the draft calls for them.
 */
import { useState } from "react";
import { Text } from "react-native";
import { FleetCalendarWarning } from "@/fleet/FleetCalendarWarning";
import { PickedPhotos } from "@/media/PickedPhotos";
import type { PickedPhoto } from "@/media/takePhoto";
import { LIMITS } from "@/model/server/limits";
import type { WorkType } from "@/model/templates/templates";
import { templateRequestText } from "@/model/templates/workTypes";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { parseDateTimeInput, zoneHint } from "@/model/time/dateInput";
import { Choice } from "@/ui/Choice";
import { DateField } from "@/ui/DateField";
import { FormField } from "@/ui/FormField";
import { Group } from "@/ui/Group";
import { Missing } from "@/ui/Missing";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useTheme } from "@/ui/theme";
import { useRule } from "@/ui/useRule";
import { RequestTypeField } from "../RequestTypeField";
import { reportedHoursError } from "../reportedHoursError";
import {
  createLabel,
  missingInRequest,
  newRequestBody,
  plannedIsUnreadable,
  templateNote,
} from "./newRequestRules";
import { StepTitle } from "./StepTitle";
import { TemplatePicker } from "./TemplatePicker";
import type { WizardStep } from "./wizardStep";

/**
 * The photos live in the wizard, above this step, so that going back to the machine does not lose
 * them.
 */
interface Props extends WizardStep {
  photos: readonly PickedPhoto[];
  setPhotos(photos: PickedPhoto[]): void;
  /**
   * True saves a warranty request for preview first, false creates it in the ordinary way.
   */
  submit(preview: boolean): void;
  busy: boolean;
}

/**
 * `as const` keeps the values as literals, so `onChange` gives back "NORMAL" or "HIGH" and not a
 * plain string.
 */
const PRIORITIES = [
  { value: "NORMAL", label: "Обычная" },
  { value: "HIGH", label: "Срочно" },
] as const;
const DOWN = [
  { value: true, label: "Стоит" },
  { value: false, label: "Работает" },
];
/**
 * Answers whether an earlier try with no reply was this same request. "Та же" makes the wizard
 * send again under the earlier key, "Другая" under its own.
 */
const SAME = [
  { value: true, label: "Та же" },
  { value: false, label: "Другая" },
];
/**
 * The value goes into `draft.start` as it is: true starts work at once, false leaves a draft.
 */
const STARTS = [
  { value: true, label: "Сразу в работу" },
  { value: false, label: "Черновиком" },
];

/** What happened, in the customer's words, and how soon somebody has to go. */
export function DetailsStep(step: Props) {
  const { draft, change, form, viewer, photos, setPhotos, submit, busy } = step;
  // The body is built here merely to learn whether it can be: null means something is missing or
  // unreadable. Using the same function as the wizard's `submit` keeps the button from being
  // enabled for a request that `submit` would drop in silence. `Missing` names the gaps only while
  // this is false.
  const isReady = useRule(form, (typed) => newRequestBody(draft, typed, viewer) !== null);
  const { client, machine, type, performer, earlier } = draft;
  // This stands after the hook, since hooks must run in the same order on each render.
  if (!machine) return null;
  return (
    <>
      <StepTitle
        title="Что случилось"
        chosen={dots(client?.name, `${machine.manufacturer} ${machine.model}`)}
      />
      {earlier?.isAsked && (
        <Choice
          label="Прошлая заявка на эту машину осталась без ответа сервера и могла создаться. Это та же заявка?"
          value={earlier.isSame}
          options={SAME}
          onChange={(isSame) => change({ earlier: { ...earlier, isSame } })}
        />
      )}
      <Template {...step} />
      <FormField
        of={form}
        name="problem"
        label="Опишите неисправность или работы"
        placeholder="Не заводится: стартер щёлкает, двигатель не проворачивается"
        multiline
        numberOfLines={5}
      />
      <PickedPhotos
        photos={photos}
        onChange={setPhotos}
        limit={LIMITS.MAX_PROBLEM_PHOTOS}
        label="Фото неисправности"
      />
      <FormField
        of={form}
        name="reportedEngineHours"
        label="Моточасы со слов заказчика"
        placeholder={`в карточке — ${formatNumber(machine.engineHours)}`}
        hint="Для инженера. В карточку машины запишет инженер после работ"
        keyboardType="number-pad"
        error={reportedHoursError}
      />
      <FormField of={form} name="contactName" label="Контакт на объекте" placeholder="Мастер участка Лугин" />
      <FormField
        of={form}
        name="contactPhone"
        label="Телефон для связи"
        placeholder="+7 900 123-45-67"
        keyboardType="phone-pad"
      />
      <RequestTypeField
        type={type}
        warrantyUntil={machine.warrantyUntil}
        onChange={(chosen) => change({ type: chosen, typeIsSet: true })}
        onClaim={() => change({ type: "WARRANTY" })}
      />
      <Choice
        label="Срочность"
        value={draft.priority}
        options={PRIORITIES}
        onChange={(priority) => change({ priority })}
      />
      {viewer.fleet && <FleetFields {...step} />}
      {viewer.owner && (
        <Choice
          label="Когда начинать"
          value={draft.start}
          options={STARTS}
          onChange={(start) => change({ start })}
        />
      )}
      {performer?.kind === "COMPANY" && (
        <FormField of={form} name="city" label="Город для адресной передачи" maxLength={100} />
      )}
      <Missing of={form} names={(typed) => (isReady ? [] : missingInRequest(draft, typed))} />
      <PrimaryButton
        title={createLabel(draft, viewer)}
        busy={busy}
        disabled={!isReady}
        onPress={() => submit(false)}
      />
      {viewer.fleet && type === "WARRANTY" && (
        <PrimaryButton
          secondary
          title="Сохранить для предпросмотра"
          disabled={busy || !isReady}
          onPress={() => submit(true)}
        />
      )}
      <PrimaryButton secondary title="Назад" onPress={() => change({ step: "equipment" })} />
    </>
  );
}

/**
 * Shows either the button that opens the picker or the picker in its place. Whether it is open is
 * kept here, so the choice is lost to nobody but this step; the template itself goes into the
 * draft.
 */
function Template({ draft, change, form, viewer }: WizardStep) {
  const { text } = useTheme();
  const [isOpen, setOpen] = useState(false);
  const { machine, template } = draft;
  // Handles both a picked template and null, which takes the template off. Taking it off leaves
  // the problem text alone, even if a template had filled it in.
  const pick = (picked: WorkType | null) => {
    change({ template: picked });
    setOpen(false);
    // A template's text never replaces the customer's words. A problem of "  " trims to nothing
    // and is filled with the title and description on two lines; "Течёт масло" stays, and just the
    // template changes.
    if (!picked || form.get().problem.trim()) return;
    const { title, description } = templateRequestText(picked);
    form.fill({ problem: `${title}\n${description}` });
  };
  // Returning early is fine here because both hooks have already run.
  if (isOpen) {
    return (
      <TemplatePicker
        machine={`${machine?.manufacturer} ${machine?.model}`}
        value={template}
        onPick={pick}
        onClose={() => setOpen(false)}
      />
    );
  }
  return (
    <Group gap="sm">
      <PrimaryButton
        secondary
        title={template ? `Шаблон: ${template.name}` : "По шаблону"}
        onPress={() => setOpen(true)}
      />
      {template && <Text style={text.caption}>{templateNote(template, viewer.stock)}</Text>}
    </Group>
  );
}

/**
 * Asks whether the machine is down and when the work is planned. The date stays as typed text in
 * the form, and this component reads it twice: parsed for the calendar warning, and checked for
 * the error under the field.
 */
function FleetFields({ draft, change, form }: WizardStep) {
  // The parsed value follows the typing, so the warning is worked out for the date now in the
  // field. Unreadable text is reported separately by `plannedIsUnreadable`.
  const plannedAt = useRule(form, (typed) => parseDateTimeInput(typed.plannedAt));
  return (
    <>
      <Choice
        label="Машина стоит?"
        value={draft.machineDown}
        options={DOWN}
        onChange={(machineDown) => change({ machineDown })}
      />
      <DateField
        withTime
        of={form}
        name="plannedAt"
        label={`Плановый срок${zoneHint()}`}
        error={(typed) =>
          plannedIsUnreadable(typed.plannedAt) ? "Введите дату в формате ДД.ММ.ГГГГ" : undefined
        }
      />
      <FleetCalendarWarning equipmentId={draft.machine?.id} plannedAt={plannedAt} />
    </>
  );
}
