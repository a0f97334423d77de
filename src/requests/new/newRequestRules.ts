import { suggestRequestType } from "@/equipment/warranty";
import { abilitiesOf, can } from "@/model/account/rights";
import type { SessionUser } from "@/model/account/sessionUser";
import type { Client } from "@/model/company/clientBodies";
import type { Site } from "@/model/company/siteBodies";
import type { Equipment } from "@/model/equipment/equipmentBodies";
import type { CreateRequestInput } from "@/model/requests/requestBodies";
import { REQUEST_TYPE_LABELS, type RequestType } from "@/model/requests/requestCodes";
import type { WorkType } from "@/model/templates/templates";
import { missingPartsText, splitTemplateParts } from "@/model/templates/workTypes";
import { readNumber } from "@/model/text/decimals";
import { dots } from "@/model/text/texts";
import { parseDateTimeInput } from "@/model/time/dateInput";
import { tooShort } from "@/ui/tooShort";
import {
  type PreviousPerformer,
  REPEAT_ACTION_TYPE,
  REPEAT_ACTIONS,
  type RepeatAction,
} from "../intakes/repeatActions";
import { reportedHoursError } from "../reportedHoursError";
import { PROBLEM_MIN, splitProblem } from "./problemText";

type Step = "client" | "equipment" | "details";

/** An earlier request of the same machine. */
interface Source {
  id: string;
  equipmentId: string;
}

/** What has been chosen for the new request so far. */
export interface RequestDraft {
  step: Step;
  client: Client | null;
  machine: Equipment | null;
  /** `undefined` until the user has chosen or put away a site himself. */
  site: Site | null | undefined;
  /** The contact that came with a site: another site brings its own. */
  contact: Contact;
  type: RequestType;
  /** The type was chosen, so that the machine's warranty no longer changes it. */
  typeIsSet: boolean;
  priority: "NORMAL" | "HIGH";
  start: boolean;
  machineDown: boolean;
  template: WorkType | null;
  /** The request being repeated. */
  repeatOf: { number: string; siteId: string } | null;
  /** The closed repair after which the defect came back. */
  defectSource: Source | null;
  /** The repair whose warranty covers the new breakdown. */
  warrantySource: Source | null;
  /** The customer's message that the request is made from. */
  intake: { id: string; name: string } | null;
  repeatAction: RepeatAction | null;
  performer: PreviousPerformer | null;
  /** An earlier try for this machine that had no answer, and whether this is the same request once that is known. */
  earlier: { key: string; isSame: boolean | null; isAsked: boolean } | null;
}

/** The texts of the wizard's fields. */
export const NO_TEXTS = {
  problem: "",
  reportedEngineHours: "",
  contactName: "",
  contactPhone: "",
  plannedAt: "",
  city: "",
};
export type RequestTexts = typeof NO_TEXTS;

export function wizardViewer(user: SessionUser | null) {
  const { withClients, owner, addCatalog } = abilitiesOf(user);
  return {
    withClients,
    owner,
    addCatalog,
    fleet: user?.companyMode === "FLEET_OWNER",
    stock: !!user && can(user.role, "stock:write", user.companyMode),
  };
}
export type WizardViewer = ReturnType<typeof wizardViewer>;

export function newDraft({ withClients }: Pick<WizardViewer, "withClients">): RequestDraft {
  return {
    step: withClients ? "client" : "equipment",
    client: null,
    machine: null,
    site: undefined,
    contact: { contactName: "", contactPhone: "" },
    type: "REPAIR",
    typeIsSet: false,
    priority: "NORMAL",
    start: true,
    machineDown: false,
    template: null,
    repeatOf: null,
    defectSource: null,
    warrantySource: null,
    intake: null,
    repeatAction: null,
    performer: null,
    earlier: null,
  };
}

export function stepCaption(step: Step, { withClients }: Pick<WizardViewer, "withClients">): string {
  const steps: Step[] = withClients ? ["client", "equipment", "details"] : ["equipment", "details"];
  return `Шаг ${steps.indexOf(step) + 1} из ${steps.length}`;
}

/** A template is made for one machine, and a warranty decides what kind of work it is. */
export function chooseEquipment(
  { machine: before, type, typeIsSet, template }: RequestDraft,
  machine: Equipment,
  now: Date,
): Partial<RequestDraft> {
  return {
    machine,
    template: machine.id === before?.id ? template : null,
    type: typeIsSet ? type : suggestRequestType(type, machine.warrantyUntil, now),
  };
}

/** The site chosen by hand, else that of the repeated request while it is in use. */
export function siteOf({ site, repeatOf }: RequestDraft, sites: readonly Site[] | undefined): Site | null {
  if (site !== undefined) return site;
  return sites?.find(({ id }) => id === repeatOf?.siteId) ?? null;
}

type Contact = Pick<RequestTexts, "contactName" | "contactPhone">;

/** Who to ask for at the site; nothing where the user has named somebody himself. */
export function siteContact(
  typed: Contact,
  filled: Contact,
  site: Pick<Site, "contactName" | "contactPhone">,
  client: Pick<Client, "contactName" | "phone"> | null,
): Contact | null {
  const isFilled = typed.contactName === filled.contactName && typed.contactPhone === filled.contactPhone;
  if (!isFilled && (typed.contactName || typed.contactPhone)) return null;
  return {
    contactName: site.contactName || client?.contactName || "",
    contactPhone: site.contactPhone || client?.phone || "",
  };
}

export function plannedIsUnreadable(text: string): boolean {
  return !!text.trim() && !parseDateTimeInput(text);
}

