/*
 * Turns a link to the wizard into a first draft and its texts. loadPrefill picks one source, and
 * that source reads its records from the server, places the machine through the shared withMachine
 * and lays its own values over the result. A refused record leads to a poorer or an empty draft,
 * while a temporary failure is thrown on to the caller, so that a lost answer is not taken for a
 * refusal.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { isTemporaryError } from "@/core/errors";
import { tell } from "@/device/dialogs";
import { maintenanceRequestText } from "@/equipment/maintenance";
import type { Client } from "@/model/company/clientBodies";
import type { Equipment } from "@/model/equipment/equipmentBodies";
import type { Intake } from "@/model/requests/intakes";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { previousRepairPerformer, REPEAT_ACTION_TYPE, repeatActionOf } from "../intakes/repeatActions";
import { chooseEquipment, newDraft, type RequestDraft, type RequestTexts } from "./newRequestRules";
import { repeatProblem } from "./problemText";

/** What a link to the wizard may carry. */
export type NewRequestLink = {
  /** A machine that is due for maintenance. */
  maintenance?: string;
  /** A request to repeat, as such or for a defect that came back ("1"), within the warranty or not. */
  repeat?: string;
  /**
   * Read together with `repeat` alone, and just "1" counts. With this flag or `defect` the draft
   * starts as REPAIR, whatever the type of the earlier request.
   */
  warranty?: string;
  defect?: string;
  /** A customer's message, and what to do with it. */
  intake?: string;
  /**
   * Has an effect only when the message names a previous repair.
   */
  repeatAction?: string;
};

export interface Prefill {
  draft: RequestDraft;
  typed: Partial<RequestTexts>;
}

const machineOf = (id: string) => api<Equipment>(at("equipment", id));
const requestOf = (id: string) => api<RequestDetail>(at("requests", id));

/** What the server refuses leaves the wizard empty. Without an answer nobody knows, and the user can try again. */
function assertRefused(failure: unknown): void {
  // Returns quietly for a refusal, so the caller must still give its own null afterwards.
  if (isTemporaryError(failure)) throw failure;
}

const orRefused = <T>(answer: Promise<T>): Promise<T | null> =>
  answer.catch((failure) => {
    assertRefused(failure);
    return null;
  });

/** Fills the wizard in from its link. Fails when something of it has had no answer. */
export async function loadPrefill(
  link: NewRequestLink,
  viewer: { withClients: boolean },
  now = new Date(),
): Promise<Prefill> {
  const empty = newDraft(viewer);
  const withMachine = async (machine: Equipment | null): Promise<RequestDraft> => {
    if (!viewer.withClients) return { ...empty, machine };
    const client = machine && (await clientOf(machine));
    // With clients, the machine is kept only together with its client; otherwise the draft stays
    // at the step of the client with no machine.
    return client ? { ...empty, client, machine, step: "equipment" } : empty;
  };
  // The first link that is set wins: with both maintenance and repeat, the earlier request is not
  // read at all.
  const filled = link.maintenance
    ? maintenance(link.maintenance, withMachine)
    : link.repeat
      ? repeat(link.repeat, link, withMachine)
      : link.intake && intake(link.intake, link, withMachine, now);
  return (await filled) || { draft: empty, typed: {} };
}

type WithMachine = (machine: Equipment | null) => Promise<RequestDraft>;

/** Machines and sites are those of a client, so a machine without a readable one can't be kept. */
async function clientOf({ clientId }: Equipment): Promise<Client | null> {
  return clientId ? orRefused(api<Client>(at("clients", clientId))) : null;
}

async function maintenance(id: string, withMachine: WithMachine): Promise<Prefill | null> {
  const machine = await orRefused(machineOf(id));
  if (!machine) return null;
  const { title, description } = maintenanceRequestText(machine);
  // The type goes after the spread to replace REPAIR, and typeIsSet stops a warranty from turning
  // it into a claim. Both stand even if the machine had to be dropped.
  return {
    draft: { ...(await withMachine(machine)), type: "MAINTENANCE", typeIsSet: true },
    typed: { problem: `${title}\n${description}` },
  };
}

async function repeat(id: string, link: NewRequestLink, withMachine: WithMachine): Promise<Prefill | null> {
  try {
    const request = await requestOf(id);
    // A refused machine gives up the whole repeat here, unlike in intake, where the machine is
    // just left out.
    const machine = await machineOf(request.equipment.id);
    const source = { id: request.id, equipmentId: machine.id };
    const [defect, warranty] = [link.defect === "1", link.warranty === "1"];
    // The draft knows two levels, so CRITICAL becomes HIGH and the rest NORMAL.
    const isUrgent = request.priority === "HIGH" || request.priority === "CRITICAL";
    return {
      draft: {
        ...(await withMachine(machine)),
        type: defect || warranty ? "REPAIR" : request.type,
        typeIsSet: true,
        priority: isUrgent ? "HIGH" : "NORMAL",
        defectSource: defect ? source : null,
        warrantySource: warranty ? source : null,
        repeatOf: { number: request.number, siteId: request.site.id },
      },
      typed: {
        // A defect that came back is described anew.
        problem: defect ? "" : repeatProblem(request.title, request.description),
        contactName: request.contactName ?? "",
        contactPhone: request.contactPhone ?? "",
      },
    };
  } catch (failure) {
    // Must come before the message, which is for refusals: without an answer the user is not told
    // that the request can't be opened.
    assertRefused(failure);
    void tell("Не получилось", "Заявку для повтора открыть не удалось — заполните форму");
    return null;
  }
}

async function intake(
  id: string,
  link: NewRequestLink,
  withMachine: WithMachine,
  now: Date,
): Promise<Prefill | null> {
  try {
    const message = await api<Intake>(at("intakes", id));
    if (message.status !== "NEW") return null;
    // A repeatAction without a previous repair has nothing to go back to and is ignored.
    const action = message.previousRepair ? repeatActionOf(link.repeatAction) : null;
    const previous = action && message.previousRepair ? await requestOf(message.previousRepair.id) : null;
    const machine = message.equipment && (await orRefused(machineOf(message.equipment.id)));
    const draft = await withMachine(machine);
    const { name, phone, location, description } = message;
    const lines = [
      description,
      previous && `Предыдущий ремонт ${previous.number}`,
      location && `Где: ${location}`,
      `Обращение заказчика: ${name}, ${phone}`,
    ];
    // The order of the spreads decides the type. chooseEquipment first sets it by the warranty,
    // then a repeatAction replaces it: a covered machine gives WARRANTY, but with RETURN it is
    // REPAIR again. draft.machine is checked rather than machine, since withMachine may have
    // dropped it.
    return {
      draft: {
        ...draft,
        ...(draft.machine && chooseEquipment(draft, draft.machine, now)),
        ...(action && { type: REPEAT_ACTION_TYPE[action], typeIsSet: true }),
        intake: { id: message.id, name },
        machineDown: message.machineDown,
        repeatAction: action,
        performer: previous && action === "RETURN" ? previousRepairPerformer(previous) : null,
        repeatOf: previous && { number: previous.number, siteId: previous.site.id },
      },
      typed: { problem: lines.filter(Boolean).join("\n"), contactName: name, contactPhone: phone },
    };
  } catch (failure) {
    assertRefused(failure);
    return null;
  }
}
