/*
 * Draws one machine of the plan and decides what pressing it does, from three facts: an open
 * maintenance request, a known site and the right to create. The selection and the create change
 * belong to the parent; the row only calls toggle and create.run. A machine without a site can't
 * go through create here, so it leads to the new request form instead.
 */
import { type Href, router } from "expo-router";
import type { Question } from "@/device/dialogType";
import { requestPath } from "@/model/requests/requestLinks";
import { dots } from "@/model/text/texts";
import { formatIsoDate } from "@/model/time/days";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { RecordRow } from "@/ui/RecordRow";
import type { Change } from "@/ui/useChange";
import { type MaintenancePlanRow, planLines } from "./planRules";

/** The machines to create requests for; a single one is asked about first. */
export interface CreateInput {
  ids: readonly string[];
  /**
   * Present when the user is to confirm before sending.
   */
  question?: Question;
}

interface Props {
  row: MaintenancePlanRow;
  mayCreate: boolean;
  isSelected: boolean;
  toggle(id: string): void;
  create: Change<CreateInput>;
}

export function PlanRow({ row, mayCreate, isSelected, toggle, create }: Props) {
  const { equipment, site, openMaintenance, maintenance } = row;
  // An open request rules out a second one: the row then offers neither selection nor a create
  // button.
  const isFree = mayCreate && !openMaintenance;
  const isSelectable = isFree && !!site;
  // Carries the machine's id, so the form opens for this machine.
  const newRequest: Href = { pathname: "/request/new", params: { maintenance: equipment.id } };

  // The order decides: an open request wins and is opened, then a machine with a site is toggled,
  // then one without goes to the form. With no open request and no right to create, press stays
  // undefined.
  let press: (() => void) | undefined;
  if (openMaintenance) press = () => router.push(requestPath(openMaintenance.id));
  else if (isSelectable) press = () => toggle(equipment.id);
  else if (isFree) press = () => router.push(newRequest);

  const createOne = () => {
    // The same detour as for pressing the row: no site, so the form takes over.
    if (!site) return router.push(newRequest);
    const question = { title: "Создать заявку на ТО?", text: equipment.inventoryNumber, yes: "Создать" };
    create.run({ ids: [equipment.id], question });
  };

  return (
    <Group gap="sm">
      <RecordRow
        role={isSelectable ? "checkbox" : "button"}
        aria-checked={isSelectable ? isSelected : undefined}
        frame={isSelected ? "blaze" : "iron"}
        onPress={press}
      >
        <Lines
          of={[
            {
              text: dots(equipment.inventoryNumber, `${equipment.manufacturer} ${equipment.model}`),
              value: { text: formatIsoDate(row.dueDate), kind: "mono" },
            },
            ...planLines(row),
            isSelectable && {
              text: isSelected ? "✓ выбрано" : "нажмите, чтобы выбрать",
              tone: isSelected ? "blazeText" : "smoke",
              kind: "caption",
            },
          ]}
        />
      </RecordRow>
      {isFree && (
        <PrimaryButton
          secondary
          title={maintenance.state === "OK" ? "Создать заявку на ТО" : "Пора на ТО · создать заявку"}
          disabled={create.busy}
          onPress={createOne}
        />
      )}
    </Group>
  );
}
