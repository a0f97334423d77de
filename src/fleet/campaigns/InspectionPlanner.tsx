/*
 * Plans the inspections of a campaign: which machines, who is responsible and by what day. The
 * planner shows a button until a form is opened; the form then sits in the shared map under the
 * campaign's id, and the editor works on it. What the user typed is first matched with what the
 * campaign offers, and the body, the missing fields and the labels all follow from that match. A
 * saved plan closes the form.
 */
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { holds } from "@/core/taken";
import type { CampaignInspectionPlan } from "@/model/fleet/campaignBodies";
import type { CampaignMachine, ServiceCampaign } from "@/model/fleet/campaigns";
import { dots } from "@/model/text/texts";
import { dayError } from "@/model/time/dateInput";
import { Check } from "@/ui/Check";
import { Choice } from "@/ui/Choice";
import { DateField } from "@/ui/DateField";
import { Form } from "@/ui/Form";
import { FormChoice } from "@/ui/FormChoice";
import { type FormStore, formStore } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { ScrollWindow } from "@/ui/ScrollWindow";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useRule } from "@/ui/useRule";
import { serviceCampaigns } from "./campaignQueries";
import {
  changesPlans,
  holdsPlan,
  NEW_PLAN,
  type PlanTexts,
  planBody,
  planChoices,
  planLacks,
  toggled,
  uninspected,
} from "./inspectionPlan";
import { type OpenForms, useOpenForm } from "./openForms";

/**
 * The fields are plain texts, the picked machines too: ids holds their ids in one string, which
 * toggled adds to or takes from.
 */
export type PlanForm = FormStore<keyof PlanTexts>;

interface Props {
  campaign: ServiceCampaign;
  forms: OpenForms<PlanForm>;
}

/** Who inspects which machines of a campaign, and by when. */
export function InspectionPlanner({ campaign, forms }: Props) {
  const planner = useOpenForm(forms, campaign.id);
  const machines = uninspected(campaign);
  // A missing inspectionAssignees hides the planner, whereas an empty list would not, since an
  // empty array is truthy.
  if (campaign.closedAt || machines.length === 0 || !campaign.inspectionAssignees) return null;
  if (planner.form) return <PlanEditor campaign={campaign} form={planner.form} close={planner.close} />;
  return (
    <PrimaryButton
      secondary
      title={
        machines.some(({ inspection }) => inspection) ? "Изменить план осмотров" : "Запланировать осмотры"
      }
      onPress={() => planner.open(formStore(NEW_PLAN))}
    />
  );
}

interface EditorProps {
  campaign: ServiceCampaign;
  form: PlanForm;
  close(): void;
}

function PlanEditor({ campaign, form, close }: EditorProps) {
  const { text } = useTheme();
  // Watches the branch alone, so a tap on a machine or a typed day does not redraw the editor
  // through this line.
  const picked = useRule(form, (typed) => typed.branch);
  // The typed branch may be one that the campaign does not have, as with the blank of a new plan.
  // planChoices settles on a branch that exists, so the code below uses the branch it returns and
  // not the picked one.
  const offered = planChoices(campaign, picked);
  const { branches, branch, machines, assignees } = offered;
  // True when the picked machines have plans already. A blank field then means "leave as it is",
  // hence the extra choice with an empty value and the other label of the day. A planned machine
  // can go out with just a new day, while an unplanned one needs both a person and a day.
  const isChange = useRule(form, (typed) => changesPlans(typed, offered));
  const people = assignees.map(({ id, name }) => ({ value: id, label: name }));
  const save = useChange({
    send: (body: CampaignInspectionPlan) =>
      api(at("service-campaigns", campaign.id, "inspection-plan"), { method: "PUT", body }),
    taken: (plan) => holds(serviceCampaigns(), (all) => holdsPlan(all, campaign, plan)),
    refused: "here",
    done: close,
  });
  // Machines and people are offered by branch, so switching the branch empties ids and assigneeId;
  // otherwise picks that are no longer on the screen would stay in the form. The day does not
  // depend on the branch and is kept.
  return (
    <Form
      of={form}
      body={(typed) => planBody(typed, offered)}
      lacks={(typed) => planLacks(typed, offered)}
      change={save}
      save="Сохранить план осмотров"
      cancel={close}
    >
      {branches.length > 1 && (
        <Choice
          label="Филиал для осмотра"
          value={branch}
          options={branches}
          onChange={(value) => form.fill({ branch: value, ids: "", assigneeId: "" })}
        />
      )}
      <Group>
        <Text style={text.secondary}>Машины для осмотра</Text>
        <ScrollWindow rows={5.5}>
          {machines.map((machine) => (
            <MachineRow key={machine.id} machine={machine} form={form} />
          ))}
        </ScrollWindow>
      </Group>
      <FormChoice
        of={form}
        name="assigneeId"
        label="Ответственный за осмотр"
        options={isChange ? [{ value: "", label: "Оставить ответственных" }, ...people] : people}
      />
      <DateField
        of={form}
        name="dueOn"
        label={isChange ? "Новый срок осмотра (если меняется)" : "Срок осмотра"}
        error={({ dueOn }) => dayError(dueOn)}
      />
    </Form>
  );
}

/** There may be hundreds: only the one that is tapped is drawn anew. */
function MachineRow({ machine: { id, number, model }, form }: { machine: CampaignMachine; form: PlanForm }) {
  // The ids are one string, so includes looks for a part of a text. That is exact as long as no id
  // is contained in another, as with UUIDs, which share one length. The press reads the form anew
  // through form.get(), so quick taps on several rows build on each other.
  return (
    <Check
      label={dots(number, model)}
      checked={useRule(form, ({ ids }) => ids.includes(id))}
      onPress={() => form.fill({ ids: toggled(form.get().ids, id) })}
    />
  );
}
