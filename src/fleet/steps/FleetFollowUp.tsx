/*
 * Lets a user set who does the next step of a fleet event and by when, or mark the step as done.
 * The form starts from the present step; stepForm decides what is lacking, what body is sent and
 * whether the time has moved, which adds the fields for a reason. Saving first reads the overview
 * again to catch a colleague's change, then sends the body, and success is recognised by finding
 * the step in the overview. On success the screen is left.
 */
import { useQuery, useQueryClient } from "@tanstack/react-query";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { readNow } from "@/core/readNow";
import { holds } from "@/core/taken";
import type { FleetFollowUpInput } from "@/model/fleet/dispatchBodies";
import { FLEET_DELAY_REASONS } from "@/model/fleet/fleetCodes";
import { AppError } from "@/model/server/errors";
import { dots } from "@/model/text/texts";
import { shapeYearFirst } from "@/model/time/dateInput";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import type { Store } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { Picker } from "@/ui/Picker";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Spinner } from "@/ui/Spinner";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useLeave } from "@/ui/useLeave";
import { useOneOpen } from "@/ui/useOneOpen";
import { useRule } from "@/ui/useRule";
import { stepLine } from "../attention/attentionTexts";
import type { FleetAttentionItem } from "../attentionRules";
import { fleetOverview } from "../home/fleetQueries";
import { StaffChoice } from "../StaffChoice";
import {
  dueError,
  firstStepTexts,
  holdsStep,
  isMoved,
  isReplaced,
  type StepTexts,
  stepBody,
  stepLacks,
} from "./stepForm";
import { eventStaff, isEvent } from "./stepQueries";

type StepForm = Store<StepTexts>;

/**
 * The form's second action, offered only while there is a step that isn't done. Its body carries
 * nothing typed, so it goes through the same change and the same check for a colleague's step.
 */
const DONE = { title: "Шаг выполнен", body: (): FleetFollowUpInput => ({ done: true }) };

/** Who does what about an event, and by when. */
export function FleetFollowUp({ item }: { item: FleetAttentionItem }) {
  const { kind, sourceId, number, followUp } = item;
  const { text } = useTheme();
  const leave = useLeave();
  const queries = useQueryClient();
  const staff = useQuery(eventStaff(item));
  const form = useForm(firstStepTexts(followUp));
  // Follows the typed time alone; the reason is asked for only when that time differs from the
  // present step's by the rule of isMoved.
  const moved = useRule(form, ({ due }) => isMoved(due, followUp));
  const save = useChange({
    send: async (body: FleetFollowUpInput, { user }) => {
      // Read anew rather than taken from the screen, because the comparison below is only worth as
      // much as the age of the step it uses.
      const { attention = [] } = await readNow(queries, fleetOverview());
      const now = attention.find(isEvent(item));
      // Compares the step just read with the one this form shows. Throwing here keeps the body
      // from being sent, so a colleague's step isn't overwritten unseen. An event no longer in the
      // overview has nothing to compare, and the request goes out.
      if (now && isReplaced(now.followUp, followUp, body))
        throw new AppError("STALE_VERSION", "Шаг уже изменил коллега. Проверьте его и повторите");
      return api(at("fleet", "attention", kind, sourceId, "follow-up"), { method: "PUT", body, user });
    },
    // Both conditions must hold for the same entry: it is this event, and its step matches what
    // was sent. The same step on another event proves nothing.
    taken: (body) =>
      holds(fleetOverview(), ({ attention = [] }) =>
        attention.some((known) => isEvent(item)(known) && holdsStep(known, body)),
      ),
    refresh: [["fleet"]],
    refused: "here",
    done: leave,
  });
  // Until the staff has loaded, the body and the list of what is lacking are worked out with no
  // people. When saving has failed, the message about missing staff gives way to that error.
  return (
    <>
      <Text role="heading" style={text.heading}>
        {dots("Следующий шаг", number)}
      </Text>
      {/* As it is now, whatever is typed below: a colleague may have changed it. */}
      <Lines of={[stepLine(followUp)]} />
      {/* A colleague's step adds fields above the refusal, which has to stay in sight. */}
      <Group gap="lg">
        <Form
          of={form}
          body={(typed) => stepBody(typed, followUp, staff.data ?? [])}
          lacks={(typed) => stepLacks(typed, followUp, staff.data ?? [])}
          change={save}
          save="Сохранить срок"
          other={followUp && !followUp.doneAt ? DONE : undefined}
        >
          <FormField of={form} name="search" label="Поиск ответственного" />
          <Loaded
            of={staff}
            wait={<Spinner />}
            missing={save.error ? undefined : "Не удалось загрузить сотрудников"}
            retry="Повторить"
          >
            {(people) => <StaffChoice form={form} people={people} />}
          </Loaded>
          <FormField
            of={form}
            name="due"
            label="Срок следующего шага"
            placeholder="2026-11-21 14:30"
            hint="Формат ГГГГ-ММ-ДД ЧЧ:ММ"
            error={({ due }) => dueError(due, followUp)}
            maxLength={16}
            autoCorrect={false}
            shape={(typed, before) => shapeYearFirst("isoMoment", typed, before)}
          />
          {moved && <MoveReason form={form} />}
        </Form>
      </Group>
      <PrimaryButton secondary title="Закрыть" onPress={leave} />
    </>
  );
}

/** Why the step gets another time. */
function MoveReason({ form }: { form: StepForm }) {
  // The form holds the code of the reason; the picker's title needs its label, and falls back to
  // the prompt while no known code is chosen.
  const chosen = useRule(form, ({ category }) => category);
  return (
    <>
      <Picker
        of={useOneOpen()}
        name="reason"
        title={
          FLEET_DELAY_REASONS.choices.find(({ value }) => value === chosen)?.label ?? "Причина переноса срока"
        }
        options={FLEET_DELAY_REASONS.choices}
        choose={(category) => form.fill({ category })}
      />
      <FormField of={form} name="reason" label="Комментарий к переносу" multiline maxLength={240} />
    </>
  );
}
