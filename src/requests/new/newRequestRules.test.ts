/*
 * Checks the rules behind the wizard for a new request: how the typed text splits into a title and
 * a description, when a draft becomes a body to send, and what the user reads on the way. Tests of
 * the body start from one shared draft that is ready to send and change a little of it, so a
 * different result comes from that change. Nothing is mocked, and the current time is passed in
 * where a rule needs it.
 */
import { describe, expect, test } from "vitest";
import type { Client } from "@/model/company/clientBodies";
import type { Site } from "@/model/company/siteBodies";
import type { Equipment } from "@/model/equipment/equipmentBodies";
import {
  chooseEquipment,
  createLabel,
  missingInPlace,
  NO_TEXTS,
  newDraft,
  newRequestBody,
  originNotes,
  type RequestDraft,
  siteContact,
  siteOf,
  templateNote,
} from "./newRequestRules";
import { repeatProblem, splitProblem } from "./problemText";

const machine = { id: "m", warrantyUntil: null } as Equipment;
const site = { id: "s" } as Site;
/**
 * Ready to send once joined with `typed`: newDraft already gives REPAIR, NORMAL and no
 * repeatAction, and the 12 characters of the problem pass the minimum of 5.
 */
const draft = { ...newDraft({ withClients: false }), machine, site };
const typed = { ...NO_TEXTS, problem: "Не заводится" };
const service = { owner: false, fleet: false };

// "стук" has 4 characters after trimming, under the minimum of 5. "ТО" is under 3, so lines are
// joined to it until the title is long enough, and "Мост" stays out. In the last row 250
// characters are cut to 199, the space at the end goes, and 198 letters with the ellipsis remain.
test.each([
  [" стук ", null],
  ["стучит", { title: "стучит", description: "стучит" }],
  [" Стучит  мост\t\r\nСправа ", { title: "Стучит мост", description: "Стучит  мост\t\r\nСправа" }],
  ["ТО\n\nЗаменить масло\nМост", { title: "ТО Заменить масло", description: "ТО\n\nЗаменить масло\nМост" }],
  ["я".repeat(200), { title: "я".repeat(200), description: "я".repeat(200) }],
  [`${"я".repeat(198)} ${"я".repeat(51)}`, expect.objectContaining({ title: `${"я".repeat(198)}…` })],
])("%j makes a title and a description", (text, expected) => {
  expect(splitProblem(text)).toEqual(expected);
});

test("a repeated request names its title once", () => {
  expect(repeatProblem("Стук ", "Стук справа")).toBe("Стук справа");
  expect(repeatProblem("Стук", "Справа")).toBe("Стук\nСправа");
  // Compared as one line, the description starts with the title, yet it is returned with its own
  // line break.
  expect(repeatProblem("ТО моста", "ТО\nмоста")).toBe("ТО\nмоста");
});

describe("what is sent", () => {
  const body = (change: Partial<RequestDraft>, texts = {}, viewer = service) =>
    newRequestBody({ ...draft, site, ...change } as typeof draft, { ...typed, ...texts }, viewer);

  test("by a dispatcher", () => {
    // toEqual allows no extra key with a value, so the optional parts of the body must be absent
    // here. A blank contact name becomes null rather than an empty text.
    expect(body({}, { reportedEngineHours: "12 340", contactName: " ", contactPhone: " 8 900 " })).toEqual({
      title: "Не заводится",
      description: "Не заводится",
      type: "REPAIR",
      priority: "NORMAL",
      equipmentId: "m",
      siteId: "s",
      reportedEngineHours: 12340,
      contactName: null,
      contactPhone: "8 900",
    });
  });

  test("only once everything is there", () => {
    const city = { repeatAction: "RETURN", performer: { kind: "COMPANY", id: "c", name: "Ковш" } } as const;
    // Each entry breaks one condition of newRequestBody. Hours with a unit or a fraction are
    // refused rather than rounded, DIAGNOSE does not fit the draft's REPAIR, one letter is too
    // short for a city, and 31 February is no date, which matters to a fleet alone.
    const missing = [
      body({ site: null }),
      body({ machine: null }),
      body({}, { problem: "Стук" }),
      body({}, { reportedEngineHours: "12 340 ч" }),
      body({}, { reportedEngineHours: "12 340,5" }),
      body({ repeatAction: "DIAGNOSE" }),
      body(city as object, { city: " Т " }),
      body({}, { plannedAt: "31.02.2027" }, { owner: false, fleet: true }),
    ];
    expect(missing).toEqual(missing.map(() => null));
    // The same two drafts pass once the type or the city is put right, so their nulls above come
    // from that one field.
    expect(body({ repeatAction: "DIAGNOSE", type: "DIAGNOSTICS" })).not.toBeNull();
    expect(body(city as object, { city: "Тверь" })).not.toBeNull();
  });

  test("by a fleet: a day without a time means its evening", () => {
    const fleet = { owner: false, fleet: true };
    expect(body({ machineDown: true }, { plannedAt: "15.04.2027" }, fleet)).toMatchObject({
      machineDown: true,
      plannedAt: "2027-04-15T15:00:00.000Z",
    });
    expect(body({}, {}, fleet)).not.toHaveProperty("machineDown");
    expect(body({ machineDown: true }, { plannedAt: "15.04.2027" })).not.toHaveProperty("plannedAt");
  });

  test("with the sources of a repeated repair", () => {
    const source = { id: "old", equipmentId: "m" };
    const intake = { id: "i", name: "Пётр" };
    // The warranty source is sent because its equipmentId equals the chosen machine's "m"; the
    // defect source is sent without that comparison.
    expect(body({ defectSource: source, warrantySource: source, intake })).toMatchObject({
      repeatRepairSourceId: "old",
      repeatWarrantySourceId: "old",
    });
    expect(body({ warrantySource: { ...source, equipmentId: "x" }, intake })).not.toHaveProperty(
      "repeatWarrantySourceId",
    );
    expect(body({ intake })).not.toHaveProperty("repeatIntakeId");
    expect(body({ intake, repeatAction: "RETURN" })).toMatchObject({ repeatIntakeId: "i" });
  });
});