const isUndecided = ({ earlier }: Pick<RequestDraft, "earlier">) => earlier?.isSame === null;

export type NewRequestBody = CreateRequestInput;

/** What is sent, or nothing while something is missing. */
export function newRequestBody(
  draft: RequestDraft & { site: Site | null },
  typed: RequestTexts,
  { owner, fleet }: Pick<WizardViewer, "owner" | "fleet">,
): NewRequestBody | null {
  const { machine, site, type, repeatAction, performer, defectSource, warrantySource, template } = draft;
  const problem = splitProblem(typed.problem);
  const plannedAt = fleet ? parseDateTimeInput(typed.plannedAt) : null;
  if (!problem || !machine || !site || (fleet && plannedIsUnreadable(typed.plannedAt))) return null;
  if (isUndecided(draft) || reportedHoursError(typed)) return null;
  if (repeatAction && type !== REPEAT_ACTION_TYPE[repeatAction]) return null;
  if (performer?.kind === "COMPANY" && tooShort(typed.city, 2)) return null;
  return {
    ...problem,
    type,
    priority: draft.priority,
    equipmentId: machine.id,
    siteId: site.id,
    reportedEngineHours: readNumber(typed.reportedEngineHours),
    contactName: typed.contactName.trim() || null,
    contactPhone: typed.contactPhone.trim() || null,
    ...(defectSource && { repeatRepairSourceId: defectSource.id }),
    ...(draft.intake && repeatAction && { repeatIntakeId: draft.intake.id }),
    ...(warrantySource?.equipmentId === machine.id && { repeatWarrantySourceId: warrantySource.id }),
    ...(owner && { start: draft.start }),
    ...(fleet && draft.machineDown && { machineDown: true }),
    ...(plannedAt && { plannedAt }),
    ...(template && { workTypeIds: [template.id] }),
  };
}

/** What the step of the machine and its site still needs, once one of them is chosen. */
export function missingInPlace({ machine, site }: Pick<RequestDraft, "machine" | "site">): string | null {
  if (machine) return site ? null : "объект";
  return site ? "техника" : null;
}

/** What keeps the request from being sent, but for what its field says. */
export function missingInRequest(
  draft: RequestDraft & { site: Site | null },
  { problem, city }: Pick<RequestTexts, "problem" | "city">,
): string[] {
  const { type, repeatAction, performer, site } = draft;
  const needed = repeatAction && REPEAT_ACTION_TYPE[repeatAction];
  const missing = [
    isUndecided(draft) && "ответ о прошлой заявке",
    tooShort(problem, PROBLEM_MIN, "описание"),
    !site && "объект",
    needed && needed !== type && `вид работ «${REQUEST_TYPE_LABELS[needed]}»`,
    performer?.kind === "COMPANY" && tooShort(city, 2, "город"),
  ];
  return missing.filter((name) => !!name) as string[];
}

export function createLabel(
  { repeatAction, performer, start }: Pick<RequestDraft, "repeatAction" | "performer" | "start">,
  { owner }: Pick<WizardViewer, "owner">,
): string {
  if (repeatAction === "WARRANTY") return "Создать и направить рекламацию";
  if (repeatAction === "RETURN" && performer) return "Создать и передать";
  if (!owner) return "Создать заявку";
  return start ? "Создать и начать работу" : "Сохранить черновик";
}

const NEXT_OF_ACTION: Record<RepeatAction, string> = {
  RETURN: "Прежний исполнитель не указан. После сохранения выберите нового.",
  DIAGNOSE: "После создания назначьте инженера в карточке.",
  WARRANTY:
    "Проверьте данные перед отправкой. К рекламации приложится акт предыдущего ремонта, если он есть.",
};

/** Where the request comes from, above every step. */
export function originNotes(draft: RequestDraft): string[] {
  const { repeatAction: action, performer, intake, repeatOf, warrantySource, machine } = draft;
  const notes: string[] = [];
  if (action) notes.push(dots(REPEAT_ACTIONS[action], performer ? performer.name : NEXT_OF_ACTION[action]));
  if (intake) notes.push(`Из обращения заказчика ${intake.name} — фото заказчика добавятся после создания`);
  if (repeatOf && warrantySource && warrantySource.equipmentId === machine?.id) {
    notes.push(`Исходный гарантийный ремонт · ${repeatOf.number}. Проверьте описание повторной поломки.`);
  } else if (repeatOf) {
    notes.push(
      `Повтор заявки ${repeatOf.number}: машина, объект и текст подставлены — проверьте и создайте.`,
    );
  }
  return notes;
}

/** What becomes of a template's parts; nothing when it has none that the user could plan or order. */
export function templatePartsHint(template: Pick<WorkType, "parts">, stock: boolean): string | null {
  const { catalog, missing } = splitTemplateParts(template.parts);
  const hints = [
    catalog.length > 0 &&
      stock &&
      `Запчасти из справочника (${catalog.length}) — в «Запчасти к работам», склад — в веб-кабинете.`,
    missing.length > 0 && `Нет в справочнике: ${missingPartsText(missing)} — запросить цены.`,
  ];
  return hints.filter(Boolean).join(" ") || null;
}

/** What a chosen template brings along. */
export function templateNote(template: Pick<WorkType, "checklist" | "parts">, stock: boolean): string {
  const { length } = template.checklist;
  const note = [length > 0 && `Чек-лист инженеру: шагов ${length}.`, templatePartsHint(template, stock)];
  return note.filter(Boolean).join(" ") || "Работа и норматив — в заявке.";
}
