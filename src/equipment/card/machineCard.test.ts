/*
 * Checks the card's decisions without rendering: which sections appear and in what order, which
 * passport rows are written, and what an engineer may do compared with a dispatcher. The cases
 * start from one shared machine, user and view and override only the fields they are about, so a
 * change to those fixtures reaches several expectations at once.
 */
import { describe, expect, it } from "vitest";
import type { SessionUser } from "@/model/account/sessionUser";
import type { Equipment } from "@/model/equipment/equipmentBodies";
import { isDeletable, isOpenable, isOwnRepair, passportRows } from "./cardRules";
import type { EquipmentHistoryRow } from "./historyRecords";
import { machineSections } from "./machineSections";
import type { MachineView } from "./machineView";

const machine = {
  isActive: true,
  engineHours: 1250,
  inventoryNumber: "А 100 АА",
  clientId: null,
} as Equipment;
const fleetUser = { id: "me", role: "DISPATCHER", companyMode: "FLEET_OWNER" } as SessionUser;
/**
 * The empty lists matter. No top parts and no requests keep changedParts and warranties out, while
 * externalRepairs, though empty, is present and so lets its section in.
 */
const history = { requests: [], topParts: [], externalRepairs: [] };
const view: MachineView = {
  machine,
  user: fleetUser,
  history,
  historyState: "loaded",
  writesDocuments: true,
};

describe("the sections of a machine's card", () => {
  // Each case gives a name, the change to the base view and the section names expected from it.
  it.each<[string, Partial<MachineView>, string[]]>([
    [
      "a fleet's dispatcher",
      {},
      "head fleetHistory duplicates passport location warrantyVisits operators downtime inspections documents fleetSteps repeatRepairs substitution reliability pastRepair measurements externalRepairs".split(
        " ",
      ),
    ],
    [
      "a fleet's machine operator",
      { user: { ...fleetUser, role: "OPERATOR" }, writesDocuments: false },
      [
        "head",
        "fleetHistory",
        "passport",
        "warrantyVisits",
        "downtime",
        "inspections",
        "documents",
        "measurements",
        "externalRepairs",
      ],
    ],
    [
      "a service without a request for the machine",
      {
        user: { ...fleetUser, companyMode: "SERVICE_CENTER" },
        history: undefined,
        historyState: "refused",
      },
      ["head", "duplicates", "passport", "pastRepair", "historyRefused"],
    ],
    [
      "a refresh that failed: what was loaded stays, other companies' work goes",
      { user: { ...fleetUser, companyMode: "FACTORY" }, historyState: "failed" },
      ["head", "duplicates", "passport", "pastRepair", "commercialWarranty", "history"],
    ],
  ])("%s", (_who, change, sections) => {
    // toEqual on arrays also compares order, so moving a section on the card breaks these cases.
    expect(machineSections({ ...view, ...change })).toEqual(sections);
  });
});

it("writes a passport without what the machine doesn't have", () => {
  // A fixed time, so that the warranty text doesn't depend on the day of the run.
  const now = new Date("2026-12-23T09:00:00Z");
  const text = (change: Partial<Equipment>) =>
    passportRows({ ...machine, ...change }, undefined, now).map(({ label, value }) => `${label}: ${value}`);
  // A fallback inventory number is left out, and without a service interval there is no
  // maintenance row. The hours contain a non-breaking space, which an ordinary one wouldn't match.
  expect(text({ inventoryNumberIsFallback: true })).toEqual([
    "Владелец: Моя техника",
    "Моточасы: 1\u00A0250 мото·ч",
    "Гарантия: нет",
  ]);
  // The client's id removes the owner row. The warranty ended the day before now, and 1250 hours
  // with an interval of 500 leave 250 until 1500.
  expect(text({ clientId: "c", warrantyUntil: "2026-12-22", serviceIntervalHours: 500 })).toEqual([
    "Моточасы: 1\u00A0250 мото·ч",
    "Инвентарный номер: А 100 АА",
    "Гарантия: закончилась 22.12.2026",
    "Плановое ТО: В норме, через 250 мото·ч",
  ]);
});

it("opens to an engineer only his own requests, and deletes only what he recorded", () => {
  // The rows hold only the fields that the rules read. A missing importedAt is undefined and
  // counts as not imported, just like null.
  const row = (change: Partial<EquipmentHistoryRow>) => change as EquipmentHistoryRow;
  const engineer = { id: "me", role: "ENGINEER" } as const;
  const imported = row({ importedAt: "2026-01-01T00:00:00Z", createdById: "other" });
  const his = row({ engineer: { id: "me", fullName: "" } });
  const foreign = row({ engineer: { id: "other", fullName: "" } });
  expect([his, foreign, imported].map((each) => isOpenable(each, engineer))).toEqual([true, false, false]);
  expect([his, foreign, imported].map((each) => isOpenable(each, fleetUser))).toEqual([true, true, false]);
  // The imported row was recorded by someone else: the engineer is refused, the dispatcher isn't.
  expect([engineer, fleetUser].map((viewer) => isDeletable(imported, viewer))).toEqual([false, true]);
  // His own request passes through the engineer's id alone, since it has no createdById.
  expect([his, foreign, imported].map((each) => isOwnRepair(each, engineer))).toEqual([true, false, false]);
});
