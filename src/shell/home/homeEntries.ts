/*
 * Decides what stands in the header of the home for a given user, and in what order. The user is
 * first turned into one flat record of rights and traits; each entry of a fixed table is then kept
 * or dropped by its own condition on that record. homeRuns takes the kept entries, folds away the
 * quiet ones if there are enough of them, and groups neighbours into runs of buttons and of other
 * blocks. Nothing here draws or keeps state, so the same user and isWhole give the same result.
 */
import type { Href } from "expo-router";
import { canReadRepairCosts } from "@/finance/repairCosts";
import { canUseApprovalQueue, canUseDealRegister } from "@/finance/roleGates";
import { abilitiesOf, can, isScopedToOwn, type Permission } from "@/model/account/rights";
import type { SessionUser } from "@/model/account/sessionUser";

/**
 * Gathers what the conditions of the table may ask about, so that they need not handle a null user
 * themselves. The abilities are spread first, so a field named below wins over an ability of the
 * same name.
 */
const viewerOf = (user: SessionUser | null) => ({
  ...abilitiesOf(user),
  /** Fleets without mechanics of their own have nobody to plan for. */
  planner: abilitiesOf(user).assign && (user?.companyMode !== "FLEET_OWNER" || !!user.fleetMechanics),
  ownMechanics: !!user?.fleetMechanics,
  solo: user?.companyMode === "SOLO_ENGINEER",
  demo: !!user?.demo,
  companyIsDemo: !!user?.companyIsDemo,
  platformAdmin: !!user?.platformAdmin,
  readsDeals: !!user && canUseDealRegister(user.role, user.companyMode),
  readsCosts: !!user && canReadRepairCosts(user.role, user.companyMode),
  decides: !!user && canUseApprovalQueue(user.role, user.companyMode),
  // Bound to this user's role and company mode, so a condition names just the permission. Without
  // a user it answers false to everything.
  can: (permission: Permission) => !!user && can(user.role, permission, user.companyMode),
  /** Reads more requests than those of his own. */
  readsAll:
    !!user &&
    can(user.role, "request:read", user.companyMode) &&
    !isScopedToOwn(user.role, "request:read", user.companyMode),
  getsClaims: abilitiesOf(user).claims && !!user?.hasIncomingClaims,
  fleet: user?.companyMode === "FLEET_OWNER",
  factory: user?.companyMode === "FACTORY",
  /** Of a fleet's branch, while the rest see the whole fleet. */
  ofBranch: !!user?.fleetBranchName,
});

type HomeBlock =
  | "tips"
  | "demoNote"
  | "demoCompanyNote"
  | "refused"
  | "outbox"
  | "bankSync"
  | "notifyStale"
  | "update"
  | "welcome"
  | "figures"
  | "search"
  | "unseen"
  | "warrantyInbox"
  | "overdueVisits"
  | "nominalTrial"
  | "repeatRepairs"
  | "onboarding"
  | "outdatedStaff"
  | "acceptance"
  | "ownVisits"
  | "intakes"
  /** Shows what is folded away. */
  | "more";

/** A block of the home's header, or a link to a screen. */
type HomeEntry = { when(viewer: ReturnType<typeof viewerOf>): boolean } & (
  | { block: HomeBlock }
  | {
      title: string;
      to: Href;
      /**
       * Keeps a link from folding away, as awaits does; a link with neither mark counts as quiet.
       */
      main?: boolean;
      /** What waits there for this user is looked for first, and never folded away. */
      awaits?: boolean;
    }
);

const always = () => true;