test("a machine under warranty makes a claim of a repair, unless the type was chosen", () => {
  const covered = { id: "w", warrantyUntil: "2027-01-01" } as Equipment;
  const now = new Date("2026-12-01T00:00:00Z");
  const template = { id: "t" } as RequestDraft["template"];
  // The machine changes from "m" to "w", so the template goes, and on 1 December a month of
  // warranty is left, so REPAIR turns into WARRANTY.
  expect(chooseEquipment({ ...draft, template }, covered, now)).toEqual({
    machine: covered,
    type: "WARRANTY",
    template: null,
  });
  expect(chooseEquipment({ ...draft, typeIsSet: true, template }, machine, now)).toEqual({
    machine,
    type: "REPAIR",
    template,
  });
});

test("a repeated request keeps its site until the user puts it away", () => {
  const repeated = { ...draft, repeatOf: { number: "KV-1", siteId: "s" } };
  // undefined leaves the choice to repeatOf, which finds nothing until the sites are there; null
  // is a choice already made and wins over repeatOf.
  expect(siteOf({ ...repeated, site: undefined }, undefined)).toBeNull();
  expect(siteOf({ ...repeated, site: undefined }, [site])).toBe(site);
  expect(siteOf({ ...repeated, site: null }, [site])).toBeNull();
});

test("of a machine and a site the one that is missing is named, once the other is chosen", () => {
  expect(missingInPlace({ machine, site: null })).toBe("объект");
  expect(missingInPlace({ machine: null, site })).toBe("техника");
  expect(missingInPlace({ machine: null, site: null })).toBeNull();
  expect(missingInPlace({ machine, site })).toBeNull();
});

test("a site brings its contact, or its client's, but never over a typed one", () => {
  const client = { contactName: "Панин", phone: "8 900" } as Client;
  const known = { contactName: null, contactPhone: "8 800" };
  const nobody = { contactName: "", contactPhone: "" };
  const panin = { contactName: "Панин", contactPhone: "8 800" };
  const lobanov = { contactName: "Лобанов", contactPhone: "8 700" };
  // Name and phone are settled apart: the site has no name, so the client's is taken, while the
  // site's own phone 8 800 beats the client's 8 900.
  expect(siteContact(nobody, nobody, known, client)).toEqual(panin);
  expect(siteContact({ ...nobody, contactPhone: "1" }, nobody, known, client)).toBeNull();
  // Another site was tapped first.
  expect(siteContact(panin, panin, lobanov, client)).toEqual(lobanov);
  expect(siteContact({ ...panin, contactPhone: "1" }, panin, lobanov, client)).toBeNull();
  // Both fields have been emptied. They differ from what was filled in, but with nothing typed
  // there is nothing to protect, so the new contact goes in.
  expect(siteContact(nobody, panin, lobanov, client)).toEqual(lobanov);
});

test("the user reads where the request comes from and what the button does", () => {
  const performer = { kind: "ENGINEER", id: "e", name: "Орлов" } as const;
  const from = (change: Partial<RequestDraft>) => originNotes({ ...draft, ...change });
  expect(from({ repeatAction: "RETURN", performer })).toEqual(["Прежнему исполнителю · Орлов"]);
  expect(from({ repeatAction: "DIAGNOSE" })[0]).toMatch(/^Назначить диагностику · После создания/);
  const repeatOf = { number: "KV-1", siteId: "s" };
  expect(from({ repeatOf })[0]).toMatch(/^Повтор заявки KV-1:/);
  expect(from({ repeatOf, warrantySource: { id: "old", equipmentId: "m" } })[0]).toMatch(/^Исходный/);

  const owner = { owner: true };
  const label = (change: object, viewer = service) => createLabel({ ...draft, ...change }, viewer);
  expect([
    label({}),
    label({}, { ...service, ...owner }),
    label({ start: false }, { ...service, ...owner }),
    label({ repeatAction: "RETURN" }),
    label({ repeatAction: "RETURN", performer }),
  ]).toEqual([
    "Создать заявку",
    "Создать и начать работу",
    "Сохранить черновик",
    "Создать заявку",
    "Создать и передать",
  ]);
});

test("a template says what it brings", () => {
  const part = { partId: "p", article: null, name: "Фильтр", unit: "шт", quantity: 1 };
  const missing = { ...part, partId: null, article: "Ф-1" };
  const template = { checklist: ["Слить масло"], parts: [part, missing] };
  expect(templateNote(template, true)).toBe(
    "Чек-лист инженеру: шагов 1. Запчасти из справочника (1) — в «Запчасти к работам», склад — в веб-кабинете. Нет в справочнике: Фильтр (Ф-1) — запросить цены.",
  );
  // Catalogue parts are mentioned to those with stock rights alone; with no checklist and no
  // missing part either, the general sentence is left.
  expect(templateNote({ checklist: [], parts: [part] }, false)).toBe("Работа и норматив — в заявке.");
});
