/*
 * Gives the service two ways to answer a warranty case: take it and name a day, or ask for
 * materials first. Both forms build a `WarrantyResponseInput` and send it through `useAnswer`,
 * which closes the form once the answer is through. A form that isn't ready gives null as its
 * body, and `lacks` puts into words what is still to be filled in.
 */
import { useState } from "react";
import { api } from "@/core/api";
import { dayError, formatDateInput, parseDateInput } from "@/model/time/dateInput";
import type { WarrantyResponseInput } from "@/model/warranty/repeatBodies";
import { WARRANTY_MATERIAL_CHOICES, type WarrantyMaterialKind } from "@/model/warranty/repeatCodes";
import { DateField } from "@/ui/DateField";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { tooShort } from "@/ui/tooShort";
import { useForm } from "@/ui/useForm";
import type { CaseSource } from "./caseQueries";
import { showsResponse } from "./caseTexts";
import { useCaseChange } from "./useCaseChange";

interface Props<Data> {
  /**
   * The whole path of the case's response; the PUT goes to it as it stands.
   */
  path: string;
  source: CaseSource<Data>;
  close(): void;
}

/**
 * The comma in `<Data,>` is needed in a .tsx file, where a bare `<Data>` would be read as a tag.
 */
const useAnswer = <Data,>({ path, source, close }: Props<Data>) =>
  useCaseChange(source, {
    // The version goes along as `ifMatch`, so the server can tell an answer to an older state of
    // the case.
    send: (body: WarrantyResponseInput, { version }) => api(path, { method: "PUT", body, ifMatch: version }),
    sent: ({ response }) => response,
    shows: showsResponse,
    done: close,
  });

/** The service takes the case and names the day of its answer. */
export function TakeForm<Data>({ dueOn, ...props }: Props<Data> & { dueOn: string | null }) {
  // A day named earlier is filled in the way it would be typed, because `body` parses the field
  // again. Null starts it empty.
  const form = useForm({ dueOn: dueOn ? formatDateInput(dueOn) : "", note: "" });
  const answer = useAnswer(props);
  return (
    <Form
      of={form}
      body={(typed): WarrantyResponseInput | null => {
        // An impossible day such as 31.02.2026 gives null here, yet `lacks` is silent since the
        // field isn't empty; telling what is wrong is left to `dayError` at the field.
        const day = parseDateInput(typed.dueOn);
        return day ? { action: "TAKE", dueOn: day, note: typed.note } : null;
      }}
      lacks={(typed) => [!typed.dueOn.trim() && "срок ответа"]}
      change={answer}
      save="Сохранить ответ"
      cancel={props.close}
    >
      <DateField of={form} name="dueOn" label="Срок ответа" error={(typed) => dayError(typed.dueOn)} />
      <FormField of={form} name="note" label="Комментарий" multiline maxLength={1500} />
    </Form>
  );
}

/**
 * Gives the state its element type, which a bare `[]` would not.
 */
const NONE: readonly WarrantyMaterialKind[] = [];

/** The service tells its customer what it needs to see first. */
export function MaterialsRequestForm<Data>(props: Props<Data>) {
  const form = useForm({ note: "" });
  // Kept beside the form, which holds the note alone, so `body` takes the kinds from here. None
  // need be chosen: the note is what the request can't do without.
  const [chosen, choose] = useState(NONE);
  const answer = useAnswer(props);
  return (
    <Form
      of={form}
      body={({ note }): WarrantyResponseInput | null =>
        tooShort(note) ? null : { action: "REQUEST_MATERIALS", note, requiredMaterials: [...chosen] }
      }
      lacks={({ note }) => [tooShort(note, 3, "какие материалы нужны, словами")]}
      change={answer}
      save="Сохранить ответ"
      cancel={props.close}
    >
      <FormField of={form} name="note" label="Какие материалы нужны" multiline maxLength={1500} />
      <SideBySide buttons>
        {WARRANTY_MATERIAL_CHOICES.map(({ value, label }) => {
          // A second tap takes the kind out again, so it stands in the list once at most, in the
          // order of the taps.
          const isChosen = chosen.includes(value);
          return (
            <PrimaryButton
              key={value}
              secondary={!isChosen}
              title={label}
              onPress={() => choose(isChosen ? chosen.filter((kind) => kind !== value) : [...chosen, value])}
            />
          );
        })}
      </SideBySide>
    </Form>
  );
}
