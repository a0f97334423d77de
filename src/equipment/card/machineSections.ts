/*
 * Decides which sections a machine's card has, and their order, from the data and rights in a
 * MachineView. Each row of one table pairs a name with a condition, and machineSections keeps the
 * names whose condition holds. The order of the rows is the order on the screen, so moving a row
 * moves the section.
 */
import { can } from "@/model/account/rights";
import { isFleet, type MachineView } from "./machineView";

interface SectionRow {
  name: string;
  when(view: MachineView): boolean;
}

const always = () => true;
const forFleetStaff = (view: MachineView) => isFleet(view) && view.user.role !== "OPERATOR";
const forFleetOffice = (view: MachineView) =>
  isFleet(view) && ["ADMIN", "DISPATCHER", "MANAGER"].includes(view.user.role);

/** The machine's card from top to bottom. A section that has nothing to say may also stay away by itself. */
const SECTIONS = [
  { name: "head", when: always },
  // A fleet owner asks first what was done to his machine.
  { name: "fleetHistory", when: (view) => isFleet(view) && !!view.history },
  {
    name: "duplicates",
    // The rights check takes the company mode as well as the role.
    when: ({ machine, user }) => machine.isActive && can(user.role, "catalog:write", user.companyMode),
  },
  { name: "passport", when: always },
  { name: "photos", when: ({ machine }) => !!machine.photos?.length },
  { name: "location", when: forFleetStaff },
  { name: "warrantyVisits", when: isFleet },
  { name: "operators", when: forFleetStaff },
  { name: "downtime", when: isFleet },
  { name: "inspections", when: isFleet },
  { name: "documents", when: isFleet },
  {
    name: "fleetSteps",
    when: (view) => isFleet(view) && can(view.user.role, "dashboard:read", view.user.companyMode),
  },
  { name: "repeatRepairs", when: forFleetOffice },
  { name: "substitution", when: forFleetOffice },
  { name: "reliability", when: forFleetOffice },
  {
    name: "pastRepair",
    // A refused history still lets the user record a past repair. While it is loading, or after a
    // failure with nothing loaded, the button stays away.
    when: ({ writesDocuments, history, historyState }) =>
      writesDocuments && (!!history || historyState === "refused"),
  },
  { name: "historyRefused", when: ({ historyState }) => historyState === "refused" },
  { name: "changedParts", when: ({ history }) => !!history?.topParts.length },
  { name: "measurements", when: ({ history, historyState }) => !!history && historyState === "loaded" },
  { name: "warranties", when: ({ history }) => !!history?.requests.some(({ warranty }) => warranty) },
  {
    name: "commercialWarranty",
    when: ({ user: { role, companyMode } }) =>
      companyMode === "FACTORY" && can(role, "claim:read", companyMode),
  },
  {
    name: "externalRepairs",
    // An empty list is enough, since the section has its own text for no repairs. After a failed
    // refresh it goes, although the older history is still there.
    when: ({ history, historyState }) => !!history?.externalRepairs && historyState === "loaded",
  },
  { name: "history", when: (view) => !isFleet(view) && !!view.history },
  { name: "historyLoading", when: ({ historyState }) => historyState === "loading" },
] as const satisfies readonly SectionRow[];

/**
 * The literal names survive through as const, and MACHINE_BLOCKS is typed by them: a new row
 * without a block there doesn't compile.
 */
export type MachineSectionName = (typeof SECTIONS)[number]["name"];

export const machineSections = (view: MachineView): MachineSectionName[] =>
  SECTIONS.filter(({ when }) => when(view)).map(({ name }) => name);
