/*
 * Turns a repair into a new work template: it loads a proposal made from the request, lets the
 * user correct it and posts the result. One store holds the typed texts and, under the text of
 * each step, its control kind and tolerance. The checklist text is the source of the steps, and
 * the rows for their controls follow it as it changes. Models and parts are shown but can't be
 * edited, so they can reach `templateBody` only through the proposal.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { appears, hasKept } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { EMPTY_TOLERANCE, plainNumber, type ToleranceDraft } from "@/model/requests/tolerances";
import type { WorkTypeInput } from "@/model/templates/workTypeBodies";
import { dots } from "@/model/text/texts";
import { Choice } from "@/ui/Choice";
import { Fold } from "@/ui/Fold";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { type FormStore, formStore, type Store } from "@/ui/formStore";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useChange } from "@/ui/useChange";
import { useRule } from "@/ui/useRule";
import { controlChoices, ToleranceFields } from "./ControlFields";
import { activeWorkTypes, templateFromRequest } from "./queries";
import {
  checklistError,
  checklistOf,
  hoursError,
  type RepairTemplate,
  templateBody,
  templateLacks,
} from "./repairTemplate";

/** Makes a template from a closed repair, while everybody still knows how it went. */
export const TemplateFromRepair = ({ id }: { id: string }) => (
  <Fold title="Создать шаблон из ремонта" openTitle="Свернуть шаблон">
    {(close) => <Proposal id={id} close={close} />}
  </Fold>
);

interface Props {
  /** Of the repair. */
  id: string;
  close(): void;
}

/**
 * The form is mounted only when the proposal has loaded, because its store takes its first values
 * from it.
 */
function Proposal({ id, close }: Props) {
  const proposal = useQuery(templateFromRequest(id));
  return (
    <Loaded of={proposal} wait="Подготовка шаблона…" failed={({ message }) => message}>
      {(data) => <TemplateForm id={id} proposal={data} close={close} />}
    </Loaded>
  );
}

function TemplateForm({ id, proposal, close }: Props & { proposal: WorkTypeInput }) {
  // The initializer runs once per mount, so a proposal that is read again doesn't overwrite what
  // the user has typed. The kinds start empty, which shows each step with the ordinary choice.
  const [form] = useState(() =>
    formStore<RepairTemplate>({
      name: proposal.name,
      hours: plainNumber(proposal.hours),
      checklist: (proposal.checklist ?? []).join("\n"),
      kinds: {},
      tolerances: {},
    }),
  );
  const texts: FormStore<"name" | "hours" | "checklist"> = form;
  // Doubled lines are dropped because the step text is both the React key and the key of its
  // control: "Oil", "Filter", "Oil" gives two rows. The steps are joined back into one string
  // because equal strings compare as equal, while a new array would differ after every keystroke.
  const steps = useRule(form, ({ checklist }) => [...new Set(checklistOf(checklist))].join("\n"));
  const save = useChange<WorkTypeInput, unknown>({
    send: (body, { key }) => api(at("work-types"), { method: "POST", body, idempotencyKey: key }),
    // The new template is looked for among the active work types by its content and not by an id,
    // so name, hours, checklist and controls all have to match the body that was sent.
    taken: ({ name, hours, checklist, controlSteps }) =>
      appears(
        `template from ${id}`,
        activeWorkTypes(),
        (all) => all,
        (made) => hasKept(made, { name, hours, checklist, controlSteps }),
      ),
    refresh: [["work-types"]],
    refused: ["Шаблон не сохранён", "Проверьте связь"],
    // The message is not waited for, so the fold closes while it is still on the screen.
    done: () => {
      void tell("Шаблон ремонта сохранён");
      close();
    },
  });
  return (
    <Section title="Шаблон ремонта">
      <Form
        of={form}
        body={(typed) => templateBody(proposal, typed)}
        lacks={templateLacks}
        change={save}
        save="Сохранить шаблон"
      >
        <Lines of={[(proposal.models ?? []).join(", ")]} />
        <FormField of={texts} name="name" label="Название шаблона" maxLength={200} />
        <FormField
          of={texts}
          name="hours"
          label="Нормо-часы"
          keyboardType="decimal-pad"
          error={({ hours }) => hoursError(hours)}
        />
        <FormField
          of={texts}
          name="checklist"
          label="Чек-лист · один шаг на строку"
          multiline
          numberOfLines={6}
          error={(typed) => checklistError(typed.checklist)}
        />
        {checklistOf(steps).map((step) => (
          <StepControl key={step} form={form} step={step} />
        ))}
        <Lines
          of={(proposal.parts ?? []).map(({ article, name, quantity, unit }) => ({
            text: dots(article, name, `${quantity} ${unit}`),
            kind: "secondary",
          }))}
        />
      </Form>
    </Section>
  );
}

const KINDS = controlChoices("Обычный");
const LABELS = { unit: "Единица измерения", min: "Нижняя граница", max: "Верхняя граница" };

/**
 * Everything chosen here is stored under the text of the step. Rewording "Check pressure" to
 * "Check oil pressure" therefore makes a new step without a control, while the old entry stays in
 * the store and shows again if the old wording returns.
 */
function StepControl({ form, step }: { form: Store<RepairTemplate>; step: string }) {
  const kind = useRule(form, ({ kinds }) => kinds[step] ?? "");
  // The presence of the object counts, not its contents, so a tolerance whose fields are still
  // blank keeps its fields on the screen.
  const hasTolerance = useRule(form, ({ tolerances }) => !!tolerances[step]);
  // Undefined takes the tolerance away. The key of the step stays behind with an undefined value,
  // which the readers here treat like a missing one.
  const setTolerance = (tolerance: ToleranceDraft | undefined) =>
    form.fill({ tolerances: { ...form.get().tolerances, [step]: tolerance } });
  // A tolerance that was just removed is asked once more before it leaves the screen.
  const typed = () => form.get().tolerances[step] ?? EMPTY_TOLERANCE;
  // Shows the tolerance of this one step as a store of its own, while the values and the
  // subscription remain those of the whole form.
  const tolerance: FormStore<keyof ToleranceDraft> = {
    get: typed,
    // Only the changed fields arrive: a new `max` of 10 is laid over the current unit and lower
    // bound, which would otherwise be lost.
    fill: (texts) => setTolerance({ ...typed(), ...texts }),
    subscribe: form.subscribe,
  };
  return (
    <>
      <Choice
        label={step}
        value={kind}
        options={KINDS}
        onChange={(next) => form.fill({ kinds: { ...form.get().kinds, [step]: next } })}
      />
      {(kind === "MEASUREMENT" || kind === "BOTH") && (
        <>
          <PrimaryButton
            secondary
            title={hasTolerance ? "Убрать допуск" : "Задать допуск"}
            onPress={() => setTolerance(hasTolerance ? undefined : EMPTY_TOLERANCE)}
          />
          {hasTolerance && <ToleranceFields of={tolerance} labels={LABELS} />}
        </>
      )}
    </>
  );
}
