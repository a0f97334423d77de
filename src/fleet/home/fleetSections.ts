/*
 * Decides which sections the fleet's home shows and in what order. The caller hands over whatever
 * has been read so far as a view, every row of the table tests that view, and the names of the
 * rows that pass come back in table order. Rows built with `withOverview` need the overview
 * itself, while the loading and failed rows look at a separate state field and the last rows wait
 * for data of their own. Nothing is kept between calls.
 */
import type { SessionUser } from "@/model/account/sessionUser";
import type { Role } from "@/model/company/companies";
import type { Equipment } from "@/model/equipment/equipmentBodies";
import type { FleetBudget, FleetDataReadiness, FleetOverview, FleetReplacement } from "./fleetRecords";

/** What the sections of the fleet's home are made from, as far as it has been read. */
export interface FleetView {
  user: SessionUser;
  overview?: FleetOverview;
  /**
   * Held apart from `overview`, so a view with "failed" and an overview from before passes both
   * the failed row and the rows that need the overview.
   */
  overviewState: "loading" | "loaded" | "failed";
  machines: readonly Equipment[];
  budget?: FleetBudget;
  replacement?: FleetReplacement;
  readiness?: FleetDataReadiness;
}

interface SectionRow {
  name: string;
  when(view: FleetView): boolean;
}

const always = () => true;

/** These stand only while the overview is at hand. */
const withOverview =
  (when: (overview: FleetOverview, role: Role) => boolean = always) =>
  ({ overview, user }: FleetView) =>
    !!overview && when(overview, user.role);

const forOffice = withOverview((_, role) => role === "ADMIN" || role === "MANAGER" || role === "DISPATCHER");

/** The fleet's home from top to bottom. A section that has nothing to say may also stay away by itself. */
const SECTIONS = [
  { name: "links", when: always },
  { name: "loading", when: ({ overviewState }) => overviewState === "loading" },
  { name: "failed", when: ({ overviewState }) => overviewState === "failed" },
  { name: "covers", when: forOffice },
  { name: "warrantyVisits", when: withOverview() },
  { name: "tasks", when: withOverview() },
  { name: "attention", when: withOverview() },
  { name: "handover", when: withOverview() },
  { name: "calendar", when: withOverview() },
  { name: "reschedules", when: forOffice },
  { name: "repairQuality", when: forOffice },
  { name: "reliability", when: forOffice },
  { name: "visitDelays", when: forOffice },
  { name: "tiles", when: withOverview() },
  { name: "idle", when: withOverview(({ idle }) => !!idle?.length) },
  { name: "stopped", when: withOverview(({ stopped }) => stopped.length > 0) },
  { name: "sites", when: ({ machines }) => machines.length > 0 },
  { name: "budget", when: ({ budget }) => !!budget && budget.totals.all > 0 },
  { name: "replacement", when: ({ replacement }) => !!replacement?.rows.some(({ worst }) => worst) },
  {
    name: "readiness",
    // The `typeof` test turns away a missing readiness and a null percent but lets 0 through: 0
    // and 99 show the section, 100 does not.
    when: ({ readiness }) => typeof readiness?.percent === "number" && readiness.percent < 100,
  },
] as const satisfies readonly SectionRow[];

/**
 * `as const` keeps the names as literals, so a row added to the table joins this union by itself.
 */
export type FleetSectionName = (typeof SECTIONS)[number]["name"];

export const fleetSections = (view: FleetView): FleetSectionName[] =>
  SECTIONS.filter(({ when }) => when(view)).map(({ name }) => name);