/** What everybody starts from, above the requests, from top to bottom. */
const HOME_ENTRIES: readonly HomeEntry[] = [
  { block: "tips", when: ({ engineer, demo }) => engineer && !demo },
  { block: "demoNote", when: ({ demo }) => demo },
  { block: "demoCompanyNote", when: ({ demo, companyIsDemo }) => companyIsDemo && !demo },
  { block: "refused", when: always },
  { block: "outbox", when: always },
  { title: "Статистика ремонтов", to: "/platform-repairs", when: ({ platformAdmin }) => platformAdmin },
  { block: "bankSync", when: ({ platformAdmin }) => platformAdmin },
  {
    title: "Разобрать платежи",
    to: "/bank-matches",
    awaits: true,
    when: ({ platformAdmin }) => platformAdmin,
  },
  { block: "notifyStale", when: always },
  { block: "update", when: always },
  { block: "welcome", when: always },
  { block: "figures", when: always },
  { block: "search", when: always },
  { block: "unseen", when: ({ engineer }) => !engineer },
  { block: "warrantyInbox", when: ({ can }) => can("request:update") },
  { block: "overdueVisits", when: ({ can, fleet }) => can("request:update") && !fleet },
  { block: "nominalTrial", when: ({ companyIsDemo, can }) => companyIsDemo && can("payments:read") },
  { block: "repeatRepairs", when: ({ can, readsAll }) => can("dashboard:read") && readsAll },
  { block: "onboarding", when: ({ can }) => can("company:write") },
  { block: "outdatedStaff", when: ({ can }) => can("user:manage") },
  { title: "Техника", to: "/equipment", main: true, when: ({ fleet }) => fleet },
  {
    title: "Гарантийные выезды",
    to: "/fleet-warranty-visits",
    // Both are required: the right to the figures and a fleet's company. A fleet's engineer
    // without that right does not get the link.
    when: ({ dashboard, fleet }) => dashboard && fleet,
  },
  { title: "+ Новая заявка", when: ({ createRequests }) => createRequests, to: "/request/new", main: true },
  { block: "intakes", when: ({ createRequests }) => createRequests },
  { title: "Подборки заявок", when: ({ can }) => can("request:list"), to: "/request-views" },
  { block: "ownVisits", when: ({ engineer }) => engineer },
  {
    title: "Сервисные кампании",
    to: "/service-campaigns",
    when: ({ dashboard, fleet, factory }) => dashboard && (fleet || factory),
  },
  { title: "Сегодня", to: "/today", main: true, when: ({ planner }) => planner },
  {
    title: "Моя загрузка",
    to: "/my-load",
    awaits: true,
    // In a company of one, the owner and an engineer who helps him get this link; a manager there
    // does not.
    when: ({ solo, owner, engineer }) => solo && (owner || engineer),
  },
  { title: "Загрузка инженеров", to: "/schedule", when: ({ planner }) => planner },
  { block: "acceptance", when: ({ can, solo }) => can("request:close") && !solo },
  { title: "Ждёт моего решения", to: "/approvals", awaits: true, when: ({ decides }) => decides },
  { title: "Маржа за месяц", to: "/repair-margin", when: ({ readsCosts }) => readsCosts },
  { title: "Реестр документов", to: "/deal-register", when: ({ readsDeals }) => readsDeals },
  { title: "Биржа заявок", to: "/exchange", when: ({ exchangeOffer }) => exchangeOffer },
  { title: "Парк", to: "/fleet", main: true, when: ({ dashboard, fleet }) => dashboard && fleet },
  { title: "Сроки по договорам", to: "/agreement-deadlines", when: ({ can }) => can("agreement:read") },
  {
    title: "Лимиты по договорам",
    to: "/agreement-budgets",
    // A fleet's branch is left out even with the right to read agreements, though the link to the
    // deadlines above stays for it.
    when: ({ ofBranch, can }) => !ofBranch && can("agreement:read"),
  },
  {
    title: "Лимиты по договорам с заказчиками",
    to: "/agreement-budgets?side=contractor",
    // Leads to the same path as the entry above, with the other side chosen in the query. A viewer
    // who is no fleet and has both rights gets both links, hence the longer title.
    when: ({ fleet, exchangeOffer }) => !fleet && exchangeOffer,
  },
  { title: "Мои задачи", to: "/fleet-tasks", awaits: true, when: ({ engineer, fleet }) => engineer && fleet },
  {
    title: "Рапорты машинистов",
    to: "/shifts",
    when: ({ fleet, ofBranch, can }) => fleet && !ofBranch && can("shift:read"),
  },
  {
    title: "Загрузка",
    to: "/fleet-load",
    when: ({ fleet, ofBranch, can }) => fleet && !ofBranch && can("shift:read"),
  },
  {
    title: "Показатели",
    to: "/fleet-indicators",
    // This entry and the next share a title but exclude each other by fleet, so nobody sees it
    // twice. A fleet with mechanics of its own gets this one for its indicators and "Показатели
    // механиков" for the dashboard, where other companies find theirs under the plain title.
    when: ({ dashboard, fleet, ofBranch }) => dashboard && fleet && !ofBranch,
  },
  {
    title: "Показатели",
    to: "/dashboard",
    when: ({ dashboard, fleet, ofBranch }) => dashboard && !fleet && !ofBranch,
  },
  {
    title: "Показатели механиков",
    to: "/dashboard",
    when: ({ dashboard, fleet, ofBranch, ownMechanics }) => dashboard && fleet && !ofBranch && ownMechanics,
  },
  { title: "План ТО", to: "/maintenance-plan", when: ({ dashboard }) => dashboard },
  {
    title: "Затраты по технике",
    to: "/fleet-costs",
    when: ({ dashboard, ofBranch }) => dashboard && !ofBranch,
  },
  { title: "Техника", to: "/equipment", when: ({ engineer, fleet }) => !engineer && !fleet },
  {
    title: "Входящие рекламации",
    to: "/incoming-claims",
    awaits: true,
    // Whoever gets this link gets "Рекламации" below too, since getsClaims includes the right to
    // claims. This one is awaited and stays in sight, while the other may fold.
    when: ({ getsClaims }) => getsClaims,
  },
  { title: "Рекламации", to: "/claims", when: ({ claims }) => claims },
];

