/*
 * Checks how a claim draft travels between the stored state, the texts of its form and the body
 * that is sent. One request state and the texts derived from it are shared by the tests, which
 * spread their own changes over copies and leave the originals alone.
 */
import { expect, test } from "vitest";
import type { RequestManufacturerClaim } from "@/model/warranty/claimRecords";
import { draftBody, draftPhotos, draftTexts, hasReportedHours, savedText } from "./draftRules";

/**
 * Two more than the 12 that the first test expects, so that the cut shows.
 */
const photos = Array.from({ length: 14 }, (_, index) => ({ id: `p${index}` }));
const state = {
  claim: null,
  prefill: {
    brand: "Ладвик",
    manufacturer: null,
    ownerName: "ООО «Карьер»",
    description: "Насос гудит под нагрузкой",
    demandAmount: null,
    photos,
    fields: {
      equipment: { serialNumber: "ЛФ-1", commissionedAt: "2025-03-15" },
      failedPartNumber: null,
      failedPartBatch: null,
      engineHours: 6400,
    },
  },
} as unknown as RequestManufacturerClaim;
const { prefill } = state;
/**
 * Demands a replacement by default, so a case about money has to set `demand` as well.
 */
const texts = draftTexts(state);

test("a new claim starts from the request, with as many photos as the maker takes", () => {
  expect(texts).toMatchObject({ commissionedAt: "15.03.2025", engineHours: "6400", demand: "REPLACEMENT" });
  expect(draftPhotos(state)).toHaveLength(12);
  expect(hasReportedHours(state)).toBe(true);
});

test("a draft comes back as it was saved, but for a zero in place of reported hours, which nobody could correct", () => {
  const equipment = { serialNumber: "ЛФ-2", commissionedAt: null };
  // Zero hours are falsy, so the hours still count as reported: the saved 0 is dropped and 6400
  // comes from the prefill.
  const claim = {
    fields: { equipment, failedPartNumber: "НШ-32", failedPartBatch: null, engineHours: 0 },
  } as unknown as RequestManufacturerClaim["claim"];
  expect(draftTexts({ ...state, claim })).toMatchObject({
    equipmentSerial: "ЛФ-2",
    commissionedAt: "",
    failedPartNumber: "НШ-32",
    engineHours: "6400",
  });
});

test.each([
  ["REPLACEMENT", null, "9000"],
  ["COMPENSATION", null, ""],
  ["COMPENSATION", 500, "500"],
])("a draft that demands %s has the sum %j: it starts with %j", (demand, demandAmount, shown) => {
  // Against a proposed 9000, a replacement with no sum keeps the proposal ready in its field. Once
  // compensation is demanded, only the saved sum counts: null gives an empty text, 500 gives
  // "500".
  const claim = {
    fields: prefill.fields,
    demand,
    demandAmount,
  } as unknown as RequestManufacturerClaim["claim"];
  expect(draftTexts({ ...state, claim, prefill: { ...prefill, demandAmount: 9000 } }).demandAmount).toBe(
    shown,
  );
});

test.each([
  [{ engineHours: "12,5" }, null],
  [{ engineHours: "12 500" }, { engineHours: 12500 }],
  [{ demand: "COMPENSATION", demandAmount: "1 500,50" }, { demandAmount: 1500.5 }],
  [{ demand: "COMPENSATION", demandAmount: "" }, { demandAmount: null }],
  [{ demand: "COMPENSATION", demandAmount: "много" }, null],
  [{ demand: "REPLACEMENT", demandAmount: "много" }, { demandAmount: null }],
  [{ commissionedAt: "31.02.2025" }, null],
  [{ commissionedAt: "" }, { commissionedAt: null }],
  [
    { manufacturerName: "Завод", manufacturerEmail: "" },
    { manufacturerName: "Завод", manufacturerEmail: "" },
  ],
])("typed %j", (typed, sent) => {
  // A null body means that something typed can't be read. The comma in "12,5" is refused for hours
  // though "1 500,50" is fine as a sum, and "много" does no harm under a replacement, where the
  // sum is not read at all.
  const body = draftBody({ ...texts, ...typed }, prefill, []);
  if (sent) expect(body).toMatchObject(sent);
  else expect(body).toBeNull();
});

test("a maker on the platform is named by the platform", () => {
  // With this maker in the prefill, the typed name loses to his own and the email goes out as
  // null, whatever the form holds.
  const maker = { name: "Завод «Горан»", email: "a@example.com", inKalvor: true };
  expect(
    draftBody({ ...texts, manufacturerName: "Другой" }, { ...prefill, manufacturer: maker }, []),
  ).toMatchObject({ manufacturerName: "Завод «Горан»", manufacturerEmail: null });
});

test("a saved draft tells what it lacks", () => {
  expect(savedText({ number: "17-Р", issues: ["Нет моточасов", "Нет e-mail"] })).toEqual([
    "Черновик сохранён",
    "Чтобы отправить, не хватает: нет моточасов; нет e-mail",
  ]);
  expect(savedText({ number: "17-Р", issues: [] })[0]).toBe("Рекламация готова");
});
