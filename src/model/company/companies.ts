/*
 * Holds the codes of roles, company modes and kinds of clients together with their Russian labels,
 * and the few rules that depend on the mode. Each set is written once, and its list, labels and
 * type are all taken from that one object, so they can't drift apart.
 */
import { type CodeOf, codes } from "../text/codes";

const roles = codes({
  DISPATCHER: "Диспетчер",
  ENGINEER: "Инженер",
  MANAGER: "Руководитель",
  ADMIN: "Администратор",
  OWNER: "Владелец",
  OPERATOR: "Оператор",
});
export const ROLES = roles.codes;
export const ROLE_LABELS = roles.labels;
export type Role = CodeOf<typeof ROLES>;

/** The roles that user administration can give. */
export const STAFF_ROLES = ["DISPATCHER", "ENGINEER", "MANAGER", "ADMIN", "OPERATOR"] as const;
/**
 * Every role but OWNER.
 */
export type StaffRole = CodeOf<typeof STAFF_ROLES>;

/**
 * Unlike roles and client kinds, a mode's label is an object with a title and a hint.
 */
const companyModes = codes({
  FACTORY: {
    title: "Завод",
    hint: "Своя техника и свои инженеры: заявки, ТО по моточасам, рекламации, акты",
  },
  SERVICE_CENTER: {
    title: "Сервисный центр",
    hint: "Обслуживаете технику клиентов: справочник клиентов, выручка, заказчик в акте",
  },
  SOLO_ENGINEER: {
    title: "Сервисный инженер",
    hint: "Работаете один на своих клиентов: сами принимаете заявку, едете и закрываете акт",
  },
  FLEET_OWNER: {
    title: "Собственник техники",
    hint: "Свой парк, ремонт у подрядчиков: что стоит и кто чинит, операторы сообщают о поломках с телефона",
  },
});
export const COMPANY_MODES = companyModes.codes;
export const COMPANY_MODE_LABELS = companyModes.labels;
export type CompanyMode = CodeOf<typeof COMPANY_MODES>;

const clientKinds = codes({
  LEGAL: "Юридическое лицо",
  IP: "Индивидуальный предприниматель",
  PERSON: "Физическое лицо",
});
export const CLIENT_KINDS = clientKinds.codes;
export const CLIENT_KIND_LABELS = clientKinds.labels;
export type ClientKind = CodeOf<typeof CLIENT_KINDS>;

/** Whether companies of this mode serve clients of their own. */
export function modeHasClients(mode: CompanyMode): boolean {
  // A new mode counts as having no clients until it is named here. FLEET_OWNER gives false
  // although some of its roles hold "client:read": the flag and the permission are separate.
  return mode === "SERVICE_CENTER" || mode === "SOLO_ENGINEER";
}

/**
 * OPERATOR is offered only in FLEET_OWNER, the one mode whose table grants that role anything;
 * elsewhere such a user could do nothing.
 */
export function staffRolesFor(mode: CompanyMode): StaffRole[] {
  return STAFF_ROLES.filter((role) => role !== "OPERATOR" || mode === "FLEET_OWNER");
}
