import { expect, test } from "vitest";
import type { SessionUser } from "@/model/account/sessionUser";
import { foldsFrom, homeEntries, homeRuns } from "./homeEntries";

const user = { role: "DISPATCHER", companyMode: "SERVICE_CENTER" } as SessionUser;

test.each<[string, Partial<SessionUser>, string[], string[]]>([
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
  const names = homeEntries({ ...user, ...change }).map((entry) =>
    "block" in entry ? entry.block : entry.title,
  );
  expect(names).toEqual(expect.arrayContaining(present));
  expect(names.filter((name) => absent.includes(name))).toEqual([]);
});

test.each<[string, Partial<SessionUser>, string[]]>([
  ["a dispatcher", {}, ["Реестр документов", "Биржа заявок", "Рекламации"]],
  ["a fleet's dispatcher", { companyMode: "FLEET_OWNER" }, ["Рапорты машинистов", "План ТО"]],
  ["an engineer", { role: "ENGINEER" }, []],
])("%s has what asks for him in sight, and the rest of the links folded", (_who, change, folded) => {
  const { entries } = homeRuns({ ...user, ...change }).at(-1)!;
  const titles = entries.slice(foldsFrom(entries)).map((entry) => "title" in entry && entry.title);
  expect(titles).toEqual(folded.length ? expect.arrayContaining(folded) : []);
  expect(titles).not.toContain("Парк");
  expect(titles).not.toContain("Ждёт моего решения");
});
