/*
 * Checks which entries of the home's header each kind of user gets, and which of them fold away.
 * Every case lays a few changed fields over one base dispatcher and compares entries by name. The
 * first table covers homeEntries alone; the other two go through homeRuns, where folding and the
 * "more" block come in.
 */
import { expect, test } from "vitest";
import { abilitiesOf } from "@/model/account/rights";
import type { SessionUser } from "@/model/account/sessionUser";
import { COMPANY_MODES, ROLES } from "@/model/company/companies";
import { homeEntries, homeRuns } from "./homeEntries";

/**
 * Fields that are not set here, such as the demo flags or the branch name, are undefined and count
 * as false in the rules. A case therefore names just what makes its user different.
 */
const user = { role: "DISPATCHER", companyMode: "SERVICE_CENTER" } as SessionUser;

// The columns are who it is, the changed fields, names that must be there and names that must not.
// Neither list is complete: an entry named in neither is not checked, and the order is left open.
test.each<[string, Partial<SessionUser>, string[], string[]]>([
  [
    "an engineer who helps one who works alone",
    { role: "ENGINEER", companyMode: "SOLO_ENGINEER" },
    ["Моя загрузка"],
    [],
  ],
  ["his manager", { role: "MANAGER", companyMode: "SOLO_ENGINEER" }, ["Подборки заявок"], ["Моя загрузка"]],
  [
    "a dispatcher",
    {},
    ["figures", "unseen", "repeatRepairs", "+ Новая заявка", "Подборки заявок", "acceptance"],
    ["demoNote", "demoCompanyNote", "Сервисные кампании"],
  ],
  [
    "an engineer of a demo company",
    { role: "ENGINEER", companyIsDemo: true },
    ["demoCompanyNote"],
    ["unseen", "acceptance", "repeatRepairs", "nominalTrial"],
  ],
  [
    "a manager of a demo company",
    { role: "MANAGER", companyIsDemo: true },
    ["nominalTrial"],
    ["bankSync", "Разобрать платежи"],
  ],
  [
    "the platform's owner",
    { platformAdmin: true },
    ["Статистика ремонтов", "bankSync", "Разобрать платежи"],
    ["nominalTrial"],
  ],
  [
    "a visitor of a demo company",
    { role: "ENGINEER", demo: true, companyIsDemo: true },
    ["demoNote"],
    ["demoCompanyNote", "unseen"],
  ],
  [
    "a fleet's dispatcher",
    { companyMode: "FLEET_OWNER" },
    ["Сервисные кампании", "Парк", "Загрузка", "Показатели", "Затраты по технике"],
    ["Сегодня", "Показатели механиков"],
  ],
  [
    "the dispatcher of a fleet with mechanics of its own",
    { companyMode: "FLEET_OWNER", fleetMechanics: true },
    ["Сегодня", "Показатели", "Показатели механиков"],
    [],
  ],
  [
    "the dispatcher of a fleet's branch",
    { companyMode: "FLEET_OWNER", fleetBranchName: "Север" },
    ["Парк", "План ТО"],
    ["Загрузка", "Показатели", "Затраты по технике"],
  ],
])("%s starts from what concerns him", (_who, change, present, absent) => {
  // Blocks go by their block name and links by their title, so one list of strings can name both
  // kinds.
  const names = homeEntries({ ...user, ...change }).map((entry) =>
    "block" in entry ? entry.block : entry.title,
  );
  expect(names).toEqual(expect.arrayContaining(present));
  // Comparing the filtered names with an empty list makes a failure show exactly which unwanted
  // entries turned up.
  expect(names.filter((name) => absent.includes(name))).toEqual([]);
});

// For each company mode the roles that may trade are worked out from abilitiesOf, so a change of
// rights changes the cases too. The very last entry must be "more", which homeRuns adds only if
// something folds.
test.each(COMPANY_MODES)("who trades on the exchange can unfold its filter in %s", (companyMode) => {
  const traders = ROLES.map((role) => ({ ...user, role, companyMode })).filter((one) => {
    const { engineer, operator, exchangeOffer, exchangePublish } = abilitiesOf(one);
    return !engineer && !operator && (exchangeOffer || exchangePublish);
  });
  for (const trader of traders)
    expect(homeRuns(trader, false).at(-1)?.entries.at(-1)).toHaveProperty("block", "more");
});

// Here the last two columns are what stays in sight and what must be folded. The manager shows the
// exception: none of his links is main or awaited, so his first three quiet links stay and "Лимиты
// по договорам" goes. The engineer has no "more", because too little would fold.
test.each<[string, Partial<SessionUser>, string[], string[]]>([
  [
    "a dispatcher",
    {},
    ["warrantyInbox", "+ Новая заявка", "intakes", "Ждёт моего решения", "more"],
    ["repeatRepairs", "Подборки заявок", "Рекламации"],
  ],
  ["who gets claims", { hasIncomingClaims: true }, ["Входящие рекламации"], ["Рекламации"]],
  ["who works alone", { role: "OWNER", companyMode: "SOLO_ENGINEER" }, ["Моя загрузка"], ["Биржа заявок"]],
  [
    "a manager without other links",
    { role: "MANAGER" },
    ["Подборки заявок", "Маржа за месяц", "Реестр документов", "more"],
    ["Лимиты по договорам", "Рекламации"],
  ],
  ["an engineer", { role: "ENGINEER" }, ["ownVisits"], ["more"]],
])("%s has what asks for him in sight, and the rest folded", (_who, change, present, folded) => {
  // Flattening the runs leaves one list of names in screen order, which the last comparison relies
  // on.
  const namesOf = (isWhole: boolean) =>
    homeRuns({ ...user, ...change }, isWhole).flatMap(({ entries }) =>
      entries.map((entry) => ("block" in entry ? entry.block : entry.title)),
    );
  // The unfolded list ends with "more" as well, so that name is no exception when the two lists
  // are compared. The comparison covers order too: whatever stays in sight must keep the sequence
  // it has when unfolded.
  const [whole, inSight] = [namesOf(true), namesOf(false)];
  expect(inSight).toEqual(expect.arrayContaining(present));
  expect(inSight.filter((name) => folded.includes(name))).toEqual([]);
  // What is folded away comes back to its own place.
  expect(whole.filter((name) => inSight.includes(name))).toEqual(inSight);
});
