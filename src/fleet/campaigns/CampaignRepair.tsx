/*
 * Gives a machine whose check found a defect its repair request, either by linking one that exists
 * or by creating a draft. The outer component decides whether anything shows, the middle one
 * remembers which way was picked, and the picker loads the options for that way and sends the
 * chosen one. Both ways use the same PUT and differ in the body: LINK carries a requestId, CREATE
 * a siteId. Once the campaign list names a repair for the machine, the whole block disappears.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { activeSites } from "@/company/activeSites";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { useCan } from "@/core/session";
import { becomes } from "@/core/taken";
import type { CampaignRepairInput } from "@/model/fleet/campaignBodies";
import { CAMPAIGN_REPAIR_TYPES, type CampaignMachine } from "@/model/fleet/campaigns";
import type { RequestListPage } from "@/model/requests/requestList";
import { dots } from "@/model/text/texts";
import { Choice } from "@/ui/Choice";
import { Failure } from "@/ui/Failure";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useChange } from "@/ui/useChange";
import { campaignRepairs, serviceCampaigns } from "./campaignQueries";
import { machineIn } from "./campaignRules";

interface Props {
  campaignId: string;
  machine: CampaignMachine;
  mayWrite: boolean;
}

/** The ways to name the request that repairs a machine. */
export function CampaignRepair({ campaignId, machine, mayWrite }: Props) {
  const { repair, result } = machine;
  // A machine that has no result yet stops here too, because undefined is not NEEDS_REPAIR.
  if (repair || result?.outcome !== "NEEDS_REPAIR" || !mayWrite) return null;
  return <NewRepair campaignId={campaignId} equipmentId={machine.id} />;
}

function NewRepair(machine: { campaignId: string; equipmentId: string }) {
  const mayCreate = useCan()("request:create");
  // Null stands for no way picked yet. Closing the picker sets it back to null and unmounts the
  // picker, so a choice made under LINK cannot leak into CREATE as a site id.
  const [action, setAction] = useState<CampaignRepairInput["action"] | null>(null);
  if (action) return <RepairPicker {...machine} action={action} close={() => setAction(null)} />;
  return (
    <>
      <PrimaryButton secondary title="Выбрать существующий ремонт" onPress={() => setAction("LINK")} />
      {mayCreate && (
        <PrimaryButton secondary title="Новый черновик ремонта" onPress={() => setAction("CREATE")} />
      )}
    </>
  );
}

interface PickerProps {
  campaignId: string;
  equipmentId: string;
  action: CampaignRepairInput["action"];
  close(): void;
}

function RepairPicker({ campaignId, equipmentId, action, close }: PickerProps) {
  const isLink = action === "LINK";
  const [chosen, setChosen] = useState("");
  // Hooks may not be called conditionally, so both queries are declared and enabled lets just the
  // one that this way needs load its list.
  const repairs = useQuery({ ...campaignRepairs(equipmentId), enabled: isLink, select: repairOptions });
  const sites = useQuery({ ...activeSites(), enabled: !isLink, select: siteOptions });
  const save = useChange({
    send: (body: CampaignRepairInput, { key }) =>
      api(at("service-campaigns", campaignId, "machines", equipmentId, "repair"), {
        method: "PUT",
        body,
        idempotencyKey: key,
      }),
    // Tells from the campaign list whether the change has landed. A LINK needs the very request
    // that was sent: with "r2" sent and "r1" in the list the answer is false. A CREATE knows no id
    // beforehand, so the presence of a repair on the machine is enough.
    taken: (body) =>
      becomes(serviceCampaigns(), (all) => {
        // A campaign or machine that is no longer in the list gives undefined here, which counts
        // as not taken.
        const repair = machineIn(all, campaignId, equipmentId)?.repair;
        return !!repair && (body.action === "CREATE" || body.requestId === repair.id);
      }),
    refresh: [["requests"]],
    refused: "here",
    done: close,
  });
  return (
    <>
      <Loaded
        of={isLink ? repairs : sites}
        wait="Загрузка…"
        failed={({ message }) => message}
        retry="Повторить"
        empty={isLink ? "Подходящих ремонтов нет." : "Доступных объектов нет."}
      >
        {(options) => (
          <Choice<string>
            marked
            label={isLink ? "Ремонт этой машины" : "Объект ремонта"}
            value={chosen}
            options={options}
            onChange={setChosen}
          />
        )}
      </Loaded>
      <Failure of={[save]} />
      <PrimaryButton
        title={isLink ? "Связать ремонт" : "Создать черновик"}
        disabled={!chosen}
        busy={save.busy}
        onPress={() => save.run(isLink ? { action, requestId: chosen } : { action, siteId: chosen })}
      />
      <PrimaryButton secondary title="Назад" disabled={save.busy} onPress={close} />
    </>
  );
}

/**
 * Cancelled requests and types that cannot repair a campaign's defect are dropped here, so a page
 * with items may still yield no options.
 */
const repairOptions = ({ items }: RequestListPage) =>
  items
    .filter(({ status, type }) => status !== "CANCELLED" && CAMPAIGN_REPAIR_TYPES.includes(type))
    .map(({ id, number, title }) => ({ value: id, label: dots(number, title) }));

const siteOptions = (sites: readonly { id: string; name: string }[]) =>
  sites.map(({ id, name }) => ({ value: id, label: name }));