/**
 * Keeps the order of the table and returns its own entry objects, not copies. homeRuns needs that:
 * it finds folded entries by identity. Callers must therefore not change what they receive.
 */
export function homeEntries(user: SessionUser | null): HomeEntry[] {
  const viewer = viewerOf(user);
  return HOME_ENTRIES.filter(({ when }) => when(viewer));
}

/** These blocks are buttons, and share their lines with the links around them. */
const BUTTONS: readonly HomeBlock[] = [
  "unseen",
  "warrantyInbox",
  "nominalTrial",
  "repeatRepairs",
  "onboarding",
  "outdatedStaff",
  "intakes",
  "acceptance",
  "more",
];

/** These ask nothing of the user. */
const QUIET: readonly HomeBlock[] = ["nominalTrial", "repeatRepairs"];

/**
 * The default differs by kind. A new block stays in sight unless it is named in QUIET, while a new
 * link may fold unless it is marked main or awaits.
 */
const isQuiet = (entry: HomeEntry) =>
  "block" in entry ? QUIET.includes(entry.block) : !entry.main && !entry.awaits;

/**
 * Two blocks count as links here. Neither is in QUIET, so a user who has either of them already
 * has a link in sight, and foldedOf keeps no quiet ones for him.
 */
const isLink = (entry: HomeEntry) => !("block" in entry) || ["intakes", "acceptance"].includes(entry.block);

/** So much that asks nothing may stand between the user and his requests. */
const FEW = 3;

/** What can fold away. Who has no other links keeps the first ones in sight. */
function foldedOf(entries: readonly HomeEntry[]): HomeEntry[] {
  const quiet = entries.filter(isQuiet);
  // One link that is not quiet is enough to let all quiet ones go. Without any, the first three
  // quiet links stay, so that the header is not left without a way onward; quiet blocks are not
  // kept by this.
  const kept = entries.some((entry) => isLink(entry) && !isQuiet(entry))
    ? []
    : quiet.filter(isLink).slice(0, FEW);
  const folded = quiet.filter((entry) => !kept.includes(entry));
  // All or nothing: three or fewer stay where they are, since a "more" button would save little
  // room. Take two quiet blocks and four quiet links. With no other link, three links are kept,
  // three entries remain and nothing folds. With one main link nothing is kept, and all six fold.
  return folded.length > FEW ? folded : [];
}

/** What the header shows, with the buttons that follow one another in one run. `isWhole`: nothing is folded away. */
export function homeRuns(
  user: SessionUser | null,
  isWhole: boolean,
): { buttons: boolean; entries: HomeEntry[] }[] {
  const all = homeEntries(user);
  // Worked out even when isWhole is true, because it also decides whether "more" is shown.
  const folded = foldedOf(all);
  const shown = isWhole ? all : all.filter((entry) => !folded.includes(entry));
  // "more" comes last whether the rest is folded or not, so the control keeps its place after
  // unfolding. Spreading into a new array leaves the filtered list as it was.
  const entries: HomeEntry[] = folded.length > 0 ? [...shown, { block: "more", when: always }] : shown;
  const runs: { buttons: boolean; entries: HomeEntry[] }[] = [];
  for (const entry of entries) {
    // Links are drawn as buttons without being listed; blocks only if BUTTONS names them.
    const buttons = !("block" in entry) || BUTTONS.includes(entry.block);
    const last = runs.at(-1);
    // A run ends where the kind changes: "search", "unseen" and then a link give one run with
    // "search" and a second with the other two. For the first entry last is undefined, which
    // equals neither true nor false, so a run is opened. No run is ever empty.
    if (last?.buttons === buttons) last.entries.push(entry);
    else runs.push({ buttons, entries: [entry] });
  }
  return runs;
}
